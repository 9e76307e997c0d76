#include "online/editor/OwnFighters.h"

#include <algorithm>

#include "actors/kinds/CharacterPartsCategory.h"
#include "content/StoredPicture.h"
#include "core/ActorTypes.h"
#include "core/RecordFile.h"
#include "engine/data/Base64.h"
#include "online/editor/ModEditorModules.h"

namespace game::TarnwickOnline {

namespace {

using Part = CharacterPartsCategoryType;

SavedCharacter Convert(const CompositeToilet::DataPreset& record) {
    const auto& ids = record.RendererData;
    SavedCharacter character;
    character.modType = GameObjectType::CompositeToilet;
    character.configurations = {{int(Part::Toilets), ids.ToiletsId},     {int(Part::Colors), ids.ColorsId},
                                {int(Part::Heads), ids.HeadsId},         {int(Part::Accessories), ids.AccessoriesId},
                                {int(Part::Platforms), ids.PlatformsId}, {int(Part::Arms), ids.ArmsId},
                                {int(Part::Systems), ids.SystemsId}};
    return character;
}

SavedCharacter Convert(const CompositeAgent::DataPreset& record) {
    const auto& ids = record.RendererData;
    SavedCharacter character;
    character.modType = GameObjectType::CompositeAgent;
    character.configurations = {{int(Part::Bodies), ids.BodiesId},
                                {int(Part::Heads), ids.HeadsId},
                                {int(Part::Accessories), ids.AccessoriesId},
                                {int(Part::Systems), ids.SystemsId},
                                {int(Part::Weapons), ids.WeaponsId}};
    return character;
}

// Returns the shorter side of a PNG picture, in pixels.
float ShorterSide(const std::string& png) {
    const auto number = [&](size_t at) {
        uint32_t value = 0;
        for (size_t i = at; i < at + 4; ++i) value = value << 8 | uint8_t(png[i]);
        return value;
    };
    constexpr size_t width = 16, height = 20, end = 24;  // positions in the file
    return png.size() < end ? 0 : float(std::min(number(width), number(height)));
}

}  // namespace

std::vector<std::pair<std::string, SavedCharacter>> OwnFighters(const std::vector<std::string>& known) {
    std::vector<std::pair<std::string, SavedCharacter>> all;
    const auto isKnown = [&](const Files::Path& file) { return std::ranges::count(known, file.string()) > 0; };
    const auto addAll = [&]<class Record>(const Files::Path& folder, const Record*) {
        for (const Files::Path& file : Files::List(folder, ".json")) {
            if (isKnown(file)) continue;
            const auto record = RecordFile::Load<Record, GeneralJson>(file);
            if (!record) continue;
            SavedCharacter character = Convert(*record);
            character.characterName = record->Name.value_or("");
            character.typeOfActor = int(record->IsAllies ? TypeOfActor::Allias : TypeOfActor::Enemies);
            character.imageData = record->Icon;
            all.emplace_back(file.string(), std::move(character));
        }
    };
    addAll(ModEditorModule_EnemiesAllies::TOILETS_SAVE_PATH(), static_cast<CompositeToilet::DataPreset*>(nullptr));
    addAll(ModEditorModule_EnemiesAllies::AGENTS_SAVE_PATH(), static_cast<CompositeAgent::DataPreset*>(nullptr));
    for (const Files::Path& file : Files::List(ModEditorModule_Vorlims::VORLIMS_SAVE_PATH(), ".svorlim")) {
        if (isKnown(file)) continue;
        const auto record = RecordFile::Load<ModEditorModule_Vorlims::VorlimData, GeneralJson>(file);
        const auto picture = Files::Read(Files::Path(file).replace_extension(".png"));
        if (!record || !picture) continue;
        SavedCharacter monster;
        monster.modType = GameObjectType::CompositeVorlim;
        monster.typeOfActor = int(TypeOfActor::Vorlims);
        monster.characterName = record->Name;
        // At half of the largest scale the whole picture fills the frame.
        const float zoom = ModEditorModule_Vorlims::FaceScale(record->Scale) / ModEditorModule_Vorlims::FaceScale(0.5f);
        monster.imageScale = Vector3::One * std::max(zoom, 1.0f);
        monster.defaultImageSize = ShorterSide(*picture);
        monster.imageData = ToBase64({reinterpret_cast<const uint8_t*>(picture->data()), picture->size()});
        ShrinkPicture(monster);  // the picture may be a photo of any size
        all.emplace_back(file.string(), std::move(monster));
    }
    return all;
}

}  // namespace game::TarnwickOnline
