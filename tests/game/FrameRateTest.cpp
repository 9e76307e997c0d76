// Checks that the game plays the same at every frame rate.
#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "engine/ui/Canvas.h"
#include "game/actors/ActorWorld.h"
#include "game/catalogue/BuilderScene.h"
#include "game/online/BuildersRoom.h"
#include "game/player/PlayScreen.h"
#include "online/session/bl_Gun.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "online/vehicles/AdvancedCarCameraFollow.h"
#include "online/vehicles/StationaryTurret.h"
#include "player/LocalPlayer.h"
#include "player/ShootButton.h"
#include "vehicles/train/TheTrain_Train.h"
#include "vehicles/train/TrainTurret.h"
#include "weapons/JeckPackBahavior.h"
#include "weapons/Movement.h"
#include "weapons/Pool.h"
#include "weapons/magic/WandWeapon.h"
#include "world/FireField.h"
#include "world/Flammable.h"
#include "world/GuidedMissile.h"
#include "world/Puddle.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

constexpr double never = 30;  // seconds

// Steps the world by frames of one length until `seconds` have passed.
template <class T> void Pass(T& world, double seconds, double frame) {
    for (double time = 0; time < seconds - 1e-6; time += frame) world.Step(frame);
}
// Seconds until the condition holds; `never` if it doesn't.
template <class T, class Condition> float Until(T& world, double frame, Condition condition) {
    double time = 0;
    while (time < never && !condition()) {
        world.Step(frame);
        time += frame;
    }
    return float(time);
}

// --- Fights ---

// Hit points that a monster's claws, flames or missiles take from three people who only stand there. Its fists do no
// harm here. With `stalls`, one frame of each second takes 0.2 s.
template <GameObjectType type, bool stalls = false> float Harm(double frame) {
    ActorWorld world;
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    CombatActorBase& actor = world.Place(type, {0, 0, -6}, Enemies);
    std::vector<CombatActorBase*> foes;
    for (int i = -1; i <= 1; ++i)
        foes.push_back(&world.Place(Person, {float(i) * 1.2f, 0, actor.currentSize + 3}, Allias));
    world.RunSeconds(0.7);
    actor.SpecialAttacks.clear();
    actor.damage = 0;
    constexpr float much = 1e5f;
    for (CombatActorBase* foe : foes) {
        foe->damage = 0;
        foe->health->currentHp = foe->health->maxHP = much;
    }
    actor.Activate();
    for (int second = 0; second < 30; ++second) {
        if (stalls) world.Step(0.2);
        Pass(world, stalls ? 0.8 : 1, frame);
    }
    float harm = 0;
    for (const CombatActorBase* foe : foes) harm += much - foe->health->currentHp;
    return harm;
}

TEST(FrameRate, AFrameThatTakesLongCancelsNoBlow) {
    constexpr double frame = 1.0 / 60;
    const float claws = Harm<GameObjectType::ThePrototype>(frame),
                flames = Harm<GameObjectType::ToiletFlameThrower>(frame);
    EXPECT_NEAR((Harm<GameObjectType::ThePrototype, true>(frame)), claws, claws * 0.1f);
    EXPECT_NEAR((Harm<GameObjectType::ToiletFlameThrower, true>(frame)), flames, flames * 0.1f);
}

// --- On foot ---

// Walks straight ahead and calls `each` after every frame.
template <class Each> void Walk(PlayerScene& scene, double seconds, double frame, Each each) {
    for (double time = 0; time < seconds - 1e-6; time += frame) {
        scene.player.axisMovement = {0, 1};
        scene.Step(frame);
        each();
    }
}

struct OwnRoom : MatchRoom {
    World::Scope as;
    OwnRoom() : MatchRoom(1), as(As(0)) {}
};

// Presses Space for a quarter of a second. Returns how high the player jumps or flies.
template <class Scene, bool flies> float Rise(double frame) {
    Scene scene;
    const auto jetpack = JeckPackBahavior::Instance();
    flies ? jetpack->SetFull() : jetpack->SetEmpty();
    const Transform& body = LocalPlayer::Instance()->TargetTransform();
    const float ground = body.Position().y;
    float highest = ground;
    const auto pass = [&](double seconds) {
        Until(scene, frame, [&, end = Time().Now() + seconds] {
            highest = std::max(highest, body.Position().y);
            return Time().Now() > end - 1e-6;
        });
    };
    Input().Press(Key::Space);
    pass(0.25);
    Input().Release(Key::Space);
    pass(1.5);
    return highest - ground;
}

float WayOfARun(double frame) {
    PlayerScene scene;
    const Vector3 start = scene.player.transform.Position();
    Walk(scene, 0.25, frame, [] {});
    return Vector3::Distance(start, scene.player.transform.Position());
}

float WayOfARunInARoom(double frame) {
    OwnRoom room;
    const Vector3 start = room.Own(0).transform.Position();
    Input().Press(Key::W);
    Pass(room, 0.25, frame);
    return Vector3::Distance(start, room.Own(0).transform.Position());
}

float SecondsOfAFall(double frame) {
    PlayerScene scene;
    scene.player.MoveTo({0, 100, 0});
    scene.Step(frame);
    return Until(scene, frame, [&] { return scene.movement.IsGrounded(); });
}

// Part of the time in which the player stands on the ground, and so could jump, while running down a slope as steep as
// stairs.
float FootingDownhill(double frame) {
    PlayerScene scene;
    constexpr float steep = 25, half = 30;  // degrees, metres
    GameObject& slope = scene.AddWall({0, 0, 0}, {6, 1, 2 * half});
    slope.GetTransform().SetPose({0, half * std::sin(steep * DegreesToRadians), 30}, Quaternion::Euler(steep, 0, 0));
    scene.player.MoveTo(slope.GetTransform().TransformPoint({0, 0.6f, 2 - half}));
    scene.movement.speedWalking = scene.movement.speedRunning;
    Pass(scene, 0.5, frame);
    float frames = 0, grounded = 0;
    Walk(scene, 4, frame, [&] {
        ++frames;
        grounded += scene.movement.IsGrounded();
    });
    return grounded / frames;
}

float ClimbOfStairs(double frame) {
    PlayerScene scene;
    constexpr float size = 0.25f;  // height and depth of a step
    for (int i = 1; i <= 12; ++i)
        scene.AddWall({0, size * float(i) / 2, 4 + size * float(i)}, {6, size * float(i), size});
    scene.AddWall({0, size * 6, 14}, {6, size * 12, 14});
    float highest = 0;
    Walk(scene, 3, frame, [&] { highest = std::max(highest, scene.player.transform.Position().y); });
    return highest;
}

// Seconds until the hands have hauled the player to a wall.
float SecondsAtGrabHands(double frame) {
    BuilderScene scene;
    scene.AddWall({0, 5, 12}, {10, 10, 1});
    scene.Take(WeaponType::GrabHands);
    scene.LookAt({0, 7, 11.5f});
    scene.HoldFire(true);
    return Until(scene, frame, [&] { return scene.player.transform.Position().z > 10; });
}

// Metres a second at which a fridge flies off when the iron hands strike it.
float PushOfIronHands(double frame) {
    BuilderScene scene;
    const Body& fridge = *scene.Put(GameObjectType::Fridge, {0, 0.05f, 7}).rb;
    scene.Take(WeaponType::IronHands).Fire(1);
    Until(scene, frame, [&] { return fridge.Velocity().z > 1; });
    return fridge.Velocity().z;
}

// The player is too weak to push a full barrel. Returns 1 plus the metres that it moved.
float PushOfABarrel(double frame) {
    BuilderScene scene;
    const Transform& barrel = scene.Put(GameObjectType::Barrel, {0, 0.1f, 3}).transform;
    const float before = barrel.Position().z;
    Walk(scene, 3, frame, [] {});
    return 1 + barrel.Position().z - before;
}

// The player flies up with the jetpack or with the spell Jumpo of his wand. At the lower rates, some of the presses
// begin and end within one frame, others last from one to the next.
TEST(FrameRate, AShortPressLiftsThePlayerAtAnyRate) {
    constexpr double length = 0.04;  // seconds
    PlayScreen screen;
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    const int pad = Input().PlugIn("Gamepad", "Pad");
    dynamic_cast<WandWeapon&>(screen.Take(WeaponType::WindWand)).ChangeCurrentSpell(WandSpellType::Jumpo);
    const std::pair<const char*, std::function<void(bool)>> presses[] = {
        {"Space", [](bool on) { on ? Input().Press(Key::Space) : Input().Release(Key::Space); }},
        {"mouse", [](bool on) { on ? Input().Press(Key::MouseLeft) : Input().Release(Key::MouseLeft); }},
        {"gamepad's A", [&](bool on) { on ? Input().Press(Key::PadA, pad) : Input().Release(Key::PadA, pad); }},
        {"trigger",
         [&](bool on) {
             for (const float part : {0.3f, 0.7f, 1.0f})
                 Input().SetControl("<Gamepad>/rightTrigger", on ? part : 1 - part, pad);
         }},
        {"finger", [](bool on) { on ? Input().TouchDown(5, *FindTapPoint("JumpButton")) : Input().TouchUp(5); }}};
    for (const int rate : {8, 12, 20, 60}) {
        const double frame = 1.0 / rate;
        for (const auto& [name, press] : presses) {
            for (const bool spans : {false, true}) {
                SCOPED_TRACE(std::string(name) + " at " + std::to_string(rate) + (spans ? ", over two frames" : ""));
                const auto height = [&] { return screen.player.transform.Position().y; };
                press(true);
                for (double time = spans ? 0 : length; time < length; time += frame) screen.Step(frame);
                press(false);
                EXPECT_LT(Until(screen, frame, [&] { return height() > 0.3f; }), 1);
                Until(screen, frame, [&] { return screen.movement.IsGrounded(); });
                Pass(screen, 1, frame);
                EXPECT_LT(height(), 0.3f) << "the end of the press was lost";
            }
        }
    }
}

// --- Wind, fire, water and falls ---

template <GameObjectType type> float WindOf(double frame) {
    BuilderScene scene;
    scene.Put(type, {0, 0.1f, 40});
    scene.player.MoveTo({0.3f, 0.1f, type == GameObjectType::Fan ? 43 : 42});
    const Vector3 from = scene.player.transform.Position();
    float farthest = 0;
    for (double time = 0; time < 3; time += frame) {
        scene.Step(frame);
        const Vector3 way = scene.player.transform.Position() - from;
        farthest = std::max(farthest, type == GameObjectType::Fan ? way.z : way.y);
    }
    return farthest;
}

float WindInARoom(double frame) {
    BuildersRoom room(1);
    const int view = room.Place(0, GameObjectType::Fan, {0, 0, 8});
    auto as = room.As(0);
    const Transform& fan = room.Thing(0, view)->transform;
    const Vector3 from = (fan.Position() + fan.Forward() * 3).WithY(0.1f);
    room.Own(0).MoveTo(from);
    Pass(room, 3, frame);
    return Vector3::Distance(from, room.Own(0).transform.Position());
}

float SecondsToLightSomebody(double frame) {
    BuilderScene scene;
    InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0.1f, 3});
    scene.Take(WeaponType::FlameThrower);
    scene.LookAt(man.transform.Position() + Vector3::Up);
    scene.HoldFire(true);
    return Until(scene, frame, [&] { return man.combatActor->fire.burned; });
}

float SecondsToPutOutAFire(double frame) {
    BuilderScene scene;
    const Vector3 place(0, 0, 4);
    const Pose pose{place, Quaternion::LookRotation(Vector3::Up)};
    GameObject& made = Instantiate(*Resources().Load<GameObject>("Prefabs/World/FireField"), nullptr, &pose);
    made.SetActive(true);
    const Ref<FireField> fire(made.GetComponent<FireField>());
    fire->endless = true;
    scene.Take(WeaponType::WaterGun);
    scene.LookAt(place);
    scene.HoldFire(true);
    return Until(scene, frame, [&] { return !fire; });
}

float Puddles(double frame) {
    BuilderScene scene;
    scene.Take(WeaponType::WaterGun);
    scene.LookAt({0, 0, 4});
    scene.HoldFire(true);
    for (double time = 0; time < 8; time += frame) {
        scene.player.OnLook({5 * 20 * float(frame), 0});
        scene.Step(frame);
    }
    return float(FindComponents<Puddle>().size());
}

float SecondsOfABombsFall(double frame) {
    BuilderScene scene;
    const Ref<GameObject> bomb =
        Instantiate(*scene.Template(GameObjectType::GBU12), Vector3(0, 25, 40), Quaternion::Identity);
    Body* body = bomb->GetComponent<Body>();
    body->SetKinematic(true);
    Pass(scene, 1.5, frame);
    body->SetKinematic(false);
    return Until(scene, frame, [&] { return !bomb || bomb->GetTransform().Position().y < 1; });
}

float RiseOfAHeldWorm(double frame) {
    BuilderScene scene;
    InteractableGravyObject& worm = scene.Put(GameObjectType::HungryWorm, {0, 0, 6});
    scene.LookAt(worm.transform.Position() + Vector3::Up * 0.5f);
    scene.Hold(true);
    Pass(scene, 1, frame);
    const float before = worm.transform.Position().y;
    scene.LookAt({0, 20, 16});
    Pass(scene, 0.3, frame);
    return worm.transform.Position().y - before;
}

// Seconds until the gravity button glows and its button for freezing is there.
float SecondsToLightTheGravityButton(double frame) {
    BuilderScene scene;
    const InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {0, 0.1f, 5});
    Pass(scene, 1, frame);
    scene.LookAt(fridge.transform.Position() + Vector3::Up * 0.9f);
    scene.button.glowImg->color.a = 0;
    const float glow = Until(scene, frame, [&] { return scene.button.glowImg->color.a > 0.9f; });
    scene.Hold(true);
    return glow + Until(scene, frame, [&] { return scene.button.kinematicButton->alpha == 1; });
}

// --- What is steered with the mouse ---

// Drags a finger or the mouse over the screen by `way` pixels, in a quarter of a second.
void Drag(TestWorld& world, Vector2 from, Vector2 way, double frame) {
    Input().TouchDown(5, from);
    world.Step(frame);
    const int frames = std::max(int(std::lround(0.25 / frame)), 1);
    for (int i = 1; i <= frames; ++i) {
        Input().TouchMove(5, from + way * (float(i) / float(frames)));
        world.Step(frame);
    }
    world.Step(frame);
    Input().TouchUp(5);
    world.Step(frame);
}

float TurnOfAGuidedMissile(double frame) {
    PlayScreen screen;
    const Vector3 place = screen.player.transform.Position() + Vector3(0, 20, 0);
    GameObject& object = Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/GuidedMissile"), place, {});
    object.SetActive(true);
    object.GetComponent<GuidedMissile>()->ActivateMissile();
    Pass(screen, 0.5, frame);
    Drag(screen, *FindTapPoint("MissileLookJoystick"), {150, 0}, frame);
    return Vector3::Angle(object.GetTransform().Forward(), Vector3::Forward);
}

struct TrainGun : PlayScreen {
    StationaryTurret* gun = nullptr;

    TrainGun() {
        GetScenes().LoadNow("TheTrain", SceneMode::Added);
        RunRealSeconds(0.5);
        for (TrainTurret* seat : FindComponents<TrainTurret>()) {
            if (seat->_type == TrainTurret::TurretType::Cannon) continue;
            gun = seat->_stationaryTurret.Get();
            player.MoveTo(seat->transform.TransformPoint({0, 0.3f, -1}));
            break;
        }
        RunRealSeconds(0.5);
        Tap("TrainGunButton");
    }
};

float TurnOfAGun(double frame) {
    TrainGun scene;
    const Vector3 before = scene.gun->MyCamera->transform.Forward();
    Drag(scene, {900, 300}, {150, 0}, frame);
    return Vector3::Angle(scene.gun->MyCamera->transform.Forward(), before);
}

float ShotsOfATrain(double frame) {
    TrainGun scene;
    const int full = scene.gun->AmmoCount;
    scene.Press(1, "TrainGunTrigger");
    Pass(scene, 4, frame);
    return float(full - scene.gun->AmmoCount);
}

float TurnOfAPassengersView(double frame) {
    TestWorld world;
    auto& target = GameObject::Create("Car").GetTransform();
    auto& view = GameObject::Create("View").AddComponent<TarnwickOnline::AdvancedCarCameraFollow>();
    view.target = target;
    view.offset = {0, 0, -5};
    Pass(world, 2, frame);
    view.InputPressed = true;
    const int frames = int(std::lround(0.5 / frame));
    view.InputX = 30 / float(frames);
    for (int i = 0; i < frames; ++i) world.Step(frame);
    view.InputX = 0;
    Pass(world, 3, frame);
    return Vector3::Angle(view.transform.Position(), Vector3::Back);
}

// --- In rooms ---

float ShotsInARoom(double frame) {
    MatchRoom room(1);
    auto as = room.As(0);
    const TarnwickOnline::bl_Gun* fastest = nullptr;
    for (const auto& each : room.Own(0).Weapons->AllGuns)
        if (each && each->WeaponType == TarnwickOnline::GunType::Machinegun &&
            (!fastest || each->Info().FireRate < fastest->Info().FireRate))
            fastest = each.Get();
    room.Own(0).ChangeWeapon(fastest->GunID);
    room.RunSeconds(1);
    auto& gun = *room.Own(0).Weapons->CurrentGun;
    gun.bulletsPerClip = 1000;
    gun.HaveInfinityAmmo = true;
    gun.FillMagazine();
    Pointer finger;
    ShootButton::Instance()->OnPointerDown(finger);
    Pass(room, 5, frame);
    return float(1000 - gun.BulletsLeft()) / 5;
}

float SecondsOfHealing(double frame) {
    MatchRoom room(1);
    room.RunSeconds(4);
    auto as = room.As(0);
    auto* health = room.Own(0).GetComponent<TarnwickOnline::bl_PlayerHealthManager>();
    health->DoCustomDamage(95, TarnwickOnline::DamageCause::Enemy);
    Until(room, frame, [&] { return health->GetHealth() < 50; });
    Until(room, frame, [&] { return health->GetHealth() > 5; });
    return Until(room, frame, [&] { return health->GetHealth() > 95; });
}

float WayOfAMissile(double frame) {
    TestWorld world;
    GameObject& missile = Instantiate(*Resources().Load<GameObject>("Shots/Missile"), Vector3::Zero, {});
    missile.SetActive(true);
    Pass(world, 3, frame);
    return missile.GetTransform().Position().z;
}

struct Row {
    const char* what;
    float (*measure)(double frame);
    double slowest = 1.0 / 20;
    float tolerance = 0.2f;  // part by which the slowest rate may differ from the usual one
};

void PrintTo(const Row& row, std::ostream* out) { *out << row.what; }

class EachFrameRate : public testing::TestWithParam<Row> {};

TEST_P(EachFrameRate, IsTheSameToThePlayer) {
    const auto& [what, measure, slowest, tolerance] = GetParam();
    const float usual = measure(1.0 / 60);
    EXPECT_NEAR(measure(slowest), usual, usual * tolerance);
    EXPECT_NEAR(measure(1.0 / 144), usual, usual * 0.1f);
}

INSTANTIATE_TEST_SUITE_P(
    FrameRate, EachFrameRate,
    testing::Values(Row{"Claws", Harm<GameObjectType::ThePrototype>}, Row{"Flask", Harm<GameObjectType::DrKleiner>},
                    Row{"FlameBreath", Harm<GameObjectType::ToiletFlameThrower>},
                    Row{"Rocket", Harm<GameObjectType::Dinomegazord>}, Row{"StapleGuns", Harm<GameObjectType::Kinger>},
                    Row{"Fall", SecondsOfAFall}, Row{"Downhill", FootingDownhill}, Row{"GrabHands", SecondsAtGrabHands},
                    Row{"IronHands", PushOfIronHands}, Row{"Barrel", PushOfABarrel}, Row{"Steps", ClimbOfStairs, 0.1},
                    Row{"Fan", WindOf<GameObjectType::Fan>},
                    Row{"Tornado", WindOf<GameObjectType::Tornado>, 1.0 / 12, 0.1f},
                    Row{"FanInARoom", WindInARoom, 1.0 / 12, 0.1f}, Row{"Flames", SecondsToLightSomebody},
                    Row{"Water", SecondsToPutOutAFire}, Row{"Puddles", Puddles}, Row{"Bomb", SecondsOfABombsFall},
                    Row{"Worm", RiseOfAHeldWorm}, Row{"GravityButton", SecondsToLightTheGravityButton},
                    Row{"GuidedMissile", TurnOfAGuidedMissile}, Row{"Gun", TurnOfAGun},
                    Row{"TrainShots", ShotsOfATrain}, Row{"PassengersView", TurnOfAPassengersView},
                    Row{"RoomShots", ShotsInARoom}, Row{"Healing", SecondsOfHealing}, Row{"Missile", WayOfAMissile}),
    [](const auto& row) { return std::string(row.param.what); });

INSTANTIATE_TEST_SUITE_P(FrameRateOnFoot, EachFrameRate,
                         testing::Values(Row{"Jump", Rise<PlayerScene, false>, 1.0 / 12, 0.05f},
                                         Row{"JumpInARoom", Rise<OwnRoom, false>, 1.0 / 12, 0.05f},
                                         Row{"Jetpack", Rise<PlayerScene, true>, 1.0 / 12, 0.05f},
                                         Row{"JetpackInARoom", Rise<OwnRoom, true>, 1.0 / 12, 0.05f},
                                         Row{"Run", WayOfARun, 1.0 / 12, 0.05f},
                                         Row{"RunInARoom", WayOfARunInARoom, 1.0 / 12, 0.05f}),
                         [](const auto& row) { return std::string(row.param.what); });

}  // namespace
}  // namespace game
