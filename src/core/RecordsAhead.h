#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/RecordFile.h"
#include "engine/base/Task.h"

namespace game {

// Loads the records of a list that shows stored files. There may be hundreds with pictures, which take a second, so
// they can be read in the background before the list opens. Later the list asks which of them have changed.
template <class T> class RecordsAhead {
public:
    // `reader` reads all files from now on, also on another thread.
    void Read(std::vector<Files::Path> files, RecordFile::Reader<T> reader = &ReadRecord<PlainJson, T>) {
        read = reader;
        records = std::make_shared<Records>();
        reading = InBackground([files = std::move(files), records = records, reader] {
            for (const Files::Path& file : files) {
                Entry entry{Files::Version(file), {}};
                std::string problem;
                if (reader(file, entry.record, problem) == Found::Whole) records->emplace(file, std::move(entry));
            }
        });
    }
    bool IsReading() const { return !reading.IsDone(); }

    // Does the same as RecordFile::Load, but at once if the file was read ahead and has not changed since.
    std::optional<T> Load(const Files::Path& file) {
        const std::string& version = loaded[file] = Files::Version(file);
        if (records && !IsReading())
            if (auto entry = records->extract(file); entry && entry.mapped().version == version)
                return std::move(entry.mapped().record);
        return RecordFile::Load<T>(file, read);
    }
    // Returns whether the file is still as it was when Load has read it.
    bool IsCurrent(const Files::Path& file) const {
        const auto known = loaded.find(file);
        return known != loaded.end() && known->second == Files::Version(file);
    }

private:
    struct Entry {
        std::string version;
        T record;
    };
    using Records = std::map<Files::Path, Entry>;

    RecordFile::Reader<T> read = &ReadRecord<PlainJson, T>;
    Task<> reading;
    std::shared_ptr<Records> records;           // belongs to the other thread until it has read them all
    std::map<Files::Path, std::string> loaded;  // versions of the files that Load has read
};

}  // namespace game
