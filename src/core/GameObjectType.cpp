#include "core/GameObjectType.h"

#include <algorithm>

#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace game {

namespace {

constexpr int lastOfCode = 10000;  // higher numbers are for types that only the catalogue names

// The fields of a catalogue line that define its type.
struct TypeLine {
    std::string type;
    int number = 0;

    RECORD_FIELDS(type, number)
};

// Reads the types of the code and of the catalogue. Damaged lines and names or numbers that are taken are left out
// silently, since LoadCatalogue reports them.
std::map<int, std::string> ReadTypes() {
    std::map<int, std::string> names{
#define TYPE(name, number) {number, #name},
#include "core/GameObjectTypes.inc"
#undef TYPE
    };
    const auto isKnown = [&](const std::string& type) {
        return std::ranges::any_of(names, [&](const auto& known) { return known.second == type; });
    };
    for (const ChapterType chapter : EnumValues<ChapterType>()) {
        const auto text = Files::Read(Files::Asset("catalogue/" + std::string(NameOf(chapter)) + ".json"));
        const auto lines = text ? GeneralJson::Read<std::vector<TypeLine>>(*text) : std::nullopt;
        if (!lines) continue;
        for (const TypeLine& line : *lines)
            if (line.number > lastOfCode && !isKnown(line.type)) names.emplace(line.number, line.type);
    }
    return names;
}

}  // namespace

}  // namespace game

template <> const engine::detail::EnumTable& engine::detail::TableOf<game::GameObjectType>() {
    static const EnumTable table(game::ReadTypes());
    return table;
}
