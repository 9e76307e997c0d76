#pragma once

#include <functional>
#include <optional>

#include "core/LoggerHelper.h"
#include "engine/data/FileLock.h"
#include "engine/data/Stored.h"

namespace game {

// Loads and stores a plain record in a file of its own. Errors are logged, and nothing that was stored before gets
// lost.
struct RecordFile {
    // Returns nothing if the file is missing or cannot be read. A damaged file directly in the data folder is put aside
    // under another name; files in folders below it, which the player sees in lists, stay where they are.
    template <class T, class Format = PlainJson> static std::optional<T> Load(const Files::Path& path) {
        return Load<T>(path, &ReadRecord<Format, T>);
    }
    // `read` replaces ReadRecord, for files in another format.
    template <class T> using Reader = Found (*)(const Files::Path& path, T& record, std::string& problem);
    template <class T> static std::optional<T> Load(const Files::Path& path, Reader<T> read) {
        T record;
        std::string problem;
        const Found found = read(path, record, problem);
        if (found == Found::Missing && Files::Exists(path)) problem = "it is empty";
        if (!problem.empty()) Report(path, "read", problem);
        if (found == Found::Damaged && path.parent_path() == Files::Root()) Files::SetAside(path);
        return found == Found::Whole ? std::optional(std::move(record)) : std::nullopt;
    }
    // Returns whether the record is safely stored. If not, the file keeps its former content. A damaged file is put
    // aside before the new one is written; a file that can't be read at the moment is left alone.
    template <class T>
    static bool Save(const Files::Path& path, const T& record, JsonStyle style = JsonStyle::Compact) {
        T before;
        return MayReplace(path, before) && Write(path, PlainJson::Write(record, style));
    }
    // Changes a record that another game of this player may change, too. `change` gets the current content of the file,
    // or a new record, and returns whether it has changed anything. It should do nothing else, since other games have
    // to wait for it.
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
