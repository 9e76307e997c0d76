#include "engine/data/FileLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <thread>
#include <vector>

namespace engine {

// Files that this thread has locked.
static thread_local std::vector<Files::Path> locked;

FileLock::FileLock(const Files::Path& path) {
    if (std::find(locked.begin(), locked.end(), path) != locked.end()) return;
    locked.push_back(held = path);
    Files::MakeFolder(path.parent_path());
    const Files::Path beside = path.parent_path() / ("." + path.filename().string() + ".lock");
    descriptor = open(beside.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    // After two seconds it goes on without the lock: a game that was stopped in the middle of a change must not block
    // the others for ever. Where files can't be locked at all, as on some network drives, it doesn't wait.
    using namespace std::chrono;
    const auto end = steady_clock::now() + seconds(2);
    while (descriptor >= 0 && flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK &&
           steady_clock::now() < end)
        std::this_thread::sleep_for(milliseconds(5));
}

FileLock::~FileLock() {
    if (!held.empty()) std::erase(locked, held);
    if (descriptor >= 0) close(descriptor);
}

}  // namespace engine
