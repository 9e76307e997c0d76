#include "content/SaveReader.h"

#include <algorithm>

#include "catalogue/Catalogue.h"

namespace game {

// Costs of things, compared with a piece of furniture, by the time that they take to open when all stand in one spot.
static constexpr size_t moving = 8, giant = 100, storm = 40;
// Number of strokes of paint, of their points and of letters in names that cost as much as a piece of furniture.
static constexpr size_t strokes = 2, points = 64, letters = 32;

static size_t CostOf(GameObjectType type) {
    constexpr float tall = 4;  // metres
    if (type == GameObjectType::Tornado) return storm;
    const CatalogueRow* row = FindCatalogueRow(type);
    if (row && row->height > tall) return giant;
    constexpr std::string_view kinds[] = {"humanoid", "creature", "animal", "picture monster", "vehicle", "craft"};
    return row && std::ranges::count(kinds, row->archetype) ? moving : 1;
}

// Includes things that are glued on or hang on others.
template <class Record> static size_t CostOf(const std::vector<Record>& things) {
    size_t cost = 0;
    for (const AbstractSavedObject& thing : things)
        // Nested things are restored one after the other.
        cost += CostOf(thing.gameObjectType) + 2 * CostOf(thing.abstractNestedObjects) +
                moving * (thing.ballonsPositions.size() + thing.rocketsPositions.size()) + thing.Welds.size() +
                thing.savedCharacter.characterName.size() / letters;
    return cost;
}

static size_t CostOf(const DrawingsSavedData& paint) {
    size_t cost = paint.DrawingsData.size() / strokes;
    for (const DrawingData& stroke : paint.DrawingsData) cost += stroke.Points.size() / points;
    return cost;
}

std::optional<SaveData> SaveReader::Read(std::string_view text, std::string* problem) {
    constexpr size_t most = 16000;  // a save of this cost opens within about ten seconds
    auto save = PlainJson::Read<SaveData>(text, problem);
    if (!save) return save;
    const KelvarySaver& composition = save->kelvarySaver;
    const size_t lines =
        save->savedRopes.size() + save->savedRails.size() + composition.Ropes.size() + composition.Rails.size();
    const size_t cost = CostOf(save->savedObjects) + CostOf(composition.objects) + lines + CostOf(save->MovedCars) +
                        CostOf(save->DrawingsSavedData) + save->presetName.size() / letters;
    // When the save is stored, members that the text left out are added. A large save may then be too large to be read.
    constexpr size_t large = 1 << 20;
    const auto canBeStored = [&] { return text.size() < large || PlainJson::Read<SaveData>(PlainJson::Write(*save)); };
    if (cost <= most && canBeStored()) return save;
    if (problem) *problem = tooMuch;
    return {};
}

}  // namespace game
