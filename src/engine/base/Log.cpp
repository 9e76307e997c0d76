#include "engine/base/Log.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <mutex>
#include <thread>

#include "engine/base/Utf8.h"
#include "engine/base/World.h"

namespace engine {

namespace {

std::atomic<LogKind> printFrom{LogKind::Info};
const std::thread::id mainThread = std::this_thread::get_id();

// Much of what is written comes from other players. Nothing of it steers the terminal, and what has several lines can't
// pass for several entries.
std::string Clean(std::string_view written) {
    std::string text;
    for (size_t end; (end = written.find('\n')) != written.npos; written.remove_prefix(end + 1))
        text += OneLine(written.substr(0, end)) + "\n    ";
    return text + OneLine(written);
}

// Others can have a game write without end: what nobody could read any more is not printed, but for exceptions.
bool IsReadable() {
    using namespace std::chrono;
    constexpr nanoseconds pause = milliseconds(2), saved = 5000 * pause;  // for each line, and for those at once
    static std::mutex mutex;
    static steady_clock::time_point printedUntil;
    std::lock_guard lock(mutex);
    const auto now = steady_clock::now();
    printedUntil = std::max(printedUntil, now);
    if (printedUntil > now + saved) return false;
    printedUntil += pause;
    return true;
}

}  // namespace

void Log::PrintFrom(LogKind kind) { printFrom = kind; }

void Log::OutliveReaders() {
    // A handler, which programs that this one starts begin without. What was ignored from the start stays so.
    struct sigaction action {};
    if (sigaction(SIGPIPE, nullptr, &action) == 0 && action.sa_handler == SIG_DFL) {
        action.sa_handler = [](int) {};
        action.sa_flags = SA_RESTART;
        sigaction(SIGPIPE, &action, nullptr);
    }
    struct stat log {};
    if (fstat(STDERR_FILENO, &log) != 0) return;
    if (S_ISSOCK(log.st_mode)) fcntl(STDERR_FILENO, F_SETFL, fcntl(STDERR_FILENO, F_GETFL) | O_NONBLOCK);
    if (!S_ISFIFO(log.st_mode) && !isatty(STDERR_FILENO)) return;
    // Opened anew, which a socket can't be, as others who write there may want to wait.
    const int own = open("/proc/self/fd/2", O_WRONLY | O_NONBLOCK | O_NOCTTY | O_CLOEXEC);
    if (own < 0) return;
    dup2(own, STDERR_FILENO);
    close(own);
}

void Log::Write(LogKind kind, std::string_view written) {
    const std::string text = Clean(written);
    static constexpr const char* prefixes[] = {"", "warning: ", "error: ", "exception: "};
    if (kind >= printFrom && (kind == LogKind::Exception || IsReadable()))
        std::fprintf(stderr, "%s%.*s\n", prefixes[int(kind)], int(text.size()), text.data());
    if (std::this_thread::get_id() != mainThread || !World::HasCurrent()) return;
    World& world = World::Current();
    if (kind == LogKind::Exception) ++world.exceptionCount;
    world.logEntries.push_back({kind, text});
    if (world.logEntries.size() > 1000) world.logEntries.pop_front();
}

void Log::Exception(std::string_view origin, std::exception_ptr exception) {
    std::string text(origin);
    try {
        std::rethrow_exception(exception);
    } catch (const std::exception& known) {
        text.append(": ").append(known.what());
    } catch (...) {
        text.append(": something that is not an exception was thrown");
    }
    Write(LogKind::Exception, text);
}

}  // namespace engine
