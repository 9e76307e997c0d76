#include "core/JSONDataService.h"

#include "core/LoggerHelper.h"
#include "engine/base/Utf8.h"
#include "engine/data/Files.h"

namespace game {

namespace {

struct DataServiceConfig {
    // Must lie within 0x0001 to 0x03FF: then surrogates stay surrogates of their kind, and no other unit becomes one. A
    // changed key makes all stored files unreadable.
    int32_t scramblingKey = 725;

    RECORD_FIELDS(scramblingKey)
};

Files::Path PathOf(std::string_view relativePath) { return Files::Root().string() + std::string(relativePath); }

}  // namespace

JSONDataService::JSONDataService() {
    const auto text = Files::Read(Files::Asset("Configs/DataService.json"));
    _num = PlainJson::Read<DataServiceConfig>(text.value_or("")).value_or(DataServiceConfig()).scramblingKey;
}

std::optional<std::string> JSONDataService::Scramble(std::string_view text, uint16_t key) {
    std::string result;
    for (size_t at = 0; at < text.size();) {
        const auto character = NextLetter(text, at);
        if (!character) return {};
        if (*character < 0x10000) {
            AppendLetter(result, *character ^ key);
        } else {  // two UTF-16 units, of which each carries ten bits
            const uint32_t bits = *character - 0x10000;
            AppendLetter(result, 0x10000 + ((bits >> 10 ^ key) << 10 | ((bits & 0x3ff) ^ key)));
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

Found JSONDataService::LoadText(std::string_view relativePath, std::string& json, std::string& problem) {
    const auto stored = Files::Read(PathOf(relativePath), &problem);
    if (!stored) return problem.empty() ? Found::Missing : Found::Unreadable;
    if (auto text = Scramble(*stored, uint16_t(_num))) {
        json = std::move(*text);
        return Found::Whole;
    }
    problem = "the file is no text";
    return Found::Damaged;
}

void JSONDataService::Report(std::string_view relativePath, Found found, std::string_view problem) {
    LoggerHelper::LogError("Failed to load data due to: " + std::string(problem) + " " + std::string(relativePath));
    // Keeps the damaged file under another name, since the next save would overwrite data that may still be in it.
    if (found == Found::Damaged) Files::SetAside(PathOf(relativePath));
}

void JSONDataService::DeleteSavedData(std::string_view relativePath) { Files::Delete(PathOf(relativePath)); }

std::unique_ptr<FileLock> JSONDataService::Lock(std::string_view relativePath) {
    return std::make_unique<FileLock>(PathOf(relativePath));
}

}  // namespace game
