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

// Removes control characters and indents every line but the first. Many texts come from other players: they must not
// steer the terminal, and a text of several lines must not look like several entries.
std::string Clean(std::string_view written) {
    std::string text;
    for (size_t end; (end = written.find('\n')) != written.npos; written.remove_prefix(end + 1))
        text += OneLine(written.substr(0, end)) + "\n    ";
    return text + OneLine(written);
}

// Allows 500 printed lines a second after a burst of 5000, as other players can make a game write without end.
// Exceptions are printed in any case.
bool IsReadable() {
    using namespace std::chrono;
    // The time set aside for each line, and how far lines may run ahead of it.
    constexpr nanoseconds pause = milliseconds(2), saved = 5000 * pause;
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

void Log::DontDependOnReader() {
    // Sets a handler rather than SIG_IGN, which programs started by this one would inherit. A SIGPIPE that is already
    // ignored stays so.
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
    // Opens the pipe or terminal again rather than change its flags, as other programs that write to it may want to
    // wait. A socket can't be opened again, so its flags were changed above.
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
    World& world = *World::current;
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
