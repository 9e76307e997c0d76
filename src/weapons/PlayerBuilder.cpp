// Builds the offline player: body, camera and arms, and all weapons of his inventory. Also builds the player of the
// weapon kit for rooms, which no scene of the game uses.
#include "core/Layers.h"
#include "core/PlayLayer.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "player/BinocularsButton.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/CharacterTargetRay.h"
#include "player/DeathObject.h"
#include "player/FreeCamModeButton.h"
#include "player/ViewController.h"
#include "scene/CameraFieldOfView.h"
#include "weapons/ArmsBuilder.h"
#include "weapons/Inventory.h"
#include "weapons/JeckPackBahavior.h"
#include "weapons/Movement.h"
#include "weapons/ViewFeel.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/events/AnimationEventHandlers.h"
#include "weapons/events/FootstepPlayer.h"
#include "weapons/input/CharacterControls.h"
#include "weapons/input/CharacterInputs.h"
#include "weapons/look/CameraHeight.h"
#include "weapons/look/CameraLook.h"
#include "weapons/look/LowerWeapon.h"
#include "weapons/look/WallAvoidance.h"
#include "weapons/motion/MotionApplier.h"
#include "weapons/motion/Motions.h"
#include "weapons/online/CameraLook.h"
#include "weapons/online/Character.h"
#include "weapons/online/Inventory.h"
#include "weapons/online/Movement.h"
#include "weapons/online/SeenBody.h"
#include "weapons/online/Weapon.h"

namespace game {

using namespace Ombrevo::Kestrune;
namespace online = OmbrevoCOnline::Kestrune;

namespace {

// Scenery, and what players have built or placed.
constexpr uint32_t solidLayers = Layer::Mask(Layer::Default, Layer::Obstacle, Layer::GravyGunObject);

// The parts for which offline play and rooms have different classes.
struct Kit {
    CameraLook& (*addLook)(GameObject&);
    Inventory& (*addInventory)(GameObject&);
    void (*fill)(GameObject& inventory);
};

// The player that is being built.
struct Player {
    const Kit& kit;
    GameObject& body;
    ArmedCharacter& character;
    Movement& movement;
    FeelManager& feel;
    Animator* arms = nullptr;
    Inventory* inventory = nullptr;
};

void SetUpMovement(Movement& movement) {
    movement.speedWalking = 4.5f;
    movement.speedAiming = 3;
    movement.speedCrouching = 2.2f;
    movement.speedRunning = 8;
    movement.walkingMultiplierBackwards = 0.8f;
    movement.accelerationInAir = 0.6f;
    movement.jumpForce = 1.2f;
    movement.jumpGravity = 15;
    movement.gravity = 20;
    movement.stickToGroundForce = 0.08f;
    movement.crouchHeight = 1.2f;
    movement.crouchOverlapsMask = solidLayers;
    movement.rigidbodyPushForce = 25;
}

// --- The arms ---

void BuildArms(Player& player, GameObject& rig) {
    const Arms arms = game::BuildArms(player.body, rig);
    arms.animator.gameObject.AddComponent<CharacterAnimationEventHandler>();
    player.arms = &arms.animator;
    player.character.characterAnimator = arms.animator;
    player.character.knife = arms.knife;
    player.inventory = &player.kit.addInventory(arms.held);
    player.character.inventory = player.inventory;
}

void AddWeapons(GameObject& inventory) {
    ShotPools pools;
    for (const auto& [type, row] : WeaponRows()) BuildWeapon(inventory, type, row, pools);
}

// --- The eyes ---

template <class T> T& AddMotion(Player& player, GameObject& rig, MotionType type) {
    T& motion = rig.AddComponent<T>();
    if constexpr (requires { motion.motionType; }) motion.motionType = type;
    if constexpr (requires { motion.feelManager; }) motion.feelManager = player.feel;
    if constexpr (requires { motion.characterAnimator; }) motion.characterAnimator = player.arms;
    if constexpr (requires { motion.characterBehaviour; }) motion.characterBehaviour = player.character;
    if constexpr (requires { motion.inventoryBehaviour; }) motion.inventoryBehaviour = player.inventory;
    if constexpr (requires { motion.movementBehaviour; }) motion.movementBehaviour = player.movement;
    return motion;
}

Camera& AddCamera(GameObject& rig, const char* name, uint32_t layers, int depth) {
    auto& camera = rig.AddChild(name).AddComponent<Camera>();
    camera.layerMask = layers;
    camera.depth = depth;
    return camera;
}

GameObject& MakeFlashLight(GameObject& eyes) {
    GameObject& lamp = eyes.AddChild("Flash Light", {0.15f, -0.2f, 0.2f});
    lamp.SetActive(false);
    auto& light = lamp.AddComponent<Light>();
    light.kind = Light::Kind::Spot;
    light.spotAngle = 55;
    light.innerSpotAngle = 25;
    light.range = 30;
    light.intensity = 2.5f;
    return lamp;
}

void BuildView(Player& player) {
    GameObject& look = player.body.AddChild("Look", {0, 1.7f, 0});
    player.kit.addLook(look).yClamp = {-85, 85};
    look.AddComponent<CameraHeight>().characterController = player.body.GetComponent<CharacterController>();
    GameObject& eyes = look.AddChild("Eyes");
    eyes.AddComponent<MotionApplier>();

    auto& world = AddCamera(eyes, "World Camera", ~Layer::Mask(Layer::PlayerParts, Layer::UI), 0);
    world.gameObject.SetTag("MainCamera");
    world.gameObject.AddComponent<AudioListener>();
    auto& zoom = world.gameObject.AddComponent<CameraFieldOfView>();
    zoom._camera = world;
    zoom._binocularMinFOV = 14;
    zoom._defaultFOV = player.character.fieldOfView;
    auto& depth = AddCamera(eyes, "Weapon Camera", Layer::Mask(Layer::PlayerParts), 1);
    depth.clear = Camera::Clear::Depth;
    depth.nearDistance = 0.02f;
    depth.farDistance = 5;
    player.character.cameraWorld = world;
    player.character.cameraDepth = depth;
    player.movement.camera = world;

    GameObject& hands = eyes.AddChild("Hands");
    hands.AddComponent<MotionApplier>();
    BuildArms(player, hands);
    player.kit.fill(player.inventory->gameObject);

    AddMotion<JumpMotion>(player, eyes, MotionType::Camera);
    AddMotion<LandMotion>(player, eyes, MotionType::Camera);
    AddMotion<LeaningMotion>(player, eyes, MotionType::Camera).wallLayers = solidLayers;
    AddMotion<RecoilMotion>(player, eyes, MotionType::Camera);
    AddMotion<OffsetMotion>(player, hands, MotionType::Item);
    AddMotion<SwayMotion>(player, hands, MotionType::Item);
    AddMotion<JumpMotion>(player, hands, MotionType::Item);
    AddMotion<LandMotion>(player, hands, MotionType::Item);
    AddMotion<LeaningMotion>(player, hands, MotionType::Item);
    AddMotion<RecoilMotion>(player, hands, MotionType::Item);

    auto& walls = player.body.AddComponent<WallAvoidance>();
    walls.playerCamera = world.transform;
    walls.distance = 0.55f;
    walls.radius = 0.12f;
    walls.layerMask = solidLayers;
    auto& lower = player.body.AddComponent<LowerWeapon>();
    lower.characterAnimator = player.arms;
    lower.wallAvoidance = walls;
    lower.inventoryBehaviour = player.inventory;
    lower.characterBehaviour = player.character;
    player.character.lowerWeapon = lower;
    AddMotion<LoweredMotion>(player, hands, MotionType::Item).lowerWeapon = lower;
    hands.SetLayerInTree(Layer::PlayerParts);
}

// --- The rest of the body ---

void AddInputs(Player& player) {
    auto& crouching = player.body.AddComponent<CrouchingInput>();
    crouching.characterBehaviour = player.character;
    crouching.movementBehaviour = player.movement;
    auto& leaning = player.body.AddComponent<LeaningInput>();
    leaning.characterBehaviour = player.character;
    leaning.characterAnimator = player.arms;
    auto& laser = player.body.AddComponent<LaserToggleInput>();
    laser.animator = player.arms;
    laser.inventoryBehaviour = player.inventory;
    player.body.AddComponent<CharacterControls>();
}

void AddFootsteps(Player& player) {
    GameObject& feet = player.body.AddChild("Feet");
    auto& source = feet.AddComponent<AudioSource>();
    source.playOnWake = false;
    source.volume = 0.5f;
    auto& steps = feet.AddComponent<FootstepPlayer>();
    steps.audioSource = source;
    steps.movementBehaviour = player.movement;
    steps.characterAnimator = player.arms;
}

// Adds all parts that a player has both offline and in rooms.
void BuildBody(Player player) {
    player.body.SetTag("Player");
    player.body.SetLayer(Layer::Character);
    player.character.fieldOfView = 66;
    player.character.audioClipsMelee = {MakeSound("whoosh", 1), MakeSound("whoosh", 2)};
    player.character.audioClipsGrenadeThrow = {MakeSound("whoosh", 3)};
    player.character.grenadePrefab = Resources().Load<GameObject>("Prefabs/Weapons/Grenade");
    SetUpMovement(player.movement);
    player.feel.SetPreset(MakeFeelPreset());
    BuildView(player);
    AddInputs(player);
    AddFootsteps(player);
}

CharacterController& AddController(GameObject& body) {
    auto& controller = body.AddComponent<CharacterController>();
    controller.SetCenter({0, 0.95f, 0});
    controller.SetHeight(1.9f);
    controller.SetRadius(0.35f);
    return controller;
}

template <class T, class Base> Base& Add(GameObject& object) { return object.AddComponent<T>(); }

void BuildPlayer(Scene& scene) {
    static const Kit kit{Add<CameraLook, CameraLook>, Add<Inventory, Inventory>, AddWeapons};
    GameObject& body = GameObject::Create("Player");
    AddController(body);
    body.AddComponent<CharacterHealth>();
    auto& character = body.AddComponent<Character>();
    character.characterTargetRay = body.AddComponent<CharacterTargetRay>();
    // Actors aim about a metre above this point.
    character.characterTargetRay->targetObj = body.AddChild("Target", {0, 0.3f, 0});
    character.characterTargetRay->targetObj->SetLayer(Layer::Character);
    BuildBody({kit, body, character, body.AddComponent<Movement>(), body.AddComponent<FeelManager>()});
    Transform& eyes = *body.GetTransform().Find("Look/Eyes");
    Transform& arms = *eyes.Find("Hands/Arms/Body");
    character._motionApplier = eyes.GetComponent<MotionApplier>();
    auto& skin = arms.gameObject.AddComponent<SkinManagement::LoadCharacterSkin>();
    skin.skinType = SkinManagement::LoadCharacterSkin::SkinType::Local;
    skin.deathObject = Ref<DeathObject>(FindComponent<DeathObject>(scene));
    character._jumpMotion = eyes.GetComponent<JumpMotion>();
    character._landMotion = eyes.GetComponent<LandMotion>();
    character.flashLight = MakeFlashLight(character.cameraWorld->gameObject);
    body.AddComponent<JeckPackBahavior>();
    // The arms are hidden while the free camera is on.
    if (auto* camera = FindComponent<FreeCamModeButton>(scene))
        camera->objectsToSwitch.push_back(character.cameraDepth->gameObject);
    // Binoculars hide the arms, since the player holds them to his eyes.
    if (auto* binoculars = FindComponent<BinocularsButton>(scene))
        binoculars->_objectsToHide.push_back(character.cameraDepth->gameObject);
    // The body is hidden while the player drives.
    if (auto* view = FindComponent<ViewController>(scene)) view->characterView.emplace_back(body);
}

// --- In a room ---

// The player's weapons in a room. Their order gives their positions in the inventory.
constexpr WeaponType onlineWeapons[] = {
    WeaponType::AssaultRifle1, WeaponType::Handgun,   WeaponType::AssaultRifle2,  WeaponType::AssaultRifle3,
    WeaponType::SMG02,         WeaponType::GravyGun,  WeaponType::RocketLauncher, WeaponType::Crowbar,
    WeaponType::FlameThrower,  WeaponType::WaterGun,  WeaponType::PortalGun,      WeaponType::Stinger,
    WeaponType::GrabHands,     WeaponType::BaloonGun, WeaponType::LabubuGun,
};

void AddOnlineWeapons(GameObject& inventory) {
    ShotPools pools;
    const WeaponMaker::Make make = [](GameObject& object) -> Weapon& {
        auto& weapon = object.AddComponent<online::Weapon>();
        weapon.prefabProjectile = Resources().Load<GameObject>("Prefabs/Weapons/Projectile");
        return weapon;
    };
    for (const WeaponType type : onlineWeapons) BuildWeapon(inventory, type, WeaponRows().at(type), pools, &make);
}

GameObject* MakeOnlinePlayer() {
    static const Kit kit{Add<online::CameraLook, CameraLook>, Add<online::Inventory, Inventory>, AddOnlineWeapons};
    GameObject& body = GameObject::CreateTemplate("Online Player");
    AddController(body);
    body.AddComponent<NetworkView>();
    auto& character = body.AddComponent<online::Character>();
    BuildBody({kit, body, character, body.AddComponent<online::Movement>(), body.AddComponent<FeelManager>()});
    character.cameraWorld->gameObject.AddComponent<ReverbZone>([](ReverbZone& room) {
        room.decay = 0.9f;
        room.level = 0.08f;
    });
    online::SeenBody::AddTo(body);
    return &body;
}

const PlayLayer player(500, "Player", BuildPlayer);
const ResourceMaker<GameObject> onlinePlayer("Network/OnlinePlayer", MakeOnlinePlayer);

}  // namespace

}  // namespace game
