// Templates of the things that lie about in rooms to be picked up. Each looks as in the player's hands, with its
// picture above.

#include "core/Glyphs.h"
#include "core/Layers.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Model.h"
#include "engine/render/SpriteRenderer.h"
#include "online/play/LootArea.h"
#include "online/play/LootHolder.h"
#include "online/session/GunBuilder.h"
#include "online/session/bl_GameData.h"
#include "scene/Rotate.h"
#include "weapons/WeaponPicture.h"

namespace game::TarnwickOnline {

namespace {

SpriteRef PictureOf(LootType kind) {
    const auto gun = GunOf(kind);
    return gun ? WeaponPicture(bl_GameData::Instance().GetWeapon(*gun).Offline) : Glyph("jetpack");
}

GameObject* MakeLoot(const std::string& name) {
    constexpr std::string_view prefix = "Loot_";
    const auto kind = name.starts_with(prefix) ? EnumFromName<LootType>(name.substr(prefix.size())) : std::nullopt;
    if (!kind || *kind == LootType::None) return {};
    GameObject& object = GameObject::CreateTemplate(name);
    object.SetLayer(Layer::Interactable);
    auto& reach = object.AddComponent<SphereCollider>();
    reach.SetTrigger(true);
    reach.SetCenter({0, 0.8f, 0});
    reach.SetRadius(0.9f);

    GameObject& ground = object.AddChild("Ground");
    BuildModel("loot-stand", ground, {.colors = {}, .colliders = false});
    GameObject& thing = object.AddChild("Thing", {0, 0.7f, 0});
    thing.AddComponent<Rotate>().speed = 60;
    if (const auto gun = GunOf(*kind))
        BuildGunLooks(thing, *gun, 1.5f);
    else
        BuildModel("jetpack", thing, {.colors = {}, .colliders = false});

    auto& loot = object.AddComponent<LootHolder>();
    loot._type = *kind;
    GameObject& front = object.AddChild("Front", {0, 1.7f, 0});
    GameObject& icon = front.AddChild("Icon");
    icon.GetTransform().SetLocalEulerAngles({0, 180, 0});
    auto& shown = icon.AddComponent<SpriteRenderer>();
    shown.sprite = PictureOf(*kind);
    if (shown.sprite) icon.GetTransform().SetLocalScale(Vector3::One * (0.7f / std::max(shown.Size().x, 0.01f)));
    loot._iconHolder = icon.GetTransform();
    object.AddComponent<NetworkView>().streaming = false;
    return &object;
}

const ResourceMaker<GameObject> loot("Network/Prefabs/Loot/", MakeLoot, [] {
    std::vector<std::string> names;
    for (const LootType kind : AllLoot()) names.push_back("Loot_" + std::string(NameOf(kind)));
    return names;
});

}  // namespace

}  // namespace game::TarnwickOnline
