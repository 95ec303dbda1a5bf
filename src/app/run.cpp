/*
 * Carries one run from its command line to its closing sentence. Two locks are taken first, then
 * the run folder and its log are opened, and only then is the game built and either verified or
 * played. Failures travel upwards as exceptions, and on the way a named run that has no result yet
 * gives back its ID by having its log renamed. Whatever ends the run, the destructor of the game
 * does the last closing.
 */
#include "app/run.h"

#include <filesystem>
#include <iostream>
#include <ostream>
#include <stdexcept>

#include "app/game.h"
#include "foundation/run_log.h"
#include "foundation/seed.h"
#include "journey/start_planning.h"
#include "verify/verify_suites.h"

namespace {

// One game at a time for a user and for a folder, whose log and saves must not be shared.
void reserveRenderSlot(InstanceLock& user, InstanceLock& folder) {
    using enum InstanceLock::Result;
    const InstanceLock::Result taken = user.take("KelvaTamselRender");
    if (taken == Failed) throw std::runtime_error("Cannot reserve a render slot.");
    if (taken == HeldByOther || folder.takeFolder(".") == HeldByOther)
        throw std::runtime_error("Another Kelva session is open. Close it first.");
}

// A player's journey goes on without a log; a run that exists for its evidence does not.
void openRunFiles(const RunOptions& options) {
    std::filesystem::create_directories(options.runFolder);
    const std::string logPath = options.runLogPath();
    // Only a named run refuses a log that is already there; without an ID the path may exist.
    if (!options.runId.empty() && std::filesystem::exists(logPath))
        throw std::runtime_error("Choose an unused run ID.");
    if (!openRunLog(logPath.c_str()) && !options.play)
        throw std::runtime_error("Cannot write the run log " + logPath + ".");
    runLog() << "Tirun seed " << WorldSeed << " mode=" << options.mode << " tag=" << options.runId
             << std::endl;
}

std::string inFull(const std::string& path) { return std::filesystem::absolute(path).lexically_normal(); }

bool hasResult(const Game& game) {
    return game.options.study ? game.loop.studyIndex > 0 : game.loop.worldSeconds > 0;
}

int countFailedChecks(Game& game) {
    configureGuard(game.guard, game.options.mode, game.startTime);
    // Planning runs on this thread here, while startGame gives the same task a thread of its own.
    const double planMillis = runPlanningTask();
    logStartCandidates();
    checkResourceGuard(game.guard, true);
    runLog() << "plan_ms=" << planMillis << std::endl;
    return runVerifySuites(game.guard);
}

void verifyWorld(Game& game) {
    int failures = 0;
    try {
        failures = countFailedChecks(game);
    } catch (const std::exception&) {
        giveBackId(game);
        throw;
    }
    // Thrown outside the try block, so the log keeps the name that this message tells.
    if (failures > 0)
        throw std::runtime_error(std::to_string(failures) +
                                 " failed assertions\nTheir lines end in FAIL, in " +
                                 inFull(game.options.runLogPath()));
    checkResourceGuard(game.guard, true);
    logHealthSummary(game.guard);
}

void playGame(Game& game, ClipReceipt& receipt) {
    try {
        configureGuard(game.guard, game.options.mode, game.startTime);
        const bool started = startGame(game);
        if (started) runMainLoop(game);
        // Thrown inside the try block, so the handler below also gives back the ID of a run
        // stopped before its first result.
        if (!game.options.play && !hasResult(game))
            throw std::runtime_error(game.options.bench ? "Interrupted before the route began."
                                                        : "Interrupted before the first picture.");
        // A player who quits during loading leaves here without finishGame; the destructor of the
        // game closes what is open.
        if (!started) return;
    } catch (const std::exception&) {
        renewTerminalLine("");
        giveBackId(game);
        throw;
    }
    renewTerminalLine("");
    finishGame(game, receipt);
}

// Nobody watches these runs: they end with a sentence, and never well without their log.
void reportResult(const Game& game) {
    const RunOptions& options = game.options;
    if (options.play) return;
    // A stream keeps its error state until it is cleared, so this also notices a write that failed
    // earlier.
    if (!runLog().flush()) throw std::runtime_error("Cannot write the run log " + options.runLogPath() + ".");
    const std::string result = (options.verify                      ? "All checks passed. Their log is in "
                                : options.study && !options.profile ? "The pictures are in "
                                                                    : "The report is in ") +
                               inFull(options.glassFolder ? GlassFolder : options.runFolder);
    // With 5 studies and an index of 3 the run counts as interrupted, yet the message still names
    // the folder.
    const bool interrupted =
        options.study ? game.loop.studyIndex < game.studies.size() : options.bench && game.keys.quitRequested;
    if (interrupted) throw std::runtime_error("Interrupted after " + howFar(game) + ". " + result);
    std::cout << result << std::endl;
}

}  // namespace

// Moving the log away frees its path, so openRunFiles accepts the same ID again. The error code
// keeps a failed rename from throwing, since callers are already dealing with another failure that
// must stay the one reported.
void giveBackId(const Game& game) {
    if (game.options.runId.empty() || hasResult(game)) return;
    std::error_code problem;
    std::filesystem::rename(game.options.runLogPath(), game.options.baseName + "-failed.log", problem);
}

int run(int argc, char** argv, ClipReceipt& receipt) {
    const double startTime = nowSeconds();
    const RunOptions options = parseCommandLine({argv, argv + argc});
    // Declared before the game and so destroyed after it: the destructor of the game still writes
    // log lines and may finish a save.
    InstanceLock user, folder;
    reserveRenderSlot(user, folder);
    catchEndSignals();
    openRunFiles(options);

    Game game(options, startTime);
    if (options.verify)
        verifyWorld(game);
    else
        playGame(game, receipt);
    reportResult(game);
    return 0;
}
