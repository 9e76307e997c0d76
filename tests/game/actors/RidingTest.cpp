#include <gtest/gtest.h>

#include "actors/ActorBehaviorSettings.h"
#include "actors/powers/LaserSuperPower.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Painter.h"
#include "engine/ui/CanvasBrush.h"
#include "engine/ui/Slider.h"
#include "game/actors/ActorWorld.h"
#include "game/catalogue/BuilderScene.h"
#include "game/player/PlayScreen.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/DamageDirection.h"
#include "player/HealthBar.h"
#include "player/ShootButton.h"
#include "player/UserInputManager.h"
#include "player/ViewController.h"
#include "scene/PauseManager.h"
#include "vehicles/CarEnterTrigger.h"

namespace game {
namespace {

// Places a giant that can be ridden, 15 m in front of the player.
GameObject& PlaceTitan(const PlayScreen& screen) {
    const Pose pose{screen.player.transform.Position() + Vector3(0, 0, 15), {}};
    const auto* original =
        Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::TitanSpeakerMan));
    return Instantiate(*original, nullptr, &pose);
}

TEST(Riding, ThePlayerSteersTheActorAndStrikesWithIt) {
    ActorWorld world;
    GameObject::Create("Controls").AddComponent<UserInputManager>();
    CombatActorBase& mount = world.Spawn(GameObjectType::CameraMan, {0, 0, 0}, Allias);
    auto& player = GameObject::Create("Player", &mount.transform).AddComponent<CharacterHealth>();
    mount.ride.Posses();
    world.RunSeconds(0.3);
    EXPECT_EQ(player.health, mount.health->currentHp);
    ASSERT_TRUE(mount.walk.IsGrounded());

    Input().Press(Key::D);
    world.RunSeconds(0.2);
    mount.ride.Jump();
    float highest = 0;
    world.RunUntil([&] {
        highest = std::max(highest, mount.transform.Position().y);
        return !mount.ride.isJump;
    });
    EXPECT_FALSE(mount.ride.isJump) << "it does not land";
    EXPECT_GT(highest, 1);
    EXPECT_LT(highest, 8);
    mount.transform.SetPosition({0, 0, 0});
    world.RunSeconds(1);
    Input().Release(Key::D);
    const Vector3 place = mount.transform.Position();
    EXPECT_GT(place.x, 5);
    EXPECT_NEAR(place.z, 0, 1);
    EXPECT_LT(Vector3::Angle(mount.transform.Forward(), Vector3::Right), 10);
    EXPECT_GT(mount.transform.Up().y, 0.98f) << "it fell over";
    world.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(place, mount.transform.Position()), 1.5f) << "it does not stop";

    // One foe in front, one behind.
    const Vector3 here = mount.transform.Position();
    CombatActorBase& front = world.Place(GameObjectType::CameraMan, here + Vector3::Right * 1.5f, Enemies);
    CombatActorBase& back = world.Spawn(GameObjectType::CameraMan, here - Vector3::Right * 1.5f, Enemies);
    const float healthy = front.health->currentHp;
    ShootButton::OnAction->Raise(FireButtonPressedState::Cancel);
    EXPECT_EQ(front.health->currentHp, healthy);
    ShootButton::OnAction->Raise(FireButtonPressedState::Begin);
    for (int i = 0; i < 10; ++i) ShootButton::OnAction->Raise(FireButtonPressedState::Press);
    EXPECT_EQ(front.health->currentHp, healthy - mount.damage) << "one blow in half a second";
    EXPECT_EQ(back.health->currentHp, healthy);

    mount.health->TakeDamage(10, false);
    EXPECT_EQ(player.health, mount.health->currentHp) << "what hurts the mount hurts the rider";
    mount.ride.PlayerExit();
    ShootButton::OnAction->Raise(FireButtonPressedState::Begin);
    EXPECT_EQ(front.health->currentHp, healthy - mount.damage);
}

TEST(Riding, TheMountWalksAndJumpsOnWhateverItStands) {
    ActorWorld world;
    GameObject::Create("Controls").AddComponent<UserInputManager>();
    world.AddBox({0, 2, 0}, {30, 4, 30}).SetLayer(Layer::GravyGunObject);  // such as a roof that the player has built
    CombatActorBase& mount = world.Spawn(GameObjectType::CameraMan, {-10, 4, 0}, Allias);
    GameObject::Create("Player", &mount.transform).AddComponent<CharacterHealth>();
    mount.ride.Posses();
    world.RunSeconds(0.5);
    mount.ride.Jump();
    EXPECT_TRUE(world.RunUntil([&] { return mount.transform.Position().y > 5; }, 1));
    EXPECT_TRUE(world.RunUntil([&] { return !mount.ride.isJump; }, 3));
    Input().Press(Key::D);
    world.RunSeconds(1);
    EXPECT_GT(mount.transform.Position().x, -5);
    EXPECT_TRUE(world.RunUntil([&] { return mount.transform.Position().y < 1; }, 6)) << "it hangs beside the wall";
    world.RunSeconds(1);
    EXPECT_NEAR(mount.transform.Position().y, 0, 0.5f) << "it sinks into the ground";
    Input().Release(Key::D);
}

TEST(Riding, TheMountWalksAsFarInSlowMotion) {
    for (const float scale : {1.0f, 0.1f}) {
        ActorWorld world;
        GameObject::Create("Controls").AddComponent<UserInputManager>();
        CombatActorBase& mount = world.Spawn(Person, {-10, 0, 0}, Allias);
        mount.ride.Posses();
        world.RunSeconds(0.3);
        Time().SetScale(scale);
        Time().SetPhysicsStep(0.02f * scale);
        Input().Press(Key::D);
        world.RunSeconds(1);
        EXPECT_NEAR(mount.transform.Position().x, 0, 2) << scale;
    }
}

TEST(Riding, AGiantThatWasPlacedAsADancerCanBeRiddenOnceItHunts) {
    BuilderScene scene;
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    const GameObjectType type = GameObjectType::UpgradedTitanSpeakerMan;
    auto& chooser = *FindComponent<ActorBehaviorSettings>(true);
    chooser.ShowActorBehaviorSettings(type, "");
    const auto dance = std::ranges::find(chooser.buttons, ActorBehaviorType::Dancer,
                                         &ActorBehaviorSettings::SelectBehaviorButton::type);
    chooser.OnButtonClick(int(dance - chooser.buttons.begin()));
    const Task<GameObject*> made = GameObjectManager::Instance()->SpawnNewObject(
        Ref<GameObject>(scene.Template(type)), {0, 0, 8}, Quaternion::Identity, true, false);
    scene.RunSeconds(1);
    CombatActorBase& giant = *made.Result()->GetComponent<CombatActorBase>();
    for (const ActorBehaviorType behaviour : {ActorBehaviorType::Dancer, ActorBehaviorType::Default}) {
        giant.SetCurrentBehaviour(behaviour);
        scene.player.transform.SetPosition(giant.transform.Position() + Vector3(0, 0, -2.5f));
        scene.RunSeconds(1);
        EXPECT_EQ(FindTapPoint("InCarButton").has_value(), behaviour == ActorBehaviorType::Default);
    }
}

TEST(Riding, AGiantIsNotOfferedWhileThePlayerCarriesIt) {
    BuilderScene scene;
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    const auto& giant = scene.Put(GameObjectType::UpgradedTitanSpeakerMan, {0, 0.1f, 3});
    scene.LookAt(giant.transform.Position() + Vector3::Up * 1.5f);
    EXPECT_TRUE(FindTapPoint("InCarButton"));
    scene.Hold(true);
    ASSERT_TRUE(giant.holded);
    scene.RunSeconds(0.5);
    EXPECT_FALSE(FindTapPoint("InCarButton"));
}

TEST(Riding, AGiantThatFoughtWhenThePlayerDiedCanBeRiddenAgain) {
    BuilderScene scene;
    Navigation().BuildNow();
    CombatActorBase& giant = *scene.Put(GameObjectType::TitanCameraMan, {0, 0, 12}).combatActor;
    CombatActorBase& foe = *scene.Put(GameObjectType::ToiletScientist, {0, 0, 20}).combatActor;
    giant.health->currentHp = foe.health->currentHp = foe.health->maxHP = 1e6f;
    giant.Activate();
    const GameObject& zone = giant.enterTrigger->gameObject;
    ASSERT_TRUE(scene.RunUntil([&] { return giant.isFighting && !zone.ActiveSelf(); }, 20));
    scene.player.characterHealth->TakeDamage(1e6f, nullptr);
    scene.RunSeconds(1);
    EXPECT_TRUE(zone.ActiveSelf());
}

TEST(Riding, ABurningMountObeysItsRider) {
    PlayScreen screen;
    Navigation().BuildNow();
    GameObject& mount = PlaceTitan(screen);
    screen.RunSeconds(2.5);
    ASSERT_TRUE(mount.GetComponentInChildren<CarEnterTrigger>(true)->TryEnterCar());
    screen.RunSeconds(1);
    mount.GetComponent<CombatActorBase>()->fire.Burn(60);
    const Vector3 place = mount.GetTransform().Position();
    screen.RunSeconds(3);
    EXPECT_LT(Vector3::Distance(mount.GetTransform().Position(), place), 0.5f);
}

TEST(Riding, EverySlowPressStrikesOnce) {
    for (const auto type : {Person, GameObjectType::SpiderMecha}) {
        SCOPED_TRACE(NameOf(type));
        ActorWorld world;
        CombatActorBase& mount = world.Place(type, {0, 0, 0}, Allias);
        CombatActorBase& foe = world.Spawn(Person, {0, 0, mount.currentSize + 1}, Enemies);
        mount.superPowers.clear();
        mount.ride.fightStateEntries = 7;  // as when the mount has fought before
        mount.ride.Posses();
        world.RunSeconds(0.3);
        const float healthy = foe.health->currentHp;
        for (int press = 1; press <= 2; ++press) {
            ShootButton::OnAction->Raise(FireButtonPressedState::Begin);
            EXPECT_TRUE(mount.IsInState({"Fight", "attack0"}) || mount.anim->GetBool("inFightLayer"));
            world.RunSeconds(2.5);
            EXPECT_EQ(foe.health->currentHp, healthy - float(press) * mount.damage);
        }
    }
}

TEST(Riding, CannonsFireAtWhatThePlayerLooksAt) {
    ActorWorld world;
    auto& view = GameObject::Create("View").AddComponent<ViewController>();
    view.currentCamera = GameObject::Create("Camera").AddComponent<Camera>();
    view.tankCrosshair = GameObject::Create("Crosshair");
    view.tankCrosshair->GetTransform().SetPosition(Vector3(Graphics().ScreenSize() / 2));
    CombatActorBase& giant = world.Place(GameObjectType::UpgradedTitanSpeakerMan, {0, 0, -20}, Allias);
    CombatActorBase& foe = world.Spawn(Person, {8, 0, 12}, Enemies);
    giant.superPowers.clear();
    ASSERT_TRUE(giant.weaoponsController);
    giant.ride.Posses();
    world.RunSeconds(0.3);
    view.currentCamera->transform.SetPosition({5, 8, -30});
    view.currentCamera->transform.LookAt(foe.transform.Position() + Vector3::Up);
    const float healthy = foe.health->currentHp;
    ShootButton::OnAction->Raise(FireButtonPressedState::Begin);
    EXPECT_TRUE(world.RunUntil([&] { return foe.health->currentHp < healthy; }, 3));
}

TEST(Riding, ABeamStrikesWhoTheRiderLooksAtWithTheFirstPress) {
    const auto mounts = [] {
        TestWorld world;
        std::vector<GameObjectType> found;
        for (const CatalogueChapter& chapter : LoadCatalogue())
            for (const auto& [type, row] : chapter.rows) {
                const auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
                if (original && original->GetComponentInChildren<LaserSuperPower>(true) &&
                    original->GetComponentInChildren<CarEnterTrigger>(true))
                    found.push_back(type);
            }
        return found;
    }();
    EXPECT_FALSE(mounts.empty());
    for (const GameObjectType type : mounts) {
        SCOPED_TRACE(NameOf(type));
        ActorWorld world;
        auto& view = GameObject::Create("View").AddComponent<ViewController>();
        view.currentCamera = GameObject::Create("Camera").AddComponent<Camera>();
        CombatActorBase& giant = world.Place(type, {0, 0, -8}, Allias);
        CombatActorBase& near = world.Place(Person, {5, 0, 0}, Enemies);
        CombatActorBase& seen = world.Spawn(Person, {-5, 0, 6}, Enemies);
        near.health->currentHp = seen.health->currentHp = 1e6f;
        giant.ride.Posses();
        world.RunSeconds(0.3);
        view.currentCamera->transform.SetPosition({0, 6, -16});
        view.currentCamera->transform.LookAt(seen.transform.Position() + Vector3::Up);
        ShootButton::OnAction->Raise(FireButtonPressedState::Begin);
        EXPECT_TRUE(world.RunUntil([&] { return seen.health->currentHp < 1e6f; }, 4));
        EXPECT_EQ(giant.currentTarget, &seen.transform);
    }
}

TEST(Riding, SpaceMakesTheMountJump) {
    PlayScreen screen;
    Navigation().BuildNow();
    GameObject& mount = PlaceTitan(screen);
    screen.RunSeconds(1);
    EXPECT_FALSE(FindTapPoint("MountJumpButton"));
    ASSERT_TRUE(mount.GetComponentInChildren<CarEnterTrigger>(true)->TryEnterCar());
    screen.RunSeconds(1);
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    Input().Press(Key::Space);
    screen.RunFrames(3);
    Input().Release(Key::Space);
    EXPECT_TRUE(screen.RunUntil([&] { return mount.GetTransform().Position().y > 1; }, 2));
}

TEST(Riding, TheRiderAimsPastAGiantThatHasGrown) {
    PlayScreen screen;
    Navigation().BuildNow();
    GameObject& mount = PlaceTitan(screen);
    screen.RunSeconds(1);
    mount.GetComponent<CombatActorBase>()->size.SetScale(Vector3::One * 3);
    ASSERT_TRUE(mount.GetComponentInChildren<CarEnterTrigger>(true)->TryEnterCar());
    screen.RunSeconds(2);
    const Transform& eyes = ViewController::Instance()->currentCamera->transform;
    for (const RaycastHit& hit :
         Physics().RaycastAll({eyes.Position(), eyes.Forward()}, 100, Layer::Bodies, Triggers::Ignore))
        EXPECT_FALSE(hit.collider->transform.IsChildOf(mount.GetTransform()));
}

TEST(Riding, TheScreenShowsTheHealthOfTheMountAlsoInItsSecondLife) {
    PlayScreen screen;
    Navigation().BuildNow();
    GameObject& object = PlaceTitan(screen);
    auto& mount = *object.GetComponent<CombatActorBase>();
    screen.RunSeconds(1);
    for (int life = 0; life < 2; ++life) {
        ASSERT_TRUE(object.GetComponentInChildren<CarEnterTrigger>(true)->TryEnterCar());
        screen.RunSeconds(1);
        const float whole = mount.health->currentHp;
        EXPECT_NEAR(FindComponent<HealthBar>()->bar->Value(), 1, 0.01f) << life;
        mount.health->TakeHit({.amount = whole * 0.75f});
        screen.RunSeconds(0.1);
        EXPECT_NEAR(FindComponent<HealthBar>()->bar->Value(), 0.25f, 0.01f) << life;
        Painter painter;
        CanvasBrush brush(painter);
        FindComponent<DamageDirection>()->Paint(brush);
        EXPECT_TRUE(painter.Batches().empty()) << "no arc points from the mount to itself";
        mount.health->TakeHit({.amount = whole});
        screen.RunSeconds(1.5);
        screen.Tap("RespawnWithBazookaButton");
        mount.ToolGunResurrect();
        screen.RunSeconds(8);
    }
}

// A pause is, for example, the time in which the player types a name for his map.
TEST(Riding, NothingHurtsTheMountOrItsRiderDuringAPause) {
    ActorWorld world;
    auto& pause = GameObject::Create("Pause").AddComponent<PauseManager>();
    CombatActorBase& mount = world.Spawn(GameObjectType::CameraMan, {0, 0, 0}, Allias);
    auto& rider = GameObject::Create("Rider", &mount.transform).AddComponent<CharacterHealth>();
    mount.ride.Posses();
    world.RunSeconds(0.3);
    const float whole = mount.health->currentHp;
    pause.PauseApplication();
    mount.health->TakeDamage(10, false);
    rider.TakeDamage(10);  // reaches players who man a gun
    EXPECT_EQ(mount.health->currentHp, whole);
    EXPECT_EQ(rider.health, whole);
    pause.PlayApplication();
    world.RunSeconds(0.5);
    mount.health->TakeDamage(10, false);
    EXPECT_EQ(mount.health->currentHp, whole - 10);
    EXPECT_EQ(rider.health, whole - 10);
}

// Deadly places are pits and the sea, for example.
TEST(Riding, ADeadlyPlaceTakesTheMountAndItsRider) {
    PlayScreen screen;
    Navigation().BuildNow();
    const Pose pose{screen.player.transform.Position() + Vector3(0, 0, 15), {}};
    const Ref<CombatActorBase> mount(
        Instantiate(*Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::TitanSpeakerMan)),
                    nullptr, &pose)
            .GetComponent<CombatActorBase>());
    screen.RunSeconds(1);
    ASSERT_TRUE(mount->GetComponentInChildren<CarEnterTrigger>(true)->TryEnterCar());
    screen.RunSeconds(1);
    screen.player.characterHealth->immortal = false;
    Instantiate(*Resources().Load<GameObject>("Prefabs/World/KillArea"), nullptr, &pose);
    screen.RunSeconds(1);
    EXPECT_TRUE(!mount || mount->dead);
    EXPECT_FALSE(screen.player.IsAlive());
    EXPECT_TRUE(screen.player.DiedFromFall);
}

TEST(Riding, OnlyACalmActorCanBeMounted) {
    ActorWorld world;
    CombatActorBase& mount = world.Spawn(GameObjectType::CameraMan, {0, 0, 0}, Allias);
    auto& zone = GameObject::Create("Zone", &mount.transform).AddComponent<CarEnterTrigger>();
    mount.enterTrigger = zone;
    mount.Activate();
    world.RunSeconds(0.5);
    EXPECT_TRUE(zone.gameObject.ActiveSelf());
    mount.roped = true;
    world.RunSeconds(0.1);
    EXPECT_FALSE(zone.gameObject.ActiveSelf());
}

// The player ends up on his feet even if the mount dies or vanishes in the frame in which he mounts or leaves it.
TEST(Riding, ThePlayerGetsOffUnhurtWhateverHappensToTheMount) {
    using Happening = void (*)(CombatActorBase&);
    const std::pair<const char*, Happening> happenings[] = {
        {"nothing", [](CombatActorBase&) {}},
        {"it is killed", [](CombatActorBase& mount) { mount.ToolGunDie({}); }},
        {"it is removed", [](CombatActorBase& mount) { mount.Remove(); }},
        {"it freezes while it strikes",
         [](CombatActorBase& mount) {
             mount.AttackButtonSync();
             mount.FreezeIce();
         }},
        {"it grows",
         [](CombatActorBase& mount) {
             for (int i = 0; i < 12; ++i) mount.ChangeScale(true);
         }},
        {"a tornado takes it", [](CombatActorBase& mount) { mount.SetControlledByTornado(true); }},
        {"it is knocked over",
         [](CombatActorBase& mount) { mount.interactableGravyObject->Push(Vector3(0, 0.5f, 1), 2); }},
    };
    PlayerScene scene;
    Navigation().BuildNow();
    const ViewController& view = *ViewController::Instance();
    const auto* original =
        Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::TitanSpeakerMan));
    for (const auto& [name, happens] : happenings)
        for (const double seconds : {0.0, 1.0}) {
            SCOPED_TRACE(std::string(name) + " after " + std::to_string(seconds) + " s");
            const Pose pose{Vector3(0, 0, 15), {}};
            const Ref<GameObject> mount(Instantiate(*original, nullptr, &pose));
            scene.RunSeconds(1);
            ASSERT_TRUE(mount->GetComponentInChildren<CarEnterTrigger>(true)->TryEnterCar());
            scene.RunSeconds(seconds);
            happens(*mount->GetComponent<CombatActorBase>());
            scene.RunSeconds(seconds);
            ViewController::Instance()->ActivateCharacter(true);
            scene.RunSeconds(1);
            EXPECT_FALSE(view.IsLocalVehicleViewActive());
            EXPECT_EQ(view.currentCamera, scene.player.cameraWorld);
            EXPECT_EQ(scene.player.characterHealth->health, 100);
            EXPECT_LT(std::abs(scene.player.transform.Position().y), 2);
            if (mount) Destroy(*mount);
            scene.RunSeconds(0.5);
        }
}

TEST(Riding, AMountFallsToTheGroundWhenItsRiderGetsOffInAJump) {
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        PlayScreen screen;
        Navigation().BuildNow();
        auto& mount = *PlaceTitan(screen).GetComponent<CombatActorBase>();
        screen.RunSeconds(1);
        ASSERT_TRUE(mount.GetComponentInChildren<CarEnterTrigger>(true)->TryEnterCar());
        screen.RunSeconds(1);
        mount.ride.Jump();
        ASSERT_TRUE(screen.RunUntil([&] { return mount.transform.Position().y > 4; }, 2));
        if (dies) mount.ToolGunDie({});
        ViewController::Instance()->ActivateCharacter(true);
        screen.RunSeconds(4);
        EXPECT_LT(mount.BodyPosition().y, 1);
    }
}

TEST(Riding, AWideMountStaysOnASteepSlopeWhenItsRiderGetsOff) {
    BuilderScene scene;
    scene.AddWall({0, 6, 25}, {60, 4, 60}).GetTransform().SetRotation(Quaternion::Euler(-30, 0, 0));
    Navigation().BuildNow();
    const Vector3 ground = Physics().Raycast({{0, 60, 25}, Vector3::Down}, 100).point;
    CombatActorBase& mount = *scene.Put(GameObjectType::StrawberryElephant, ground + Vector3::Up * 0.1f).combatActor;
    ASSERT_TRUE(mount.GetComponentInChildren<CarEnterTrigger>(true)->TryEnterCar());
    scene.RunSeconds(1);
    const Vector3 place = mount.transform.Position();
    ViewController::Instance()->ActivateCharacter(true);
    scene.RunSeconds(3);
    EXPECT_LT(Vector3::Distance(place, mount.transform.Position()), 0.5f);
}

TEST(Riding, WhoWasKnockedOverCanBeMountedAgain) {
    PlayerScene scene;
    Navigation().BuildNow();
    const Pose pose{Vector3(0, 0, 15), {}};
    GameObject& mount =
        Instantiate(*Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::TitanSpeakerMan)),
                    nullptr, &pose);
    scene.RunSeconds(1);
    const auto& zone = *mount.GetComponentInChildren<CarEnterTrigger>(true);
    const Vector3 seat = zone.transform.LocalPosition(), saddle = zone.transform.Parent()->LocalPosition();
    mount.GetComponent<InteractableGravyObject>()->Push({0, 0.5f, 1}, 600);
    scene.RunSeconds(8);
    ASSERT_FALSE(mount.GetComponent<CombatActorBase>()->Ragdoll()->IsRagdolled());
    EXPECT_LT(Vector3::Distance(zone.transform.LocalPosition(), seat), 0.1f);
    EXPECT_LT(Vector3::Distance(zone.transform.Parent()->LocalPosition(), saddle), 0.1f) << "the saddle has come off";
}

// A player who looks out of cars from their seats sees his mount from outside all the same.
TEST(Riding, TheRiderSeesFromOutsideAndPutsNoSaddleUpright) {
    PlayerScene scene;
    Navigation().BuildNow();
    Preferences().SetInt("CameraIndex0", 2);
    const Pose pose{Vector3(0, 0, 15), {}};
    GameObject& mount =
        Instantiate(*Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::TitanSpeakerMan)),
                    nullptr, &pose);
    scene.RunSeconds(1);
    auto& zone = *mount.GetComponentInChildren<CarEnterTrigger>(true);
    ASSERT_TRUE(zone.TryEnterCar());
    scene.RunSeconds(2);
    const Vector3 saddle = zone.transform.Parent()->LocalPosition();
    for (int press = 0; press < 3; ++press) {
        Input().Press(Key::R);
        scene.RunSeconds(0.2);
        Input().Release(Key::R);
        scene.RunSeconds(0.2);
    }
    EXPECT_LT(Vector3::Distance(zone.transform.Parent()->LocalPosition(), saddle), 0.1f);
    const Vector3 eyes = ViewController::Instance()->currentCamera->transform.Position();
    EXPECT_GT((eyes - mount.GetTransform().Position()).WithY(0).Length(), 3);
    EXPECT_EQ(Preferences().GetInt("CameraIndex0", 0), 2) << "it stays so for cars";
}

TEST(Riding, NobodyMountsTheDead) {
    PlayerScene scene;
    const Pose pose{Vector3(0, 0, 15), {}};
    GameObject& mount =
        Instantiate(*Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::TitanSpeakerMan)),
                    nullptr, &pose);
    scene.RunSeconds(1);
    auto& zone = *mount.GetComponentInChildren<CarEnterTrigger>(true);
    mount.GetComponent<CombatActorBase>()->Die();
    EXPECT_FALSE(zone.TryEnterCar());
    EXPECT_FALSE(ViewController::Instance()->IsLocalVehicleViewActive());
}

}  // namespace
}  // namespace game
