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
    // What a callback, routine or task threw, with where it came from.
    static void Exception(std::string_view origin, std::exception_ptr exception);
    static void Write(LogKind kind, std::string_view text);
    // Entries below this kind are not printed. Worlds keep them all the same.
    static void PrintFrom(LogKind kind);
    // For a program's start: from now on it neither waits for who reads the log nor ends with him. While a terminal is
    // stopped or a reader hangs, lines get lost.
    static void OutliveReaders();
};

}  // namespace engine
