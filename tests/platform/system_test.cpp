/*
 * Checks error texts, pauses, memory and disk figures, file replacement, the instance lock and
 * embedded data against the running system. The file and lock tests work in a Folder that is named
 * after the process and removed at the end. The lock test needs a second process, which takes the
 * lock, reports through a pipe and is then killed.
 */
#include "platform/system.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

// A folder of its own, removed afterwards.
struct Folder {
    fs::path path = fs::path(testing::TempDir()) / ("kelva-system-" + std::to_string(processId()));
    Folder() { fs::create_directories(path); }
    ~Folder() { fs::remove_all(path); }
};

std::string contentOf(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST(System, AFailedStatusNamesItself) {
    EXPECT_NO_THROW(checkGraphics(0));
    // A positive status is no failure either.
    EXPECT_NO_THROW(checkGraphics(5));
    try {
        checkGraphics(-4);
        FAIL() << "no error";
    } catch (const std::runtime_error& error) {
        // -4 as a 32-bit two's complement number is 0xfffffffc.
        EXPECT_STREQ(error.what(), "Graphics or file operation failed (0xfffffffc).");
    }
}

TEST(System, APauseIsNeverShort) {
    const double start = nowSeconds();
    pauseSeconds(0.003);
    EXPECT_GE(nowSeconds() - start, 0.003);
    pauseSeconds(-1);
}

TEST(System, FiguresArePlausible) {
    MemoryFigures memory;
    ASSERT_TRUE(readMemoryFigures(memory));
    EXPECT_GT(memory.available, 1u << 26);
    EXPECT_GE(memory.freePageFile, memory.available);

    ProcessFigures before, after;
    ASSERT_TRUE(readProcessFigures(before));
    constexpr std::size_t Size = 64 << 20;
    // Filling with 1 writes to the whole 64 MiB, so that it counts as used; the read further down
    // keeps the buffer in use across the measurement.
    const std::vector<char> filled(Size, 1);
    ASSERT_TRUE(readProcessFigures(after));
    EXPECT_EQ(filled[Size - 1], 1);
    EXPECT_GT(after.privateUsage, before.privateUsage + Size / 2);
    EXPECT_GE(after.peakWorkingSet, after.privateUsage / 2);

    std::uint64_t free = 0;
    EXPECT_TRUE(readFreeDisk(".", free));
    EXPECT_GT(free, 0u);
    EXPECT_FALSE(readFreeDisk("/no/such/folder", free));
}

TEST(System, AFileIsReplacedWholeOrNotAtAll) {
    const Folder folder;
    const fs::path path = folder.path / "journey.sav";
    EXPECT_TRUE(replaceFile(path, "first"));
    EXPECT_TRUE(replaceFile(path, "second"));
    EXPECT_EQ(contentOf(path), "second");
    EXPECT_FALSE(fs::exists(path.string() + ".tmp"));

    fs::create_directory(folder.path / "links");
    fs::create_symlink("../journey.sav", folder.path / "links/first");
    // Relative links are resolved from their own folder: second leads to first, and first to
    // ../journey.sav, where the new content must turn up.
    fs::create_symlink("first", folder.path / "links/second");
    EXPECT_TRUE(replaceFile(folder.path / "links/second", "through links"));
    EXPECT_EQ(contentOf(path), "through links");
    EXPECT_TRUE(replaceFile(path, "second"));

    fs::create_directory(path.string() + ".tmp");  // the temporary file cannot be made
    EXPECT_FALSE(replaceFile(path, "third"));
    EXPECT_EQ(contentOf(path), "second");
    EXPECT_FALSE(replaceFile(folder.path / "missing" / "journey.sav", "x"));
}

TEST(System, TheLockEndsWithItsProcess) {
    const Folder folder;
    // Set before fork, so that the child looks for the lock in the same folder.
    setenv("XDG_RUNTIME_DIR", folder.path.c_str(), 1);
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t holder = fork();
    // The child keeps the lock in pause() until it is killed. It must not return into the test,
    // where ~Folder would remove the folder under the parent.
    if (holder == 0) {
        InstanceLock lock;
        const char taken = lock.take("kelva") == InstanceLock::Result::Taken ? 'y' : 'n';
        if (write(ready[1], &taken, 1) == 1) pause();
        _exit(0);
    }
    char answer = 0;
    // Waits until the child has tried the lock; otherwise the parent could get there first.
    ASSERT_EQ(read(ready[0], &answer, 1), 1);
    EXPECT_EQ(answer, 'y');
    InstanceLock second;
    EXPECT_EQ(second.take("kelva"), InstanceLock::Result::HeldByOther);
    // SIGKILL runs no destructors, so the lock can only be freed by the end of the process, and
    // waitpid makes sure that end has come.
    kill(holder, SIGKILL);
    waitpid(holder, nullptr, 0);
    EXPECT_EQ(second.take("kelva"), InstanceLock::Result::Taken);
    setenv("XDG_RUNTIME_DIR", "/no/such/folder", 1);
    EXPECT_EQ(second.take("kelva"), InstanceLock::Result::Taken);  // in the temporary folder
    EXPECT_EQ(second.takeFolder(folder.path.c_str()), InstanceLock::Result::Taken);
    // Another lock object is refused even within the same process.
    EXPECT_EQ(InstanceLock().takeFolder(folder.path.c_str()), InstanceLock::Result::HeldByOther);
}

TEST(System, EmbeddedDataIsFoundByName) {
    const auto data = embeddedData("test_item");
    const std::string_view text(reinterpret_cast<const char*>(data.data()), data.size());
    EXPECT_EQ(text, "inside the program\n");
    EXPECT_EQ(reinterpret_cast<std::uintptr_t>(data.data()) % 16, 0u);
    // An unknown name gives empty data.
    EXPECT_TRUE(embeddedData("test_other").empty());
}

}  // namespace
