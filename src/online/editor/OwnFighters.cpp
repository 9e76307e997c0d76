#include "online/editor/OwnFighters.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <iterator>

#include "actors/kinds/CharacterPartsCategory.h"
#include "content/StoredPicture.h"
#include "core/ActorTypes.h"
#include "engine/base/DateTime.h"
#include "engine/data/Base64.h"
#include "online/editor/ModEditorModules.h"

namespace game::TarnwickOnline {

namespace {

using Part = CharacterPartsCategoryType;

SavedCharacter Convert(const CompositeToilet::DataPreset& record) {
    const auto& ids = record.RendererData;
    SavedCharacter character;
    character.modType = GameObjectType::CompositeToilet;
    character.configurations = {{int(Part::Toilets), ids.ToiletsId},     {int(Part::DetailsColors), ids.ColorsId},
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

// Returns when the file was written, in the form of SavedCharacter::date. The records of this editor have no date, and
// the catalogue sorts characters by it.
std::string DateOf(const Files::Path& file) {
    std::error_code problem;
    const auto written = std::filesystem::last_write_time(file, problem);
    if (problem) return {};
    const std::chrono::duration<double> seconds = std::chrono::file_clock::to_sys(written).time_since_epoch();
    return DateTime::FromUnixSeconds(seconds.count()).Format("yyyy-MM-dd HH:mm:ss") + "Z";
}

template <class Record> Found ReadFighter(const Files::Path& file, SavedCharacter& fighter, std::string& problem) {
    Record record;
    const Found found = ReadRecord<GeneralJson>(file, record, problem);
    if (found != Found::Whole) return found;
    fighter = Convert(record);
    fighter.characterName = record.Name.value_or("");
    fighter.typeOfActor = int(record.IsAllies ? TypeOfActor::Allias : TypeOfActor::Enemies);
    fighter.imageData = record.Icon;
    fighter.date = DateOf(file);
    return found;
}

Found ReadMonster(const Files::Path& file, SavedCharacter& monster, std::string& problem) {
    ModEditorModule_Vorlims::VorlimData record;
    const Found found = ReadRecord<GeneralJson>(file, record, problem);
    if (found != Found::Whole) return found;
    const auto picture = Files::Read(Files::Path(file).replace_extension(".png"), &problem);
    if (!picture) {
        if (problem.empty()) problem = "its picture is missing";
        return Found::Unreadable;
    }
    monster.modType = GameObjectType::CompositeVorlim;
    monster.typeOfActor = int(TypeOfActor::Vorlims);
    monster.characterName = record.Name;
    monster.date = DateOf(file);
    // At half of the largest scale the shorter side of the picture fills the frame.
    const float zoom = ModEditorModule_Vorlims::FaceScale(record.Scale) / ModEditorModule_Vorlims::FaceScale(0.5f);
    monster.imageScale = Vector3::One * zoom;
    monster.defaultImageSize = ShorterSide(*picture);
    monster.imageData = ToBase64({reinterpret_cast<const uint8_t*>(picture->data()), picture->size()});
    ShrinkPicture(monster);  // the picture may be a photo of any size
    return found;
}

}  // namespace

std::vector<Files::Path> FighterFiles() {
    std::vector<Files::Path> files = Files::List(ModEditorModule_EnemiesAllies::TOILETS_SAVE_PATH(), ".json");
    std::ranges::copy(Files::List(ModEditorModule_EnemiesAllies::AGENTS_SAVE_PATH(), ".json"),
                      std::back_inserter(files));
    std::ranges::copy(Files::List(ModEditorModule_Vorlims::VORLIMS_SAVE_PATH(), ".svorlim"), std::back_inserter(files));
    return files;
}

Found ReadOwnCharacter(const Files::Path& file, SavedCharacter& character, std::string& problem) {
    const std::string folder = file.parent_path().filename();
    if (folder == "Toilets") return ReadFighter<CompositeToilet::DataPreset>(file, character, problem);
    if (folder == "Agents") return ReadFighter<CompositeAgent::DataPreset>(file, character, problem);
    if (file.extension() == ".svorlim") return ReadMonster(file, character, problem);
    return ReadRecord<PlainJson>(file, character, problem);
}

}  // namespace game::TarnwickOnline
