// The process entry: works beside the executable, runs the game and reports its failure.
#include <exception>
#include <filesystem>
#include <iostream>

#include "app/advice.h"
#include "app/run.h"
#include "foundation/run_log.h"
#include "platform/system.h"
#include "platform/window.h"

namespace {

void processEntryCatch(const std::exception& error, bool startedByPlayer) {
    // The log keeps the bare message; the terminal and the box get the one with advice.
    runLog() << error.what() << std::endl;
    const std::string text = withAdvice(error.what());
    std::cerr << text << std::endl;
    if (startedByPlayer) showErrorBox("Kelva", text.c_str());
}

void copyRunLogIntoTake(const ClipReceipt& receipt) {
    // Closed first, so that the size and the copy below cover the whole log.
    closeRunLog();
    std::error_code problem;
    const auto size = std::filesystem::file_size(receipt.runLogPath, problem);
    // An empty log or one above 4 MiB (4 x 1024 x 1024 bytes) isn't copied. A failure here stays
    // silent and leaves the exit code as it was.
    if (problem || size < 1 || size > 4'194'304) return;
    std::filesystem::copy_file(receipt.runLogPath, receipt.takeLogPath, problem);  // never over another
}

}  // namespace

int main(int argc, char** argv) {
    try {
        // Must precede run, since relative paths are resolved from here on beside the executable.
        std::filesystem::current_path(executableFolder());
        ClipReceipt receipt;
        const int exitCode = run(argc, argv, receipt);
        if (!receipt.takeLogPath.empty()) copyRunLogIntoTake(receipt);
        return exitCode;
    } catch (const std::exception& error) {
        // argc is 1 when no arguments were given, and only then does the error box open.
        processEntryCatch(error, argc == 1);
        return 1;
    }
}
