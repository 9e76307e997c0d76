#pragma once

#include <cstdint>

#include "core/IPersistentDataService.h"

namespace game {

// Keeps records as scrambled JSON in the player's data folder. Scrambling only hides them from a casual look; it
// doesn't protect them from changes.
class JSONDataService : public IPersistentDataService {
public:
    JSONDataService();

    void DeleteSavedData(std::string_view relativePath) override;
    std::unique_ptr<FileLock> Lock(std::string_view relativePath) override;

    // Combines every UTF-16 unit of the text with the key by exclusive or; doing it twice gives the text back. Returns
    // nothing if the text is not valid UTF-8.
    static std::optional<std::string> Scramble(std::string_view text, uint16_t key);

private:
    bool SaveText(std::string_view relativePath, std::string_view json) override;
    Found LoadText(std::string_view relativePath, std::string& json, std::string& problem) override;
    void Report(std::string_view relativePath, Found found, std::string_view problem) override;

    int32_t _num;  // the scrambling key; only its low 16 bits are used
};

// Names of data files that more than one feature knows.
struct PersistentDataPath {
    static constexpr std::string_view NYEventDataPath = "/NYEventData.json";
    static constexpr std::string_view PvpArenaDataPath = "/PvpArenaData.json";
};

}  // namespace game
