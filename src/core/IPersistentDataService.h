#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/data/FileLock.h"
#include "engine/data/Json.h"
#include "engine/data/Stored.h"

namespace game {

// Keeps records between launches, one in each file. A feature has a record type of its own and a file name that begins
// with "/". To change a record use StoredRecord.
class IPersistentDataService {
public:
    virtual ~IPersistentDataService() = default;

    // Returns whether the record is safely stored. If not, the file keeps its former content.
    template <class T> bool SaveData(std::string_view relativePath, const T& record) {
        return SaveText(relativePath, GeneralJson::Write(record));
    }
    // Reads a record. `record` changes only if the file was found and read completely.
    template <class T> Found Load(std::string_view relativePath, T& record) {
        std::string json, problem;
        Found found = LoadText(relativePath, json, problem);
        if (found == Found::Whole) {
            if (auto read = GeneralJson::Read<T>(json, &problem))
                record = std::move(*read);
            else
                found = problem.empty() ? Found::Missing : Found::Damaged;
        }
        if (!problem.empty()) Report(relativePath, found, problem);
        return found;
    }
    // Always returns a record: a new one, with `newFile` set to true, if none is stored or it cannot be read.
    template <class T> T LoadData(std::string_view relativePath, bool& newFile) {
        T record;
        newFile = Load(relativePath, record) != Found::Whole;
        return record;
    }
    virtual void DeleteSavedData(std::string_view relativePath) = 0;
    // Makes other games of this player wait with their changes for as long as the returned lock exists.
    virtual std::unique_ptr<engine::FileLock> Lock(std::string_view) { return nullptr; }

private:
    virtual bool SaveText(std::string_view relativePath, std::string_view json) = 0;
    virtual Found LoadText(std::string_view relativePath, std::string& json, std::string& problem) = 0;
    virtual void Report(std::string_view relativePath, Found found, std::string_view problem) = 0;
};

}  // namespace game
