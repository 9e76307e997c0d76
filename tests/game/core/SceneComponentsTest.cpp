#include <gtest/gtest.h>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/SO_Setup.h"
#include "content/SaveObject.h"
#include "core/Layers.h"
#include "core/Utilities.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "economy/skins/SkinIdHolder.h"
#include "engine/anim/Animator.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/BoxCollider.h"
#include "engine/platform/Platform.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/OpenMap.h"
#include "online/session/NetCore.h"
#include "player/DeathObject.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "player/iOSSaves.h"
#include "scene/AllySetup.h"
#include "scene/BonesStimulator.h"
#include "scene/CameraFieldOfView.h"
#include "scene/DefaultObjectSpawner.h"
#include "scene/DisplayForCCTV.h"
#include "scene/FBmnager.h"
#include "scene/IKAttachments.h"
#include "scene/Incinerator.h"
#include "scene/MoveRB.h"
#include "scene/PoseTransfer.h"
#include "scene/SimpleCameraController.h"
#include "scene/Test_1.h"
#include "support/TestWorld.h"
#include "vehicles/CarController.h"
#include "vehicles/FlyGameController.h"
#include "vehicles/craft/FlyController.h"
#include "world/CCTV.h"

namespace game {
namespace {

struct Spawners : TestWorld {
    Spawners() {
        GameObject::Create("registry").AddComponent<GameObjectManager>();
        GameObject::Create("actors").AddComponent<ActorsController>();
    }
    DefaultObjectSpawner& Add(const std::string& name) {
        auto& object = GameObject::Create("spawner");
        object.GetTransform().SetPosition({5, 1, 5});
        return object.AddComponent<DefaultObjectSpawner>([&](DefaultObjectSpawner& spawner) {
            spawner._spawnByName = true;
            spawner._objectName = name;
            spawner._disableInMissions = true;
        });
    }
};

TEST(DefaultObjectSpawner, PutsItsObjectThereAtTheStartAndAnew) {
    Spawners world;
    DefaultObjectSpawner& spawner = world.Add("Cube");
    world.RunSeconds(0.2);
    ASSERT_TRUE(spawner.spawnedObject) << "offline it is there when the map starts";
    EXPECT_FALSE(spawner.spawnedObject->GetComponent<SaveObject>()) << "the map's own things are not saved";
    const Ref<GameObject> first = spawner.spawnedObject;
    iOSSaves::SetLastGameType(Map::GameType::Missions);
    spawner.Respawn();
    world.RunSeconds(0.2);
    EXPECT_EQ(spawner.spawnedObject, first);
    iOSSaves::SetLastGameType(Map::GameType::Editor);
    spawner.Respawn();
    world.RunSeconds(0.2);
    EXPECT_NE(spawner.spawnedObject, first);

    DefaultObjectSpawner& wrong = world.Add("cube");
    world.RunSeconds(0.2);
    EXPECT_EQ(wrong.gameObjectType, GameObjectType::None);
    EXPECT_TRUE(world.Logged(LogKind::Error, "[DefaultObjectSpawner] None goForSpawn == null"));

    TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
    DefaultObjectSpawner& online = world.Add("Cube");
    world.RunSeconds(0.2);
    EXPECT_FALSE(online.spawnedObject);
}

TEST(DefaultObjectSpawner, TheNavigationMeshMayStillBeOnItsWay) {
    Spawners world;
    auto& ground = GameObject::Create("ground");
    ground.AddComponent<BoxCollider>([](BoxCollider& box) { box.SetSize({900, 1, 900}); });
    const auto build = Navigation().Build();
    Vector3 place(0, 0.5f, 3);
    const auto nearest = [&] { return Navigation().Nearest(place, 10); };
    ASSERT_TRUE(world.RunUntil([&] { return bool(nearest()); }));
    while (place.x < 440 && nearest() && Vector3::Distance(*nearest(), place) < 4) place.x += 1;
    ASSERT_FALSE(Navigation().IsBuilt());
    DefaultObjectSpawner& spawner = world.Add("Cube");
    spawner._autoSpawnOnStart = false;
    spawner.Spawn(GameObjectType::Cube, place, false);
    world.RunSeconds(0.2);
    ASSERT_TRUE(spawner.spawnedObject);
    EXPECT_LT(Vector3::Distance(spawner.spawnedObject->GetTransform().Position(), place), 1);
}

TEST(DefaultObjectSpawner, TheObjectStandsOnTheGroundBelowTheSpotButNeverBesideIt) {
    const struct {
        float edge;  // where the mesh begins; the spot is at 5
        float height;
    } cases[] = {{0, 0}, {6.3f, 1}};
    for (const auto& [edge, height] : cases) {
        Spawners world;
        Navigation().BuildFrom({{edge, 0, 0}, {edge, 0, 20}, {20, 0, 20}, {20, 0, 0}}, {0, 1, 2, 0, 2, 3});
        DefaultObjectSpawner& spawner = world.Add("Cube");
        ASSERT_TRUE(world.RunUntil([&] { return bool(spawner.spawnedObject); }));
        EXPECT_LT(Vector3::Distance(spawner.spawnedObject->GetTransform().Position(), {5, height, 5}), 0.2f) << edge;
    }
}

TEST(DefaultObjectSpawner, AManikinStandsStill) {
    Spawners world;
    DefaultObjectSpawner& spawner = world.Add("TvWoman");
    spawner.manikin = true;
    world.RunSeconds(0.3);
    ASSERT_TRUE(spawner.spawnedObject);
    auto* actor = spawner.spawnedObject->GetComponent<CombatActorBase>();
    EXPECT_TRUE(actor->manikin);
    EXPECT_FALSE(actor->GetComponentInChildren<Animator>(true)->Enabled());
    actor->Activate();
    EXPECT_FALSE(actor->isActive);
}

TEST(Test_1, TellsWhoSwitchesAnObject) {
    TestWorld world;
    GameObject& object = GameObject::Create("door");
    object.AddComponent<Test_1>();
    EXPECT_TRUE(world.Logged(LogKind::Info, "Object door was Enabled from:\n"));
    object.SetActive(false);
    EXPECT_TRUE(world.Logged(LogKind::Info, "Object door was Disabled from:\n"));
}

TEST(DisplayForCCTV, ShowsTheCameraThatItFound) {
    TestWorld world;
    const auto addCamera = [] {
        auto& object = GameObject::Create("cctv");
        auto& eye = GameObject::Create("eye", &object.GetTransform());
        eye.SetActive(false);
        object.AddComponent<CCTV>().camera = eye.AddComponent<Camera>();
        return Ref<CCTV>(object.GetComponent<CCTV>());
    };
    const Ref<CCTV> camera = addCamera();
    auto& object = GameObject::Create("screen");
    auto& picture = GameObject::Create("picture", &object.GetTransform());
    picture.SetActive(false);
    auto& screen = object.AddComponent<DisplayForCCTV>();
    screen.image = picture.AddComponent<RawImage>();
    world.RunFrames(2);
    EXPECT_EQ(screen.Cctv, camera);
    EXPECT_TRUE(picture.ActiveSelf() && camera->camera->gameObject.ActiveSelf());
    EXPECT_EQ(screen.image->texture, camera->camera->target);
    const Ref<CCTV> second = addCamera();
    world.RunFrames(2);
    EXPECT_FALSE(second->display) << "no screen is free";
    Destroy(object);
    world.RunFrames(2);
    EXPECT_FALSE(camera->camera->gameObject.ActiveSelf());
}

TEST(DisplayForCCTV, EachShowsACameraOfItsOwnAndOnlyWhatIsLookedAtIsFilmed) {
    TestWorld world;
    std::vector<CCTV*> cameras;
    for (int i = 0; i < 4; ++i) {
        auto& eye = GameObject::Create("eye");
        cameras.push_back(&GameObject::Create("cctv").AddComponent<CCTV>());
        cameras.back()->camera = eye.AddComponent<Camera>();
        eye.SetActive(false);
    }
    std::vector<DisplayForCCTV*> screens;
    for (int i = 0; i < 3; ++i) {
        auto& picture = GameObject::Create("picture");
        picture.GetTransform().SetPosition({float(i), 0, 5});
        screens.push_back(&GameObject::Create("screen").AddComponent<DisplayForCCTV>());
        screens.back()->image = picture.AddComponent<RawImage>();
    }
    auto& viewer = GameObject::Create("viewer").AddComponent<Camera>();
    world.RunFrames(2);
    std::set<Texture*> pictures;
    for (const auto* screen : screens) pictures.insert(screen->image->texture.get());
    EXPECT_EQ(pictures.size(), 3u);
    const auto filmed = [&] {  // in how many of six frames each camera films
        std::vector<int> times(cameras.size());
        for (int frame = 0; frame < 6; ++frame) {
            world.RunFrames(1);
            for (size_t i = 0; i < cameras.size(); ++i) times[i] += cameras[i]->camera->IsActiveAndEnabled();
        }
        return times;
    };
    EXPECT_EQ(filmed(), (std::vector{2, 2, 2, 0}));
    viewer.transform.SetRotation(Quaternion::Euler(0, 180, 0));
    EXPECT_EQ(filmed(), std::vector<int>(4)) << "he looks away";
    viewer.transform.SetPose({0, 0, 10}, Quaternion::Euler(0, 180, 0));
    EXPECT_EQ(filmed(), std::vector<int>(4)) << "he looks at their backs";
    viewer.transform.SetPose({}, Quaternion::Identity);
    Destroy(screens[0]->gameObject);
    world.RunFrames(1);
    EXPECT_EQ(filmed(), (std::vector{0, 3, 3, 0}));
}

TEST(DisplayForCCTV, IsTheTelevisionOfTheCatalogue) {
    TestWorld world;
    const auto place = [](GameObjectType type) -> GameObject& {
        return Instantiate(*Resources().Load<GameObject>(TemplatePath(ChapterType::Buildings, type)), Vector3::Zero,
                           Quaternion::Identity);
    };
    auto* screen = place(GameObjectType::TV).GetComponent<DisplayForCCTV>();
    ASSERT_TRUE(screen);
    world.RunFrames(2);
    EXPECT_FALSE(screen->image->gameObject.ActiveSelf()) << "nothing films";
    GameObject& camera = place(GameObjectType::CCTV);
    world.RunFrames(2);
    EXPECT_TRUE(screen->image->gameObject.ActiveSelf());
    Destroy(camera);
    world.RunFrames(2);
    EXPECT_FALSE(screen->image->gameObject.ActiveSelf());
}

TEST(BonesStimulator, LetsATailLagBehindAndComeToRest) {
    TestWorld world;
    auto& body = GameObject::Create("body");
    auto& tail = GameObject::Create("Tail", &body.GetTransform());
    const Quaternion posed = Quaternion::Euler({-40, 180, 0});
    tail.GetTransform().SetLocalRotation(posed);
    AddBonesStimulators(body);
    ASSERT_TRUE(tail.GetComponent<BonesStimulator>());
    const auto bend = [&] { return Quaternion::Angle(tail.GetTransform().LocalRotation(), posed); };
    world.RunFrames(5);
    EXPECT_LT(bend(), 0.1f);
    body.GetTransform().SetRotation(Quaternion::Euler({0, 60, 0}));
    world.RunFrames(1);
    EXPECT_GT(bend(), 10);
    world.RunSeconds(4);
    EXPECT_LT(bend(), 0.5f);
    for (int i = 0; i < 60; ++i) {  // the body runs
        body.GetTransform().Translate({0, 0, 0.1f});
        world.RunFrames(1);
        ASSERT_LT(bend(), 60);
    }
    EXPECT_GT(bend(), 3);
}

TEST(BonesStimulator, SwingsNearThePlayerOnFootAndAtTheWheelUnlessFrozen) {
    TestWorld world;
    OpenMap("Flatgrass");
    world.RunRealSeconds(2.5);  // until the player stands on the map
    auto& registry = *GameObjectManager::Instance();
    const Task<GameObject*> original = registry.ConvertEnumToPrefab(GameObjectType::MilesTails);
    world.RunUntil([&] { return original.IsDone(); });
    const Vector3 place = LocalPlayer::Instance()->TargetTransform().Position() + Vector3(0, 0, 6);
    const Task<GameObject*> made =
        registry.SpawnNewObject(Ref<GameObject>(original.Result()), place, Quaternion::Identity, false, false);
    world.RunSeconds(2);
    const auto swings = [&] {
        world.RunSeconds(1.5);
        return made.Result()->GetComponentInChildren<BonesStimulator>(true)->Enabled();
    };
    EXPECT_TRUE(swings());
    auto& car = *FindComponent<Trundor::CarController>();
    ViewController::Instance()->ActivateCar(car);
    car.transform.SetPosition(place + Vector3(100, 1, 0));
    EXPECT_FALSE(swings());
    car.transform.SetPosition(place + Vector3(8, 1, 0));
    EXPECT_TRUE(swings());
    auto& actor = *made.Result()->GetComponent<CombatActorBase>();
    actor.FreezeIce();
    EXPECT_FALSE(swings());
    actor.UnFreeze();
    EXPECT_TRUE(swings());
}

TEST(CameraFieldOfView, IsTheBinocularsUntilTheyHaveZoomedOut) {
    TestWorld world;
    auto& camera = GameObject::Create("camera").AddComponent<Camera>();
    camera.fieldOfView = 80;
    auto& view = camera.gameObject.AddComponent<CameraFieldOfView>();
    view._camera = camera;
    view.OnBinocularActivated();
    world.RunFrames(8);
    EXPECT_GT(camera.fieldOfView, 65);
    world.RunFrames(1);
    EXPECT_EQ(camera.fieldOfView, 65);
    view.SetFoV(90);
    EXPECT_EQ(camera.fieldOfView, 65);
    view.OnBinocularDeactivated();
    world.RunFrames(2);
    view.SetFoV(90);
    EXPECT_LT(camera.fieldOfView, 80);
    world.RunFrames(5);
    view.SetFoV(90);
    EXPECT_EQ(camera.fieldOfView, 90);
}

TEST(IKAttachmentsManager, KeepsTheHandsOnTheGripsThatAWeaponHas) {
    TestWorld world;
    auto& player = GameObject::Create("player");
    auto& weapon = GameObject::Create("weapon");
    const auto add = [](GameObject& to, Vector3 place) {
        auto& point = GameObject::Create("point", &to.GetTransform()).GetTransform();
        point.SetLocalPosition(place);
        return Ref<Transform>(point);
    };
    const auto left = add(player, {-1, 0, 0}), right = add(player, {1, 0, 0}), grip = add(weapon, {0, 5, 0});
    auto& hands = player.AddComponent<IKAttachmentsManager>([&](IKAttachmentsManager& made) {
        made.attachments = {{Direction::left, left, {}}, {Direction::right, right, {}}};
    });
    auto& grips = weapon.AddComponent<IKAttachmentsHandler>();
    grips.ikAttachments = {{Direction::right, grip, {}}, {Direction::right, left, {}}};
    hands.SetAttachments(&grips);
    weapon.GetTransform().SetPose({0, 0, 3}, Quaternion::Euler({0, 90, 0}));
    world.RunFrames(2);
    EXPECT_EQ(right->Position(), Vector3(0, 5, 3));
    EXPECT_EQ(right->Rotation(), grip->Rotation());
    EXPECT_EQ(left->Position(), Vector3(-1, 0, 0));
    hands.SetAttachments(nullptr);
    world.RunFrames(2);
    EXPECT_EQ(right->LocalPosition(), Vector3(1, 0, 0));
    EXPECT_EQ(right->LocalRotation(), Quaternion::Identity);
}

TEST(PoseTransfer, AllowsForBonesThatStandDifferentlyAtRest) {
    TestWorld world;
    auto& from = GameObject::Create("from").GetTransform();
    auto& to = GameObject::Create("to").GetTransform();
    to.SetRotation(Quaternion::Euler({0, 0, 90}));
    auto& transfer = GameObject::Create("tool").AddComponent<PoseTransfer>();
    transfer.bones = {{from, to, {}, {}}};
    transfer.CaptureReferencePose();
    from.SetRotation(Quaternion::Euler({0, 50, 0}));
    transfer._transferPose = true;
    world.RunFrames(1);
    EXPECT_LT(Quaternion::Angle(to.Rotation(), Quaternion::Euler({0, 50, 0}) * Quaternion::Euler({0, 0, 90})), 0.1f);
    EXPECT_FALSE(transfer._transferPose);
}

TEST(MoveRB, ShuttlesBetweenItsPoints) {
    TestWorld world;
    auto& rail = GameObject::Create("rail");
    rail.GetTransform().SetPosition({0, 1, 0});
    auto& lift = GameObject::Create("lift", &rail.GetTransform());
    auto& move = lift.AddComponent<MoveRB>();
    move.EndPosition = {0, 10, 0};
    world.RunSeconds(0.5);
    rail.GetTransform().SetPosition({50, 1, 0});
    EXPECT_NEAR(lift.GetTransform().Position().y, 6, 0.3);
    world.RunSeconds(20);
    EXPECT_NEAR(lift.GetTransform().Position().x, 0, 1e-3) << "its points stay in the world";
}

TEST(FBmnager, ReportsTheOpeningAndStopsTheGameWhileItIsCovered) {
    TestWorld world;
    Social& social = Platform().social;
    social.initError = "no account";
    GameObject::Create("social").AddComponent<FBmnager>();
    world.RunFrames(2);
    EXPECT_EQ(social.activations, 0);
    EXPECT_TRUE(world.Logged(LogKind::Info, "Failed to Initialize the social SDK"));
    social.initError.clear();
    for (int opened = 1; opened <= 2; ++opened) {
        GameObject::Create("social").AddComponent<FBmnager>();
        world.RunFrames(2);
        EXPECT_EQ(social.activations, opened);
    }
    social.ShowGame(false);
    EXPECT_EQ(world.Time().Scale(), 0);
    social.ShowGame(true);
    EXPECT_EQ(world.Time().Scale(), 1);
}

TEST(Incinerator, RunsItsBeltIntoTheFire) {
    TestWorld world;
    const GameObject* original =
        Resources().Load<GameObject>(TemplatePath(ChapterType::Traps, GameObjectType::Incinerator));
    ASSERT_TRUE(original);
    GameObject& oven = Instantiate(*original, Vector3::Zero, Quaternion::Identity);
    GameObject& other = Instantiate(*original, Vector3::Zero, Quaternion::Identity);
    other.GetComponent<Incinerator>()->offsetSpeed = 0;
    world.RunSeconds(1);
    const auto offset = [](const GameObject& each) {
        return each.GetTransform().Find("Belt")->GetComponent<MeshRenderer>()->materials[0]->textureOffset.y;
    };
    EXPECT_NEAR(offset(oven), 0.4f, 0.02f);
    EXPECT_EQ(offset(other), 0) << "each has a belt of its own";
}

TEST(SimpleCameraController, SeesWiderWhileTheCraftIsBoosted) {
    TestWorld world;
    auto& hub = GameObject::Create("controls").AddComponent<FlyGameController>();
    auto& craft = GameObject::Create("craft").AddComponent<FlyController>();
    auto& eyes = GameObject::Create("eyes");
    auto& camera = eyes.AddComponent<Camera>();
    camera.fieldOfView = 60;
    eyes.AddComponent<CameraRig>();
    auto& view = eyes.AddComponent<SimpleCameraController>([&](auto& made) { made.camera = camera; });
    view.flyController = craft;
    hub.nitro = true;
    world.RunFrames(3);
    EXPECT_EQ(camera.fieldOfView, 60) << "it follows nothing yet";
    view.UpdateCamPosInstantly(craft.transform, craft.transform, {}, {});
    world.RunFrames(1, 0.05);
    EXPECT_FLOAT_EQ(camera.fieldOfView, 69) << "half the way to 78";
    hub.nitro = false;
    world.RunFrames(1, 0.1);
    EXPECT_FLOAT_EQ(camera.fieldOfView, 60);
    hub.nitro = true;
    craft.isAbleToNitro = false;
    world.RunFrames(1, 0.1);
    EXPECT_FLOAT_EQ(camera.fieldOfView, 60) << "the craft has no boost";
}

TEST(DeathObject, LiesThereInTheSkinOfItsPlayer) {
    TestWorld world;
    auto& body = GameObject::Create("body");
    auto& death = body.AddComponent<DeathObject>();
    for (const int id : {3, 7}) {
        auto& skin = GameObject::Create("skin", &body.GetTransform());
        skin.AddComponent<SkinIdHolder>().skinId = id;
    }
    death.SetSkin(7);
    EXPECT_FALSE(body.GetTransform().Child(0).gameObject.ActiveSelf());
    EXPECT_TRUE(body.GetTransform().Child(1).gameObject.ActiveSelf());
    auto& loader = GameObject::Create("model", &body.GetTransform()).AddComponent<SkinManagement::LoadCharacterSkin>();
    TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
    death.SetSkin(3);
    EXPECT_EQ(loader.SelectedSkin(), 3);
    EXPECT_TRUE(loader.BlockDetahObject);
}

TEST(AllySetup, MakesAnAllyAfterAFinishedOne) {
    TestWorld world;
    const auto below = [](const char* name, GameObject& parent) -> GameObject& {
        return GameObject::Create(name, &parent.GetTransform());
    };
    auto& finished = GameObject::Create("finished");
    finished.SetLayer(Layer::Enemy);
    finished.AddComponent<BoxCollider>().SetSize({1, 4, 1});
    auto& bones = below("Armature", finished);
    below("FireFx", below("Bone", bones));
    below("RopePoint", bones);
    below("FX_Electricity_Red", bones);
    auto& model = GameObject::Create("model");
    auto& unnamed = below("\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD", model);
    below("Bone", unnamed);
    auto& loose = below("Bone.001", unnamed);
    auto& setup = GameObject::Create("tool").AddComponent<Code::Logic::Helpers::AllySetup>();
    setup._reference = finished;
    setup._target = model;
    setup._setup = true;
    world.RunFrames(2);
    EXPECT_EQ(model.Layer(), Layer::Enemy);
    EXPECT_EQ(model.GetComponents<BoxCollider>().size(), 1u) << "it works once";
    EXPECT_EQ(model.GetComponent<BoxCollider>()->Size(), Vector3(1, 4, 1));
    for (const char* path : {"Armature/Bone/FireFx", "Armature/RopePoint", "Armature/FX_Electricity_Red"})
        EXPECT_TRUE(model.GetTransform().Find(path)) << path;
    EXPECT_EQ(model.GetTransform().Find("Armature/Bone/Bone.001"), &loose.GetTransform());
    EXPECT_FALSE(loose.ActiveSelf());
}

TEST(SO_Setup, WritesATabFromItsItems) {
    TestWorld world;
    auto& page = GameObject::Create("page");
    for (const char* name : {"Piano", "Hidden", "Crate"}) {
        auto& item = GameObject::Create(name, &page.GetTransform());
        item.SetActive(false);
        auto& button = item.AddComponent<ChooseButton>();
        button.gameObjectType = EnumFromName<game::GameObjectType>("Cube").value();
        button.rewardsToOpen = 2;
        if (item.name != "Hidden") item.SetActive(true);
    }
    auto& setup = page.AddComponent<SO_Setup>();
    setup.KelvaryPanelTabConfig = std::make_shared<KelvaryPanelTabConfig>();
    setup.KelvaryPanelTabConfig->ItemsData.resize(5);
    setup.ButtonsContainer = page.GetTransform();
    setup.Setup = true;
    world.RunFrames(1);
    const auto& items = setup.KelvaryPanelTabConfig->ItemsData;
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[0].Name + items[1].Name, "PianoCrate");
    EXPECT_EQ(items[1].GameObjectType, GameObjectType::Cube);
}

TEST(Utilities, ListTheMembersOfAnEnumeration) {
    enum class Fruit { Pear = 7, Apple = 2, Plum = 999 };
    EXPECT_EQ(Utilities::GetEnumValues<Fruit>(), (std::vector{Fruit::Apple, Fruit::Pear, Fruit::Plum}));
    enum class Narrow : uint8_t { First, Last = 255 };
    EXPECT_EQ(Utilities::GetEnumValues<Narrow>(), (std::vector{Narrow::First, Narrow::Last}));

    EXPECT_EQ(NameOf(Fruit::Plum), "Plum");
    EXPECT_EQ(NameOf(Fruit(8)), "");
    EXPECT_EQ(EnumFromName<Fruit>("Pear"), Fruit::Pear);
    EXPECT_EQ(EnumFromName<Fruit>("pear"), std::nullopt);
    EXPECT_EQ(EnumFromName<Fruit>("pear", true), Fruit::Pear);
}

}  // namespace
}  // namespace game
