#include "core/LoggerHelper.h"

#include <string>

#include "engine/base/Log.h"
#include "engine/base/Static.h"

namespace game {

namespace {

const Static<bool> useLogging{true};

void Write(LogKind kind, std::string_view message) {
    if (*useLogging) engine::Log::Write(kind, message);
}

void Write(LogKind kind, std::string_view scriptName, std::string_view message) {
    if (*useLogging) engine::Log::Write(kind, "[" + std::string(scriptName) + "]: " + std::string(message));
}

}  // namespace

void LoggerHelper::Log(std::string_view message) { Write(LogKind::Info, message); }
void LoggerHelper::LogWarning(std::string_view message) { Write(LogKind::Warning, message); }
void LoggerHelper::LogError(std::string_view message) { Write(LogKind::Error, message); }
void LoggerHelper::Log(std::string_view scriptName, std::string_view message) {
    Write(LogKind::Info, scriptName, message);
}
void LoggerHelper::LogWarning(std::string_view scriptName, std::string_view message) {
    Write(LogKind::Warning, scriptName, message);
}
void LoggerHelper::LogError(std::string_view scriptName, std::string_view message) {
    Write(LogKind::Error, scriptName, message);
}
void LoggerHelper::SetUseLogging(bool on) { useLogging = on; }

}  // namespace game
