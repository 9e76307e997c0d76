#include "weapons/WeaponType.h"

#include <algorithm>

#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace game::Ombrevo::Kestrune {

namespace {

// The fields of a line in Inventory.json that define a weapon's type.
struct TypeLine {
    std::string type;
    int number = 0;

    RECORD_FIELDS(type, number)
};

// Reads the types and skips lines whose name is taken or whose number is not the next one. WeaponRows, which reads the
// whole table, reports such lines.
std::map<int, std::string> ReadTypes() {
    auto names = engine::detail::EnumTable(engine::detail::WriteAll<WeaponType>()).Names();
    const auto text = Files::Read(Files::Asset("weapons/Inventory.json"));
    const auto lines = text ? GeneralJson::Read<std::vector<TypeLine>>(*text) : std::nullopt;
    for (const TypeLine& line : lines.value_or(std::vector<TypeLine>()))
        if (line.number == names.rbegin()->first + 1 &&
            std::ranges::none_of(names, [&](const auto& known) { return known.second == line.type; }))
            names.emplace(line.number, line.type);
    return names;
}

}  // namespace

}  // namespace game::Ombrevo::Kestrune

template <> const engine::detail::EnumTable& engine::detail::TableOf<game::Ombrevo::Kestrune::WeaponType>() {
    static const EnumTable table(game::Ombrevo::Kestrune::ReadTypes());
    return table;
}
