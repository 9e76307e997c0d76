#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "engine/Forward.h"

namespace engine {

enum class LogKind { Info, Warning, Error, Exception };

struct LogEntry {
    LogKind kind;
    std::string text;
};

// The log of the process. Any thread may write. What the main thread writes is also kept by the current world, where
// the debug console and the tests read it.
class Log {
public:
    static void Info(std::string_view text) { Write(LogKind::Info, text); }
    static void Warning(std::string_view text) { Write(LogKind::Warning, text); }
    static void Error(std::string_view text) { Write(LogKind::Error, text); }
    // Logs an exception of a callback, routine or task. `origin` says where it was thrown.
    static void Exception(std::string_view origin, std::exception_ptr exception);
    static void Write(LogKind kind, std::string_view text);
    // Entries below this kind are not printed. Worlds keep them all the same.
    static void PrintFrom(LogKind kind);
    // Makes the log safe for a program that runs on: call it at the start, and the program neither waits for the
    // process that reads its log nor ends with it. Lines are lost while the terminal is stopped or the reader hangs.
    static void DontDependOnReader();
};

}  // namespace engine
