#include "content/SaveReader.h"

#include <algorithm>

#include "catalogue/Catalogue.h"

namespace game {

// Whatever moves by itself costs the game as much as eight pieces of furniture.
static constexpr size_t moving = 8;

static size_t CostOf(GameObjectType type) {
    const CatalogueRow* row = FindCatalogueRow(type);
    constexpr std::string_view kinds[] = {"humanoid", "creature", "animal", "picture monster", "vehicle", "craft"};
    return row && std::ranges::count(kinds, row->archetype) ? moving : 1;
}

// With what is glued onto things and hangs on them.
static size_t CostOf(const std::vector<AbstractSavedObject>& things) {
    size_t cost = 0;
    for (const AbstractSavedObject& thing : things)
        cost += CostOf(thing.gameObjectType) + 2 * CostOf(thing.abstractNestedObjects) +  // one after the other
                moving * (thing.ballonsPositions.size() + thing.rocketsPositions.size());
    return cost;
}

std::optional<SaveData> SaveReader::Read(std::string_view text, std::string* problem) {
    constexpr size_t most = 16000;  // opens within some ten seconds
    auto save = PlainJson::Read<SaveData>(text, problem);
    if (!save) return save;
    const size_t cost = CostOf(save->savedObjects) + CostOf(save->kelvarySaver.objects) + save->savedRopes.size() +
                        save->savedRails.size();
    if (cost <= most) return save;
    if (problem) *problem = tooMuch;
    return {};
}

}  // namespace game
