// Builds the bodies of players in rooms: one template for each team. The player himself sees only his arms, the others
// see the whole body.
#include "catalogue/ragdoll/RagdollParts.h"
#include "core/Layers.h"
#include "economy/powers/PowersBuilder.h"
#include "economy/skins/LoadWeaponSkin.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Humanoid.h"
#include "modes/roleplay/Disguise.h"
#include "online/play/AvatarTools.h"
#include "online/session/AvatarFigure.h"
#include "online/session/AvatarLooks.h"
#include "online/session/GunBuilder.h"
#include "online/session/NetPlayer.h"
#include "online/session/SkinsSyncManager.h"
#include "online/session/bl_CameraShaker.h"
#include "online/session/bl_FirstPersonController.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_HitBoxManager.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerAnimations.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/bl_PlayerSettings.h"
#include "online/session/bl_Recoil.h"
#include "online/session/bl_WeaponBob.h"
#include "online/session/bl_WeaponSway.h"
#include "scene/CameraFieldOfView.h"
#include "weapons/ArmsBuilder.h"
#include "weapons/events/AnimationEventHandlers.h"

namespace game::TarnwickOnline {

namespace {

constexpr float eyeHeight = 1.7f;  // metres

struct Avatar {
    GameObject& body;
    bl_PlayerReferences& parts;
    bl_GunManager& guns;
};

// --- What the player himself sees ---

Camera& AddCamera(GameObject& eyes, const char* name, uint32_t layers, int depth) {
    auto& camera = eyes.AddChild(name).AddComponent<Camera>();
    camera.layerMask = layers;
    camera.depth = depth;
    camera.fieldOfView = 66;
    return camera;
}

GameObject& BuildView(Avatar& avatar) {
    GameObject& look = avatar.body.AddChild("Look", {0, eyeHeight, 0});
    look.SetActive(false);
    auto& world = AddCamera(look, "World Camera", ~Layer::Mask(Layer::PlayerParts, Layer::UI), 0);
    world.gameObject.SetTag("MainCamera");
    world.gameObject.AddComponent<AudioListener>();
    auto& weapon = AddCamera(look, "Weapon Camera", Layer::Mask(Layer::PlayerParts), 1);
    weapon.clear = Camera::Clear::Depth;
    weapon.fieldOfView = 55;
    weapon.nearDistance = 0.02f;
    weapon.farDistance = 5;
    auto& binoculars = world.gameObject.AddComponent<CameraFieldOfView>();
    binoculars._camera = world;
    binoculars.hands = weapon.gameObject;
    binoculars._binocularMinFOV = 14;
    avatar.parts.cameraShaker = world.gameObject.AddComponent<bl_CameraShaker>();
    avatar.parts.playerCamera = world;
    avatar.parts.weaponCamera = weapon;
    return look;
}

void BuildGuns(Avatar& avatar, GameObject& look, const char* color) {
    GameObject& steps = look.AddChild("Steps");
    steps.AddComponent<bl_WeaponBob>();
    GameObject& sway = steps.AddChild("Sway");
    sway.AddComponent<bl_WeaponSway>();
    GameObject& hands = sway.AddChild("Hands");
    avatar.parts.recoil = hands.AddComponent<bl_Recoil>();
    const Arms arms = BuildArms(avatar.body, hands, color);
    arms.animator.gameObject.AddComponent<Ombrevo::Kestrune::AnimationReceiver>();
    arms.knife.SetActive(false);
    AddArmsSkins(arms.animator.transform.Find("Body")->gameObject, color);
    avatar.parts.localPlayerAnimator = arms.animator;
    const auto& weapons = bl_GameData::Instance().AllWeapons;
    for (int id = 0; id < int(weapons.size()); ++id)
        avatar.guns.AllGuns.emplace_back(weapons[size_t(id)].Active ? &BuildGun(arms.held, id) : nullptr);
    hands.SetLayerInTree(Layer::PlayerParts);
}

// --- What the other players see ---

GameObject& BuildSeenBody(Avatar& avatar, const char* color) {
    GameObject& seen = avatar.body.AddChild("Seen Body");
    seen.SetActive(false);
    const HumanoidLooks looks = LooksOfTeam(color);
    BuildHumanoid(looks, seen);
    AddRagdollParts(seen, looks.height);
    auto& animations = seen.AddComponent<bl_PlayerAnimations>();
    animations.Animator = seen.AddComponent<Animator>();
    avatar.parts.playerAnimations = animations;

    Transform* hand = seen.GetTransform().FindChildByName(std::string(NameOf(HumanBone::RightHand)));
    for (const Ref<bl_Gun>& gun : avatar.guns.AllGuns) {
        if (gun && hand) avatar.parts.playerNetwork->NetworkGuns.emplace_back(BuildNetworkGun(hand->gameObject, *gun));
    }
    return seen;
}

// --- Health ---

bl_PlayerHealthManager& AddHealth(Avatar& avatar, GameObject& seen) {
    auto& health = avatar.body.AddComponent<bl_PlayerHealthManager>();
    for (unsigned i = 0; i < 4; ++i) health.HitsSound.push_back(MakeSound("hit", i));
    for (unsigned i = 0; i < 3; ++i) health.InjuredSounds.push_back(MakeSound("groan", i));
    auto& boxes = avatar.body.AddComponent<bl_HitBoxManager>();
    boxes.healthManager = health;
    boxes.SetupHitboxes(seen);
    avatar.parts.playerHealthManager = health;
    avatar.parts.hitBoxManager = boxes;
    return health;
}

GameObject* MakeAvatar(const char* name, const char* color) {
    GameObject& body = GameObject::CreateTemplate(name);
    body.SetLayer(Layer::Character);
    auto& controller = body.AddComponent<CharacterController>();
    controller.SetCenter({0, 0.95f, 0});
    controller.SetHeight(1.9f);
    controller.SetRadius(0.35f);
    auto& view = body.AddComponent<NetworkView>();
    view.isFixed = true;
    Avatar avatar{body, body.AddComponent<bl_PlayerReferences>(), body.AddComponent<bl_GunManager>()};
    auto& network = body.AddComponent<bl_PlayerNetwork>();
    auto& legs = body.AddComponent<bl_FirstPersonController>();
    avatar.parts.playerNetwork = network;
    avatar.parts.firstPersonController = legs;
    avatar.parts.characterController = controller;
    avatar.parts.gunManager = avatar.guns;

    GameObject& look = BuildView(avatar);
    legs.headRoot = look.GetTransform();
    BuildGuns(avatar, look, color);
    GameObject& seen = BuildSeenBody(avatar, color);
    AddCharacterSkins(seen, color).room = 1.95f;  // metres up to which shots hit a player
    body.AddComponent<LoadWeaponSkin>().block = true;
    body.AddComponent<SkinsSyncManager>();
    AddPowerEffects(body);

    auto& player = body.AddComponent<NetPlayer>();
    view.observed = {network, player};
    player.Controller = legs;
    player.Weapons = avatar.guns;
    player.Health = AddHealth(avatar, seen);
    player.view = seen;
    GameObject& shock = body.AddChild("Shocked", {0, 1, 0});
    shock.SetActive(false);
    AddPlacedSound(shock, {.clip = MakeSound("electric", 5), .loop = true, .maxDistance = 30});
    player.shockedSound = shock;
    auto& settings = body.AddComponent<bl_PlayerSettings>();
    settings.LocalObjects = {look};
    settings.RemoteObjects = {seen};
    settings.AimPositionReference = body.AddChild("Aim", {0, 1.3f, 0}).GetTransform();
    avatar.parts.playerSettings = settings;
    AddFigureParts(avatar.parts);
    body.AddComponent<bl_NamePlateDrawer>();
    body.AddComponent<Disguise>();
    AddTools(avatar.parts);
    return &body;
}

const ResourceMaker<GameObject> player1("Network/Player1", [] { return MakeAvatar("Player1", "blue"); });
const ResourceMaker<GameObject> player2("Network/Player2", [] { return MakeAvatar("Player2", "red"); });

}  // namespace

}  // namespace game::TarnwickOnline
