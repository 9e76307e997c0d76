#pragma once

#include <optional>

#include "core/LoggerHelper.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace game {

// A plain record in a file of its own. Whatever goes wrong is in the log, and nothing that was stored is lost.
struct RecordFile {
    // Nothing for a file that is missing or cannot be read.
    template <class T, class Format = PlainJson> static std::optional<T> Load(const Files::Path& path) {
        std::string problem;
        auto record = Read<T, Format>(path, problem);
        if (!record && problem.empty() && Files::Exists(path)) problem = "it is empty";
        if (!problem.empty()) LoggerHelper::LogError(path.filename().string() + " cannot be read: " + problem);
        return record;
    }
    // Answers whether it is safely stored; if not, what was there before still is. A damaged file is kept beside the
    // new one.
    template <class T>
    static bool Save(const Files::Path& path, const T& record, JsonStyle style = JsonStyle::Compact) {
        std::string problem;
        Read<T, PlainJson>(path, problem);
        if (!problem.empty()) Files::SetAside(path);
        if (Files::Write(path, PlainJson::Write(record, style), &problem)) return true;
        LoggerHelper::LogError(path.filename().string() + " cannot be stored: " + problem);
        return false;
    }

private:
    template <class T, class Format> static std::optional<T> Read(const Files::Path& path, std::string& problem) {
        const auto text = Files::Read(path, &problem);
        return text ? Format::template Read<T>(*text, &problem) : std::nullopt;
    }
};

}  // namespace game
