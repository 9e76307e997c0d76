#include "vehicles/train/TrainGuns.h"

#include "actors/SimpleWeapon.h"
#include "core/Glyphs.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "engine/platform/Platform.h"
#include "engine/render/Model.h"
#include "engine/render/ParticleEffect.h"
#include "engine/ui/Widgets.h"
#include "online/vehicles/StationaryTurret.h"
#include "player/CharacterHealth.h"
#include "player/KeyCap.h"
#include "player/LookJoystick.h"
#include "player/ShootButton.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/GameController.h"
#include "vehicles/VehicleSeats.h"
#include "vehicles/train/TrainStatCounter.h"
#include "vehicles/train/TrainTurret.h"
#include "vehicles/train/TrainTurretUseButton.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/Pool.h"
#include "weapons/WeaponsController.h"

namespace game {

using namespace Widgets;

namespace {

struct GunKind {
    const char* model;
    TrainTurret::TurretType type;
    float place;  // metres along the car
    float yaw;
    Vector3 exit;      // where the gunner stands after getting up
    float muzzle;      // metres in front of the part "Gun"
    const char* shot;  // the template
    const char* sound;
    float pause;  // seconds between two shots
    int ammunition;
};

// Adds the gunner's camera: it looks over the barrel from behind, with the whole gun in view.
Camera& AddEyes(Transform& gun) {
    GameObject& eyes = GameObject::Create("Eyes", &gun);
    eyes.SetActive(false);
    eyes.GetTransform().SetLocalPose({0, 0.62f, -1.5f}, Quaternion::Euler(4, 0, 0));
    auto& camera = eyes.AddComponent<Camera>();
    camera.depth = 50;  // draws over the player's own camera
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    return camera;
}

// Adds the weapon. Its shots pass through the train.
void AddWeapon(GameObject& root, const GameObject& platform, Transform& barrel, const GunKind& kind) {
    GameObject& muzzle = GameObject::Create("Muzzle", &barrel);
    muzzle.GetTransform().SetLocalPosition({0, 0, kind.muzzle});
    auto& pool = muzzle.AddChild("Shots").AddComponent<Pool>();
    pool.orig = Ref<GameObject>(Resources().Load<GameObject>(kind.shot));
    for (Collider* solid : platform.GetComponentsInChildren<Collider>(true))
        pool.ignoreCollisionWith.emplace_back(solid);
    GameObject& flash = muzzle.AddChild("Flash");
    BuildEffect("weapon-flash", flash);
    flash.AddComponent<MuzzleFlash>();
    auto& weapon = muzzle.AddComponent<SimpleWeapon>();
    weapon.pool = pool;
    weapon.firePoint = muzzle.GetTransform();
    weapon.ratio = kind.pause;
    auto& weapons = root.AddComponent<WeaponsController>();
    weapons.weapons = {Ref<SimpleWeapon>(weapon)};
    weapons.fireSound = AddPlacedSound(root, {.clip = MakeSound(kind.sound, 3), .playOnWake = false, .minDistance = 8});
}

void AddGun(GameObject& platform, const GunKind& kind) {
    constexpr float deck = 1.32f;
    GameObject& root = platform.AddChild("TrainGun", {0, deck, kind.place}, Quaternion::Euler(0, kind.yaw, 0));
    BuildModel(kind.model, root);
    root.SetTag("Vehicles");
    root.SetLayer(Layer::Interactable);
    auto& reach = root.AddComponent<BoxCollider>();
    reach.SetTrigger(true);
    reach.SetCenter({0, 0.9f, 0});
    reach.SetSize({2.6f, 1.8f, 3});
    Transform &turret = *root.GetTransform().Find("Turret"), &barrel = *turret.Find("Gun");

    auto& car = root.AddComponent<Trundor::CarController>([](Trundor::CarController& made) { made.IsWeapon = true; });
    car.Seats = root.AddComponent<TarnwickOnline::VehicleSeats>();
    car.Seats->_seats.resize(1);
    car.characterHealth = root.AddComponent<CharacterHealth>();
    car.characterHealth->SetEnabled(false);  // enabled while the player is at the gun
    AddWeapon(root, platform, barrel, kind);
    auto& gun = root.AddComponent<StationaryTurret>([&](StationaryTurret& made) {
        made._gunRoot = turret;
        made._verticalRoot = barrel;
        made._xRotationLimit = {-50, 12};
        made._yRotationLimit = {-150, 150};
        made._ammoCountDefault = made.AmmoCount = kind.ammunition;
        made.MyCamera = AddEyes(barrel);
    });
    car.Turret = gun;

    GameObject& entry = root.AddChild("Entry");
    GameObject& exit = entry.AddChild("Exit");
    exit.GetTransform().SetLocalPosition(kind.exit);
    auto& trigger = entry.AddComponent<CarEnterTrigger>([&](CarEnterTrigger& made) {
        made.ExitPosition = exit.GetTransform();
        made.blockExitPointPositioning = made.exitsExactly = true;
    });
    root.AddComponent<TrainTurret>([&](TrainTurret& seat) {
        seat._type = kind.type;
        seat._carEnterTrigger = trigger;
        seat._stationaryTurret = gun;
    });
}

// Adds the counter of the ammunition: three strips of digits behind a small window.
ZiraVidod::TrainStatCounter& AddCounter(GameObject& controls) {
    constexpr float cell = 34, width = 24;
    auto& window = Panel(controls, "Ammunition", PanelColor, 8);
    window.GetRect().Pin({0.5f, 0}, {0, 30}, {3 * width + 20, cell + 4});
    window.gameObject.AddComponent<Mask>();
    return window.gameObject.AddComponent<ZiraVidod::TrainStatCounter>([&](ZiraVidod::TrainStatCounter& counter) {
        counter.cellHeight = cell;
        counter.isReverse = true;
        for (int i = 0; i < 3; ++i) {
            auto& strip = Place(window.gameObject, "Strip");
            strip.Pin({0, 1}, {10 + float(i) * width, 0}, {width, 11 * cell});
            for (int digit = 0; digit <= 10; ++digit)
                Label(strip.gameObject, "Digit", std::to_string(digit % 10), 26)
                    .GetRect()
                    .Pin({0, 1}, {0, -2 - float(digit) * cell}, {width, cell});
            counter.counterStripes.emplace_back(strip);
        }
    });
}

}  // namespace

void AddTrainGuns(GameObject& platform) {
    using enum TrainTurret::TurretType;
    const GunKind kinds[] = {{"canyon/train-gun",
                              MachineGun,
                              -6.6f,
                              180,
                              {0, 0.15f, -1.4f},
                              1.6f,
                              "Prefabs/Weapons/Bullet",
                              "shot.rifle",
                              0.11f,
                              500},
                             {"canyon/train-cannon",
                              Cannon,
                              5.4f,
                              90,
                              {-1.4f, 0.15f, 0},
                              1.5f,
                              "Prefabs/Weapons/Rocket",
                              "shot.launcher",
                              1.1f,
                              60}};
    for (const GunKind& kind : kinds) AddGun(platform, kind);
}

void AddTrainGunControls(GameObject& screen) {
    auto* vehicles = Trundor::GameController::Instance();
    if (!vehicles) return;
    auto& controls = Place(screen, "TrainGunControls");
    controls.Stretch();
    controls.transform.SetAsFirstSibling();
    auto& area = Place(controls.gameObject, "TrainGunLook");
    area.Stretch();
    area.gameObject.AddComponent<Image>().color = Color::Clear;
    auto& look = area.gameObject.AddComponent<LookJoystick>();
    auto& fire = Panel(area.gameObject, "TrainGunTrigger", PanelColor, 60);
    fire.GetRect().Pin({1, 0}, {-60, 60}, {120, 120});
    Picture(fire.gameObject, "Icon", Glyph("fire")).GetRect().Stretch(28, 28, 28, 28);
    if (Platform().device.kind == DeviceKind::Computer) fire.gameObject.AddComponent<CanvasGroup>().alpha = 0;
    vehicles->_stationaryWeaponUI = controls.gameObject;
    vehicles->StationaryWeaponLookJoystick = look;
    vehicles->StationaryWeaponButton = fire.gameObject.AddComponent<ShootButton>();
    auto& counter = AddCounter(controls.gameObject);
    for (StationaryTurret* gun : FindComponents<StationaryTurret>(true)) gun->_trainStatCounter = counter;
    controls.gameObject.SetActive(false);
    if (ViewController* view = ViewController::Instance()) view->vehicleView.emplace_back(controls.gameObject);

    auto& use = Place(screen, "TrainGunUse");
    use.Pin({0.5f, 0.5f}, {0, -120}, {96, 96});
    auto& button = MakeIconButton(use.gameObject, "TrainGunButton", Glyph("aim"), Accent);
    button.GetComponent<CanvasRect>()->Stretch();
    AddKey(button.gameObject, "E");
    button.gameObject.SetActive(false);
    use.gameObject.AddComponent<TrainTurretUseButton>([&](TrainTurretUseButton& made) {
        made._button = button;
        made._content = button.gameObject;
        made._canvasGroup = use.gameObject.AddComponent<CanvasGroup>();
    });
}

}  // namespace game
