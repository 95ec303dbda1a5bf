#include "app/run.h"

#include <filesystem>
#include <ostream>
#include <stdexcept>

#include "app/game.h"
#include "foundation/noise.h"
#include "foundation/run_log.h"
#include "journey/start_planning.h"
#include "verify/verify_suites.h"

namespace {

void reserveRenderSlot(InstanceLock& lock) {
    switch (lock.take("KelvaTamselRender")) {
        case InstanceLock::Result::Taken:
            return;
        case InstanceLock::Result::HeldByOther:
            throw std::runtime_error("Another Kelva session is open. Close it first.");
        case InstanceLock::Result::Failed:
            throw std::runtime_error("Cannot reserve a render slot.");
    }
}

// A player's journey goes on without a log; a run that exists for its evidence does not.
void openRunFiles(const RunOptions& options) {
    std::filesystem::create_directories(options.runFolder);
    const std::string logPath = options.runLogPath();
    if (!options.runId.empty() && std::filesystem::exists(logPath))
        throw std::runtime_error("Choose an unused run ID.");
    if (!openRunLog(logPath.c_str()) && !options.play)
        throw std::runtime_error("Cannot write the run log " + logPath + ".");
    runLog() << "Tirun seed " << WorldSeed << " mode=" << options.mode << " tag=" << options.runId
             << std::endl;
}

void verifyWorld(Game& game) {
    const double planMillis = runPlanningTask();
    logStartCandidates();
    checkResourceGuard(game.guard, true);
    runLog() << "plan_ms=" << planMillis << std::endl;
    runVerifySuites(game.guard);
    checkResourceGuard(game.guard, true);
    logHealthSummary(game.guard);
}

}  // namespace

int run(int argc, char** argv, ClipReceipt& receipt) {
    const double startTime = nowSeconds();
    const RunOptions options = parseCommandLine({argv, argv + argc});
    InstanceLock lock;
    reserveRenderSlot(lock);
    openRunFiles(options);

    Game game(options, startTime);
    configureGuard(game.guard, options.mode, startTime);
    if (options.verify) {
        verifyWorld(game);
    } else if (startGame(game)) {
        runMainLoop(game);
        finishGame(game, receipt);
    }
    return 0;
}
