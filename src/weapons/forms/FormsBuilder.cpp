// Adds to the offline player the monsters that he can turn into, with their bodies and weapons.

#include "catalogue/Catalogue.h"
#include "core/Glyphs.h"
#include "core/Layers.h"
#include "core/PlayLayer.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/render/Model.h"
#include "engine/render/ParticleEffect.h"
#include "menu/ModesButton.h"
#include "player/Character.h"
#include "player/PlayerKickButton.h"
#include "player/PlayerMorphHandler.h"
#include "player/forms/MorphTabContent.h"
#include "weapons/CharacterKinematics.h"
#include "weapons/Pool.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/forms/GodzillaScreamAttack.h"
#include "weapons/forms/HuggyWuggySpeedUp.h"
#include "weapons/forms/MeleeHandsWeapon.h"
#include "weapons/forms/OmniSideLasersWeapon.h"
#include "weapons/forms/OmniTentacleAnimation.h"
#include "weapons/forms/TheRamFire.h"
#include "weapons/forms/TheRamTeleport.h"

namespace game {

namespace {

using Ombrevo::Kestrune::Character;
using Ombrevo::Kestrune::WeaponType;
using SkinManagement::LoadCharacterSkin;

AudioSource& AddSound(GameObject& object, const char* kind, unsigned seed, bool loops = false) {
    auto& sound = object.AddComponent<AudioSource>();
    sound.clip = MakeSound(kind, seed);
    sound.loop = loops;
    sound.playOnWake = false;
    return sound;
}

// Adds an effect that stays off until it is played.
ParticleSystem& AddEffect(Transform& parent, const char* name, Vector3 place, Vector3 turn = {}) {
    GameObject& object = GameObject::Create(name, &parent);
    object.GetTransform().SetLocalPose(place, Quaternion::Euler(turn));
    auto& effect = BuildEffect(name, object);
    for (ParticleSystem* part : object.GetComponentsInChildren<ParticleSystem>(true)) part->playOnEnable = false;
    return effect;
}

// --- Weapons and special attacks ---

const WeaponMaker ramHands(WeaponType::TheRamHands, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& hands = object.AddComponent<TheRamHands>();
    hands._sfx = AddSound(object, "whoosh", 21);
    for (const float side : {-0.36f, 0.06f}) {
        auto& embers = AddEffect(object.GetTransform(), "fist-embers", {side, 0.05f, 0.2f});
        embers.playOnEnable = true;  // play when the hands are switched on
        hands._handTrails.emplace_back(embers);
    }
    return hands;
});

const WeaponMaker longHands(WeaponType::HuggyWuggyHands, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& hands = object.AddComponent<HuggyWuggyHands>();
    hands._sfx = AddSound(object, "whoosh", 22);
    hands._impactSfx = AddSound(object, "hit", 5);
    hands._fx = AddEffect(object.GetTransform(), "sparks", {-0.15f, 0.15f, 1.2f});
    hands._fx->gameObject.SetActive(false);
    return hands;
});

template <class T> T& AddSpecial(Transform& parent, const char* name, Vector3 place = {}) {
    GameObject& object = GameObject::Create(name, &parent);
    object.GetTransform().SetLocalPosition(place);
    object.SetActive(false);
    return object.AddComponent<T>();
}

MorphSpecialWeapon& AddScream(Character& player) {
    auto& scream = AddSpecial<GodzillaScreamAttack>(player.transform, "Scream", {0, 0.9f, 0});
    scream._fx = AddEffect(scream.transform, "scream", {0, 0.2f, 0});
    scream._screamSound = AddSound(scream.gameObject, "squeak.big", 31);
    scream._fxCamera = AddEffect(player.cameraWorld->transform, "embers", {0, -0.5f, 1.2f}).gameObject;
    for (auto* part : scream._fxCamera->GetComponentsInChildren<ParticleSystem>(true)) part->playOnEnable = true;
    scream._fxCamera->SetActive(false);
    return scream;
}

MorphSpecialWeapon& AddSpeedUp(Character& player) {
    auto& rush = AddSpecial<HuggyWuggySpeedUp>(player.cameraWorld->transform, "Rush");
    auto& lines = AddEffect(rush.transform, "speed-lines", {0, 0, 5}, {0, 180, 0});
    lines.playOnEnable = true;
    lines.gameObject.SetActive(false);
    rush._speedFx = lines.gameObject;
    rush._speedSfx = AddSound(rush.gameObject, "wind", 9, true);
    return rush;
}

MorphSpecialWeapon& AddSideLasers(Character& player) {
    auto& lasers = AddSpecial<OmniSideLasersWeapon>(*player.cameraWorld->transform.Parent(), "SideLasers");
    for (const float side : {-1.0f, 1.0f}) {
        GameObject& arm = GameObject::Create("Arm", &lasers.transform);
        BuildModel("weapons/side-laser", arm, HeldModel());
        const Vector3 place{side * 0.46f, 0.1f, 0.62f};
        arm.GetTransform().SetLocalPose(place, Quaternion::Euler(0, side * -8, side * -14));
        auto& sway = arm.AddComponent<OmniTentacleAnimation>();
        sway._idlePositions = {place, place + Vector3(side * 0.03f, 0.035f, 0)};
        sway._idleYRotations = {side * -8, side * -3};
        sway._zLocalOffset = -0.05f;
        lasers._tentacleAnimations.emplace_back(sway);
        lasers._shootPoints.emplace_back(arm.GetTransform().FindChildByName("Muzzle"));
    }
    lasers.gameObject.SetLayerInTree(Layer::PlayerParts);
    lasers._layerMask = ~Layer::Mask(Layer::IgnoreRaycast, Layer::UI, Layer::PlayerParts, Layer::Character,
                                     Layer::AllyShots, Layer::FireField);
    lasers._shootSound = AddSound(lasers.gameObject, "shot.laser", 12);
    GameObject& shots = GameObject::Create("SideLaserShots", &player.transform);
    lasers._bulletsPool = shots.AddComponent<Pool>([](Pool& pool) {
        pool.orig = Resources().Load<GameObject>("Prefabs/Weapons/Bullet");
        pool.capacity = 12;
    });
    return lasers;
}

MorphSpecialWeapon& AddRamFire(Character& player) {
    auto& fire = AddSpecial<TheRamFire>(player.transform, "GroundFire");
    GameObject& fires = GameObject::Create("Fires", &player.transform);
    fire.fireFlatPool = fires.AddComponent<Pool>([](Pool& pool) {
        pool.orig = Resources().Load<GameObject>("Prefabs/World/FireField");
        pool.capacity = 6;
    });
    return fire;
}

MorphSpecialWeapon& AddTeleport(Character& player) {
    auto& teleport = AddSpecial<TheRamTeleport>(player.transform, "Teleport");
    teleport._disappearFx = AddEffect(teleport.transform, "blink", {0, 1, 0});
    teleport._appearFx = AddEffect(teleport.transform, "blink", {0, 1, 1.6f});
    auto& arrival = AddEffect(teleport.transform, "blink", {});
    teleport._appearTeleportFx = arrival;
    teleport._teleportFxTransform = arrival.transform;
    GameObject& voice = GameObject::Create("Sound", &teleport.transform);
    teleport._appearSound = AddSound(voice, "magic", 14);
    return teleport;
}

// --- Bodies ---

// Returns the skin with the name of the form. It gives the player his arms.
int SkinOf(MorphType form) {
    const auto* skin = SkinsSelectionConfig::FindByName(SkinsSelectionConfig::SkinCategoryTypes::Skins, NameOf(form));
    return skin ? skin->skinId : 0;
}

void BuildForms(Scene& scene) {
    auto* handler = FindComponent<PlayerMorphHandler>(scene);
    auto* found = FindComponent<Character>(scene);
    if (!handler || !found) return;
    Character& player = *found;
    handler->_playerSkin = Ref<LoadCharacterSkin>(player.GetComponentInChildren<LoadCharacterSkin>(true));
    handler->_morphTabContent = Ref<MorphTabContent>(FindComponent<MorphTabContent>(scene));
    handler->_kickButton = Ref<PlayerKickButton>(FindComponent<PlayerKickButton>(scene));
    handler->_modesButton = Ref<ModesButton>(FindComponent<ModesButton>(scene));
    handler->MorphData = {
        MorphData{},
        {.Name = "Cog Tumbler",
         .Type = MorphType::Omni,
         .Icon = {},
         .WeaponType = WeaponType::OmniLaser,
         .SpecialWeapons = {AddSideLasers(player)},
         .SpecialAttackIcons = {Glyph("fire")},
         .PlayerSkinId = SkinOf(MorphType::Omni)},
        {.Name = "Walking Oven",
         .Type = MorphType::Godzilla,
         .Icon = {},
         .WeaponType = WeaponType::GodzillaFire,
         .SpecialWeapons = {AddScream(player)},
         .SpecialAttackIcons = {Glyph("sound")},
         .PlayerSkinId = SkinOf(MorphType::Godzilla)},
        {.Name = "Log Buffer",
         .Type = MorphType::TheRam,
         .Icon = {},
         .WeaponType = WeaponType::TheRamHands,
         .SpecialWeapons = {AddRamFire(player), AddTeleport(player)},
         .SpecialAttackIcons = {Glyph("flame"), Glyph("vortex")},
         .PlayerSkinId = SkinOf(MorphType::TheRam)},
        {.Name = "Little Pins",
         .Type = MorphType::HuggyWuggy,
         .Icon = {},
         .WeaponType = WeaponType::HuggyWuggyHands,
         .SpecialWeapons = {AddSpeedUp(player)},
         .SpecialAttackIcons = {Glyph("run")},
         .PlayerSkinId = SkinOf(MorphType::HuggyWuggy)},
    };
}

const PlayLayer forms(520, "Forms", BuildForms);

}  // namespace

}  // namespace game
