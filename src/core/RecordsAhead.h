#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/RecordFile.h"
#include "engine/base/Task.h"

namespace game {

// Loads the records for a list of stored files, such as the player's characters. Hundreds of files with pictures take a
// second, so Read loads them in the background before the list opens. IsCurrent tells the open list which files it has
// to load again.
template <class T> class RecordsAhead {
public:
    // `reader` reads these files on another thread, and is also used by all later calls of Load.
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

    // Returns the same as RecordFile::Load, but without reading the file if Read has done so and the file has not
    // changed since.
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
