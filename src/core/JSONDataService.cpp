#include "core/JSONDataService.h"

#include "core/LoggerHelper.h"
#include "engine/data/Files.h"

namespace game {

namespace {

struct DataServiceConfig {
    // Within 0x0001 to 0x03FF, so that surrogates stay surrogates of their kind and nothing else becomes one.
    // Changing it makes all stored files unreadable.
    int32_t scramblingKey = 725;

    RECORD_FIELDS(scramblingKey)
};

Files::Path PathOf(std::string_view relativePath) { return Files::Root().string() + std::string(relativePath); }

// The character at `at`, which moves on; nothing when there is none.
std::optional<uint32_t> Next(std::string_view text, size_t& at) {
    const auto first = uint8_t(text[at++]);
    if (first < 0x80) return first;
    const int more = first >= 0xf0 && first < 0xf8   ? 3
                     : first >= 0xe0 && first < 0xf0 ? 2
                     : first >= 0xc2 && first < 0xe0 ? 1
                                                     : 0;
    if (more == 0 || at + more > text.size()) return {};
    uint32_t character = first & (0x3f >> more);
    for (int i = 0; i < more; ++i) {
        const auto next = uint8_t(text[at++]);
        if ((next & 0xc0) != 0x80) return {};
        character = character << 6 | (next & 0x3f);
    }
    return character;
}

void Append(std::string& text, uint32_t character) {
    if (character < 0x80) {
        text += char(character);
        return;
    }
    const int more = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    text += char((0xf00 >> (more + 1)) | character >> (6 * more));
    for (int i = more; i-- > 0;) text += char(0x80 | (character >> (6 * i) & 0x3f));
}

}  // namespace

JSONDataService::JSONDataService() {
    const auto text = Files::Read(Files::Asset("Configs/DataService.json"));
    _num = PlainJson::Read<DataServiceConfig>(text.value_or("")).value_or(DataServiceConfig()).scramblingKey;
}

std::optional<std::string> JSONDataService::Scramble(std::string_view text, uint16_t key) {
    std::string result;
    for (size_t at = 0; at < text.size();) {
        const auto character = Next(text, at);
        if (!character) return {};
        if (*character < 0x10000) {
            Append(result, *character ^ key);
        } else {  // two units, of which each carries ten bits
            const uint32_t bits = *character - 0x10000;
            Append(result, 0x10000 + ((bits >> 10 ^ key) << 10 | ((bits & 0x3ff) ^ key)));
        }
    }
    return result;
}

bool JSONDataService::SaveText(std::string_view relativePath, std::string_view json) {
    const auto scrambled = Scramble(json, uint16_t(_num));
    std::string problem = "the record holds a text that is no UTF-8";
    if (scrambled && Files::Write(PathOf(relativePath), *scrambled, &problem)) return true;
    LoggerHelper::LogError("Unable to save data due to: " + problem + " " + std::string(relativePath));
    return false;
}

std::optional<std::string> JSONDataService::LoadText(std::string_view relativePath) {
    std::string problem;
    const auto stored = Files::Read(PathOf(relativePath), &problem);
    if (stored) {
        if (auto json = Scramble(*stored, uint16_t(_num))) return json;
        problem = "the file is no text";
    }
    if (!problem.empty()) ReportDamage(relativePath, problem);
    return {};
}

void JSONDataService::ReportDamage(std::string_view relativePath, std::string_view problem) {
    LoggerHelper::LogError("Failed to load data due to: " + std::string(problem) + " " + std::string(relativePath));
    Files::SetAside(PathOf(relativePath));  // the next save must not destroy what may still be in it
}

void JSONDataService::DeleteSavedData(std::string_view relativePath) { Files::Delete(PathOf(relativePath)); }

}  // namespace game
