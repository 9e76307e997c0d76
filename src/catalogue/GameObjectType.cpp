#include "catalogue/GameObjectType.h"

#include <unordered_map>

namespace game {

namespace {

struct Entry {
    GameObjectType type;
    std::string_view name;
};
constexpr Entry entries[] = {
#define TYPE(name, number) {GameObjectType::name, #name},
#include "catalogue/GameObjectTypes.inc"
#undef TYPE
};

constexpr std::string_view chapters[] = {
    "Vorlims", "Enemies",      "Allies",     "Vehicles",  "Buildings",   "Syringes", "Modes",
    "Bombs",   "Downloadable", "Composites", "None",      "Animals",     "Weapons",  "MyContent",
    "Blocks",  "Traps",        "Anomalies",  "Fireworks", "Collections", "Morph",    "Magic"};

}  // namespace

std::string_view NameOf(GameObjectType type) {
    static const auto names = [] {
        std::unordered_map<int, std::string_view> byNumber;
        for (const Entry& entry : entries) byNumber[int(entry.type)] = entry.name;
        return byNumber;
    }();
    auto found = names.find(int(type));
    return found == names.end() ? std::string_view() : found->second;
}

std::optional<GameObjectType> GameObjectTypeFromName(std::string_view name) {
    static const auto types = [] {
        std::unordered_map<std::string_view, GameObjectType> byName;
        for (const Entry& entry : entries) byName[entry.name] = entry.type;
        return byName;
    }();
    auto found = types.find(name);
    if (found == types.end()) return {};
    return found->second;
}

const std::vector<GameObjectType>& AllGameObjectTypes() {
    static const auto all = [] {
        std::vector<GameObjectType> types;
        for (const Entry& entry : entries) types.push_back(entry.type);
        return types;
    }();
    return all;
}

std::string_view NameOf(ChapterType chapter) {
    const auto index = size_t(chapter);
    return index < std::size(chapters) ? chapters[index] : std::string_view();
}

std::optional<ChapterType> ChapterTypeFromName(std::string_view name) {
    for (size_t i = 0; i < std::size(chapters); ++i)
        if (chapters[i] == name) return ChapterType(i);
    return {};
}

}  // namespace game
