#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/data/FileLock.h"
#include "engine/data/Json.h"
#include "engine/data/Stored.h"

namespace game {

// Keeps one record a file between launches. A feature owns its record type and its file's name, which begins with "/".
// StoredRecord is the way to change one.
class IPersistentDataService {
public:
    virtual ~IPersistentDataService() = default;

    // Answers whether the record is safely stored; if not, what was stored before still is.
    template <class T> bool SaveData(std::string_view relativePath, const T& record) {
        return SaveText(relativePath, GeneralJson::Write(record));
    }
    // `record` keeps what it holds unless it is found whole.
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
    // Always gives a record: a fresh one, with `newFile` set, where none is stored or it cannot be read.
    template <class T> T LoadData(std::string_view relativePath, bool& newFile) {
        T record;
        newFile = Load(relativePath, record) != Found::Whole;
        return record;
    }
    virtual void DeleteSavedData(std::string_view relativePath) = 0;
    // Other games of this player wait with their changes while the answer lives.
    virtual std::unique_ptr<engine::FileLock> Lock(std::string_view) { return nullptr; }

private:
    virtual bool SaveText(std::string_view relativePath, std::string_view json) = 0;
    virtual Found LoadText(std::string_view relativePath, std::string& json, std::string& problem) = 0;
    virtual void Report(std::string_view relativePath, Found found, std::string_view problem) = 0;
};

}  // namespace game
