#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/FileLock.h"
#include "engine/data/Json.h"

namespace game {

// Keeps one record a file between launches. A feature owns its record type and its file's name, which begins with "/".
class IPersistentDataService {
public:
    virtual ~IPersistentDataService() = default;

    // Answers whether the record is safely stored; if not, what was stored before still is.
    template <class T> bool SaveData(std::string_view relativePath, const T& record) {
        return SaveText(relativePath, GeneralJson::Write(record));
    }
    // Always gives a record: a fresh one, with `newFile` set, where none is stored or it cannot be read.
    template <class T> T LoadData(std::string_view relativePath, bool& newFile) {
        newFile = false;
        std::string problem;
        if (auto text = LoadText(relativePath)) {
            if (auto record = GeneralJson::Read<T>(*text, &problem)) return std::move(*record);
            if (!problem.empty()) ReportDamage(relativePath, problem);
        }
        newFile = true;
        return T();
    }
    virtual void DeleteSavedData(std::string_view relativePath) = 0;
    // Other games of this player wait with their changes while the answer lives.
    virtual std::unique_ptr<engine::FileLock> Lock(std::string_view) { return nullptr; }

private:
    virtual bool SaveText(std::string_view relativePath, std::string_view json) = 0;
    virtual std::optional<std::string> LoadText(std::string_view relativePath) = 0;
    virtual void ReportDamage(std::string_view relativePath, std::string_view problem) = 0;
};

}  // namespace game
