#pragma once

#include <functional>
#include <optional>

#include "core/LoggerHelper.h"
#include "engine/data/FileLock.h"
#include "engine/data/Stored.h"

namespace game {

// A plain record in a file of its own. Whatever goes wrong is in the log, and nothing that was stored is lost.
struct RecordFile {
    // Nothing for a file that is missing or cannot be read. A damaged one that the game keeps for itself is put aside;
    // those that the player sees in lists stay where they are.
    template <class T, class Format = PlainJson> static std::optional<T> Load(const Files::Path& path) {
        T record;
        std::string problem;
        const Found found = ReadRecord<Format>(path, record, problem);
        if (found == Found::Missing && Files::Exists(path)) problem = "it is empty";
        if (!problem.empty()) Report(path, "read", problem);
        if (found == Found::Damaged && path.parent_path() == Files::Root()) Files::SetAside(path);
        return found == Found::Whole ? std::optional(std::move(record)) : std::nullopt;
    }
    // Answers whether it is safely stored; if not, what was there before still is. A damaged file is kept beside the
    // new one, and one that can't be read just now is left alone.
    template <class T>
    static bool Save(const Files::Path& path, const T& record, JsonStyle style = JsonStyle::Compact) {
        T before;
        return MayReplace(path, before) && Write(path, PlainJson::Write(record, style));
    }
    // The way to change a record that another game of this player may change, too. `change` gets what the file holds
    // now, or a fresh record, and answers whether it has changed something. It does nothing else: other games wait.
    template <class T, class Format = PlainJson>
    static Storing Change(const Files::Path& path, const std::function<bool(T&)>& change,
                          JsonStyle style = JsonStyle::Compact) {
        const FileLock lock(path);
        T record;
        if (!MayReplace<T, Format>(path, record)) return Storing::Failed;
        if (!change(record)) return Storing::Unneeded;
        return Write(path, Format::Write(record, style)) ? Storing::Done : Storing::Failed;
    }

private:
    static void Report(const Files::Path& path, const char* what, const std::string& problem) {
        LoggerHelper::LogError(path.filename().string() + " cannot be " + what + ": " + problem);
    }
    template <class T, class Format = PlainJson> static bool MayReplace(const Files::Path& path, T& stored) {
        std::string problem;
        const Found found = ReadRecord<Format>(path, stored, problem);
        if (!problem.empty()) Report(path, "read", problem);
        if (found == Found::Damaged) Files::SetAside(path);
        return found != Found::Unreadable;
    }
    static bool Write(const Files::Path& path, const std::string& text) {
        std::string problem;
        if (Files::Write(path, text, &problem)) return true;
        Report(path, "stored", problem);
        return false;
    }
};

}  // namespace game
