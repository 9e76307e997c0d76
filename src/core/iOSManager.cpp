/*
 * Turns enum members into resource paths by way of their names, loads what lies there and, for the
 * menu and the mission panel, places a copy under a parent. The member names are therefore part of
 * the paths, and renaming one breaks its lookup. None gives null in the GetResource functions, and
 * a missing original reaches the caller of the Create functions as null.
 */
#include "core/iOSManager.h"

#include "catalogue/GameObjectManager.h"
#include "core/Format.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"

namespace game {

// Returns the picture's name, also for types between the first members of two series.
static std::string PictureName(iOSManager::SpriteResourceType type) {
    // The last named member not above the type starts its series. Type 15 lies between Weapon_0
    // (13) and Syringe (16), so the number is 0 + 15 - 13 = 2 and the name Weapon_2; type 20 gives
    // Allies_004, padded to the width of Allies_001. This needs the values in rising order and
    // numbers no wider than the first one's.
    const auto& all = EnumValues<iOSManager::SpriteResourceType>();
    const auto first = *std::prev(std::ranges::upper_bound(all, type));
    const std::string name(NameOf(first));
    const size_t digits = name.find('_') + 1;
    if (digits == 0) return name;
    std::string number = std::to_string(std::stoi(name.substr(digits)) + int(type) - int(first));
    return name.substr(0, digits) + std::string(name.size() - digits - number.size(), '0') + number;
}

static std::string ItemPath(ChapterType chapter, GameObjectType type) {
    return Format("iOS/Content/Sprites/{0}/{1}", NameOf(chapter), NameOf(type));
}

GameObject* iOSManager::GetResource(PrefabResourceType type) {
    if (type == PrefabResourceType::None) return nullptr;
    const std::string name(NameOf(type));
    return Resources().Load<GameObject>(type == PrefabResourceType::Menu ? name : "iOS/Content/Prefabs/" + name);
}

SpriteRef iOSManager::GetResource(SpriteResourceType type) {
    return type == SpriteResourceType::None ? nullptr
                                            : Resources().Load<Sprite>("iOS/Content/Sprites/" + PictureName(type));
}

SpriteRef iOSManager::GetResource(GameObjectType type) {
    // The path needs the item's chapter, which the registry knows; CreateResourceRequest takes it
    // from its caller instead.
    const GameObjectManager* registry = GameObjectManager::Instance();
    if (type == GameObjectType::None || !registry) return nullptr;
    return Resources().Load<Sprite>(ItemPath(registry->GetCategoryByType(type), type));
}

Task<TextureRef> iOSManager::CreateResourceRequest(ChapterType chapter, GameObjectType type) {
    co_return co_await Resources().LoadLater<Texture>(ItemPath(chapter, type));
}

static GameObject* Place(iOSManager::PrefabResourceType type, Transform* parent) {
    GameObject* original = iOSManager::GetResource(type);
    return original ? &Instantiate(*original, parent) : nullptr;
}

GameObject* iOSManager::CreateMenu(Transform* parent) { return Place(PrefabResourceType::Menu, parent); }
GameObject* iOSManager::CreateMissionPanel(Transform* parent) {
    return Place(PrefabResourceType::MissionPanel, parent);
}

}  // namespace game
