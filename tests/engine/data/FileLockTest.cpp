/*
 * Tests that a file lock waits while another holder has the file, and that it asks just once when
 * locking fails with an error. The flock defined here takes the place of the library's, counts the
 * calls and either passes them to the kernel or returns a chosen error.
 */
#include "engine/data/FileLock.h"

#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <thread>

#include "support/TestWorld.h"

using namespace engine;

static std::atomic<int> lockError = 0, timesAsked = 0;  // lockError: 0 means that files can be locked

// Replaces the system's function, to play a drive that answers with an error.
extern "C" int flock(int file, int operation) noexcept {
    ++timesAsked;
    if (lockError == 0) return int(syscall(SYS_flock, file, operation));
    errno = lockError;
    return -1;
}

TEST(FileLock, WaitsForAnotherGameAndForNothingElse) {
    const TemporaryFolder folder;
    const auto path = folder.path / "Coins";
    std::atomic<bool> isFree = false;
    {
        std::optional<FileLock> held(path);
        std::thread other([&] {
            const FileLock lock(path);
            EXPECT_TRUE(isFree);
        });
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        // Set before the release, so the other thread finds it true as soon as it gets the lock.
        isFree = true;
        held.reset();
        other.join();
    }
    for (const int error : {ENOLCK, EOPNOTSUPP}) {
        lockError = error;
        timesAsked = 0;
        { const FileLock lock(path); }
        EXPECT_EQ(timesAsked, 1) << error;
    }
    lockError = 0;
}
