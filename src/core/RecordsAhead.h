#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "core/RecordFile.h"
#include "engine/base/Task.h"

namespace game {

// Reads the records of some folders in the background before they are needed: hundreds with pictures take a second.
template <class T> class RecordsAhead {
public:
    void Read(std::vector<Files::Path> folders) {
        records = std::make_shared<Records>();
        reading = InBackground([folders = std::move(folders), records = records] {
            for (const Files::Path& folder : folders) {
                for (const Files::Path& file : Files::List(folder)) {
                    Entry entry{WrittenAt(file), {}};
                    std::string problem;
                    if (ReadRecord<PlainJson>(file, entry.record, problem) == Found::Whole)
                        records->emplace(file, std::move(entry));
                }
            }
        });
    }
    bool IsReading() const { return !reading.IsDone(); }

    // Does the same as RecordFile::Load, but at once if the file was read ahead and has not changed since. Each record
    // is handed out only once.
    std::optional<T> Load(const Files::Path& file) {
        if (records && !IsReading())
            if (auto entry = records->extract(file); entry && entry.mapped().written == WrittenAt(file))
                return std::move(entry.mapped().record);
        return RecordFile::Load<T>(file);
    }

private:
    struct Entry {
        std::filesystem::file_time_type written;
        T record;
    };
    using Records = std::map<Files::Path, Entry>;

    static std::filesystem::file_time_type WrittenAt(const Files::Path& file) {
        std::error_code error;
        return std::filesystem::last_write_time(file, error);
    }

    Task<> reading;
    std::shared_ptr<Records> records;  // belongs to the other thread until it has read them all
};

}  // namespace game
