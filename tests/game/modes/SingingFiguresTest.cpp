#include <gtest/gtest.h>

#include <map>
#include <set>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "content/SaveManager.h"
#include "content/Spawner.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Scenes.h"
#include "engine/physics/BoxCollider.h"
#include "game/catalogue/BuilderScene.h"
#include "game/online/BuildersRoom.h"
#include "modes/party/RoviroSpotsContainer.h"
#include "online/play/ToolGunOnline.h"
#include "player/EraseMapButton.h"
#include "scene/RoviroModel.h"
#include "weapons/ToolGun.h"

namespace game {
namespace {

using namespace Code::Logic::DedevuzMod;
using Ombrevo::Kestrune::WeaponType;

// Two spots for good voices and one for evil ones. They are as far from the middle as the gravity gun holds a figure
// that it took from six metres away.
constexpr struct {
    RoviroType kind;
    int number;
    Vector3 place;
} spots[] = {
    {RoviroType::Good, 1, {4.3f, 0, 4.3f}}, {RoviroType::Good, 2, {-4.3f, 0, 4.3f}}, {RoviroType::Evil, 1, {6, 0, 0}}};

void BuildSpots(Vector3 middle = {}) {
    auto& all = GameObject::Create("Spots").AddComponent<RoviroSpotsContainer>();
    int view = 600;
    for (const auto& each : spots) {
        GameObject& object = GameObject::Create("Spot");
        object.SetLayer(Layer::IgnoreRaycast);
        object.GetTransform().SetPosition(middle + each.place);
        object.AddComponent<BoxCollider>([](BoxCollider& box) {
            box.SetTrigger(true);
            box.SetCenter({0, 1.5f, 0});
            box.SetSize({2, 3, 2});
        });
        object.AddComponent<NetworkView>([&](NetworkView& made) { made.SetId(++view); });
        all._roviroSpots.emplace_back(object.AddComponent<RoviroSpot>([&](RoviroSpot& spot) {
            spot._dedevuzType = each.kind;
            spot._number = each.number;
            spot._roviroPoint = object.GetTransform();
        }));
    }
}

bool Sings(const Roviro& figure) {
    const auto* music = figure._musicSource->GetComponent<AudioSource>();
    return figure.PlacedOnSpot && music->gameObject.ActiveInHierarchy() && music->IsPlaying() &&
           !figure.gameObject.ActiveSelf();
}

class StageScene : public BuilderScene {
public:
    StageScene() { BuildSpots(); }
    Roviro& PutFigure(GameObjectType type, Vector3 place = {0, 0.05f, 6}) {
        return *Put(type, place).GetComponent<Roviro>();
    }
    RoviroSpot& Spot(int index) { return *RoviroSpotsContainer::Instance()->_roviroSpots[index]; }
    void Take(const Transform& thing) {
        LookAt(thing.Position() + Vector3::Up * 0.8f);
        Hold(true);
    }
    void CarryTo(int index) {
        LookAt(spots[index].place + Vector3::Up);
        RunSeconds(1);
    }
    void Place(Roviro& figure, int index) {
        Take(figure.transform);
        CarryTo(index);
        Hold(false);
        RunSeconds(0.3);
    }
};

TEST(SingingFigures, AllVoicesHaveTheSameBarsAndOneModelEach) {
    StageScene scene;
    std::map<RoviroType, int> kinds;
    std::set<std::string> voices;
    for (int type = 0; type < 1000; ++type) {
        if (!MusicFigure::Find(GameObjectType(type))) continue;
        SCOPED_TRACE(std::string(NameOf(GameObjectType(type))));
        const auto* figure = scene.Template(GameObjectType(type))->GetComponent<Roviro>();
        ASSERT_TRUE(figure);
        ++kinds[figure->Type()];
        const AudioClipRef voice = figure->_musicSource->GetComponent<AudioSource>()->clip;
        EXPECT_FLOAT_EQ(voice->Length(), 8);
        EXPECT_TRUE(voices.insert(voice->name).second) << voice->name;
    }
    EXPECT_EQ(kinds[RoviroType::Good], 10);
    EXPECT_EQ(kinds[RoviroType::Evil], 8);
}

TEST(SingingFigures, SingWhereTheyAreSetDownUntilTheyAreTakenAgain) {
    StageScene scene;
    Roviro& figure = scene.PutFigure(GameObjectType::DedevuzGray);
    scene.Take(figure.transform);
    ASSERT_TRUE(figure.ControlledByGravityGun());
    scene.CarryTo(2);
    EXPECT_TRUE(scene.Spot(2).Empty()) << "that is for evil voices";
    scene.CarryTo(0);
    EXPECT_EQ(scene.Spot(0).Roviro(), &figure);
    EXPECT_FALSE(figure.PlacedOnSpot);
    EXPECT_LT(Vector3::Distance(figure._model->GetTransform().Position(), spots[0].place), 0.01f);
    scene.CarryTo(1);
    EXPECT_TRUE(scene.Spot(0).Empty());
    EXPECT_EQ(scene.Spot(1).Roviro(), &figure);
    scene.Hold(false);
    scene.RunSeconds(0.5);
    EXPECT_TRUE(Sings(figure));
    EXPECT_EQ(std::ranges::count(ActorsController::Instance()->CombatActors, figure.Actor()), 0);

    // A figure that stands on the spot already only has to be picked up for a moment.
    Roviro& near = scene.PutFigure(GameObjectType::DedevuzOrange, spots[0].place);
    EXPECT_TRUE(scene.Spot(0).Empty());
    scene.Take(near.transform);
    scene.RunSeconds(0.2);
    scene.Hold(false);
    scene.RunSeconds(0.5);
    EXPECT_TRUE(Sings(near));

    // The spot has no room for a second figure.
    Roviro& late = scene.PutFigure(GameObjectType::DedevuzGold);
    scene.Place(late, 1);
    EXPECT_FALSE(late.EnteredPreviewSpot);
    Destroy(late.gameObject);
    scene.RunSeconds(0.2);

    scene.Take(figure._model->GetTransform());
    EXPECT_TRUE(figure.ControlledByGravityGun());
    EXPECT_FALSE(figure.PlacedOnSpot);
    scene.LookAt({0, 1, 6});
    scene.RunSeconds(2);
    EXPECT_TRUE(scene.Spot(1).Empty());
    scene.Hold(false);
    scene.RunSeconds(2);
    EXPECT_LT(figure._model->GetTransform().LocalPosition().Length(), 0.01f);
    EXPECT_TRUE(figure.gameObject.ActiveInHierarchy());
    EXPECT_EQ(std::ranges::count(ActorsController::Instance()->CombatActors, figure.Actor()), 1);
    EXPECT_LT(Vector3::Angle(figure._model->GetTransform().Up(), Vector3::Up), 5);
}

TEST(SingingFigures, DoNotBurnForEverAfterwards) {
    StageScene scene;
    Roviro& figure = scene.PutFigure(GameObjectType::DedevuzPink);
    ActorFire& fire = figure.Actor()->fire;
    scene.RunSeconds(1.5);  // a figure that was just placed can't burn
    fire.Burn(Flammable::Touches);
    ASSERT_TRUE(fire.burned);
    scene.Place(figure, 0);
    ASSERT_TRUE(Sings(figure));
    scene.Take(figure._model->GetTransform());
    scene.LookAt({0, 1, 6});
    scene.RunSeconds(1);
    EXPECT_FALSE(fire.burned || figure.Actor()->fireFx->ActiveSelf());
}

TEST(SingingFigures, CanNotBeTiedToAnything) {
    StageScene scene;
    Roviro& figure = scene.PutFigure(GameObjectType::DedevuzGray);
    scene.Place(figure, 0);
    ASSERT_TRUE(Sings(figure));
    auto& tool = dynamic_cast<ToolGun&>(scene.PlayerScene::Take(WeaponType::ToolGun));
    scene.LookAt(figure._model->GetTransform().Position() + Vector3::Up * 0.8f);
    for (const Syringe syringe : {Syringe::Rope, Syringe::Rod, Syringe::Rail}) {
        tool.SetSyringe(syringe, nullptr);
        tool.Fire();
        EXPECT_FALSE(tool.currentRope || tool.currentRail) << NameOf(syringe);
    }
}

TEST(SingingFigures, LeaveNoGhostHoweverTheyGo) {
    const std::pair<const char*, std::function<void(StageScene&, Roviro&)>> ways[] = {
        {"the remover",
         [](StageScene& scene, Roviro& figure) {
             auto& tool = dynamic_cast<ToolGun&>(scene.PlayerScene::Take(WeaponType::ToolGun));
             tool.SetSyringe(Syringe::Remover, nullptr);
             scene.LookAt(figure._model->GetTransform().Position() + Vector3::Up * 0.8f);
             tool.Fire();
         }},
        {"the eraser", [](StageScene&, Roviro&) { FindComponent<EraseMapButton>(true)->EraseInstant(); }},
        {"itself", [](StageScene&, Roviro& figure) { Destroy(figure.gameObject); }},
    };
    for (const auto& [name, remove] : ways) {
        SCOPED_TRACE(name);
        StageScene scene;
        const Ref<Roviro> figure(scene.PutFigure(GameObjectType::DedevuzEvilRed));
        scene.Place(*figure, 2);
        ASSERT_TRUE(Sings(*figure));
        const Ref<GameObject> model = figure->_model;
        remove(scene, *figure);
        scene.RunSeconds(1);
        EXPECT_FALSE(figure);
        EXPECT_FALSE(model);
        EXPECT_TRUE(scene.Spot(2).Empty());
    }
    // A figure that dies while it is held over a spot falls down, and leaves the spot empty.
    StageScene scene;
    Roviro& figure = scene.PutFigure(GameObjectType::DedevuzSky);
    scene.Take(figure.transform);
    scene.CarryTo(0);
    ASSERT_TRUE(figure.EnteredPreviewSpot);
    figure.Actor()->Die();
    scene.RunSeconds(1);
    EXPECT_TRUE(scene.Spot(0).Empty());
    EXPECT_TRUE(figure._model->GetTransform().IsChildOf(figure.transform));
}

TEST(SingingFigures, SingAgainOnASavedMapAndCanBeTakenThere) {
    SaveData saved;
    {
        StageScene scene;
        Roviro& figure = scene.PutFigure(GameObjectType::DedevuzPink);
        scene.Place(figure, 1);
        ASSERT_TRUE(Sings(figure));
        scene.PutFigure(GameObjectType::DedevuzRed);
        saved = SaveManager::Instance()->TakeRecord();
    }
    StageScene scene;
    GameObjectManager::Instance()->allLoaded = true;
    Spawner& spawner = *FindComponent<Spawner>(true);
    spawner.StartRoutine(spawner.SpawnObjects(PlainJson::Read<SaveData>(PlainJson::Write(saved)).value_or(SaveData())));
    scene.RunSeconds(6);
    ASSERT_EQ(FindComponents<Roviro>(true).size(), 2u);
    Roviro* figure = scene.Spot(1).Roviro();
    ASSERT_TRUE(figure);
    EXPECT_TRUE(Sings(*figure));
    EXPECT_TRUE(scene.Spot(0).Empty());
    scene.Take(figure->_model->GetTransform());
    scene.LookAt({0, 1, -6});
    scene.RunSeconds(1);
    scene.Hold(false);
    scene.RunSeconds(2);
    EXPECT_FALSE(figure->EnteredPreviewSpot);
    EXPECT_EQ(std::ranges::count(ActorsController::Instance()->CombatActors, figure->Actor()), 1);
    figure->Actor()->fire.Burn(Flammable::Touches);
    EXPECT_TRUE(figure->Actor()->fire.burned);
}

TEST(SingingFigures, HaveAStageWithSpotsForAllOfThem) {
    TestWorld world;
    GetScenes().LoadNow("SprankMod");
    const auto& stage = *RoviroSpotsContainer::Instance();
    std::set<int> views;
    for (const auto& spot : stage.RoviroSpots()) views.insert(spot->GetComponent<NetworkView>()->Id());
    EXPECT_EQ(views.size(), 18u);
    EXPECT_LT(*views.rbegin(), 1000);
    for (int number = 1; number <= 10; ++number) EXPECT_TRUE(stage.GetRoviroSpot(number, RoviroType::Good));
    for (int number = 1; number <= 8; ++number) EXPECT_TRUE(stage.GetRoviroSpot(number, RoviroType::Evil));
    EXPECT_FALSE(stage.GetRoviroSpot(9, RoviroType::Evil));
}

// --- In a room ---

// The spots belong to the scene, which is loaded before a player receives messages of the room.
bool isStage = false;
const Vector3 middle{3, 0, 0};  // where player 1 stands
const SceneBuilder stage("MainGameplay_Online", 999, "Spots", [](Scene&) {
    if (isStage) BuildSpots(middle);
});
struct StageIsSet {
    StageIsSet() { isStage = true; }
    ~StageIsSet() { isStage = false; }
};

class StageRoom : StageIsSet, public BuildersRoom {
public:
    explicit StageRoom(int players) : BuildersRoom(players, GameMode::SprankMode) {}
    Roviro* Figure(int player, int view) {
        auto* thing = Thing(player, view);
        return thing ? thing->GetComponent<Roviro>() : nullptr;
    }
    // Number of devices on which the figure sings on this spot.
    int Hearing(int view, int index) {
        int devices = 0;
        for (int player = 0; player < Players(); ++player) {
            auto as = As(player);
            const Roviro* figure = Figure(player, view);
            devices +=
                figure && Sings(*figure) && RoviroSpotsContainer::Instance()->_roviroSpots[index]->Roviro() == figure;
        }
        return devices;
    }
};

TEST(SingingFigures, InARoomEverybodyHearsThemAlsoBehindASlowLineAndWhoComesLate) {
    StageRoom room(2);
    for (const int slow : {0, 1}) {
        SCOPED_TRACE(slow);
        room.SetLine(slow, 0.15, 0.01, 0.05);
        room.SetLine(1 - slow, 0, 0, 0);
        const int view = room.Place(1, GameObjectType::DedevuzGold, middle + Vector3(0, 0, 6));
        ASSERT_NE(view, 0);
        room.RunSeconds(1.5);
        room.LookAt(1, room.PlaceOf(1, view) + Vector3::Up * 0.8f);
        room.Hold(1, true);
        ASSERT_TRUE(room.Gun(1).interactableGravyObject);
        room.LookAt(1, middle + spots[0].place + Vector3::Up);
        room.RunSeconds(1.5);
        for (int player : {0, 1}) EXPECT_TRUE(room.Figure(player, view)->EnteredPreviewSpot) << player;
        room.Hold(1, false);
        room.RunSeconds(1);
        EXPECT_EQ(room.Hearing(view, 0), 2);

        // Another player takes the figure, and it is silent for all.
        room.LookAt(0, middle + spots[0].place + Vector3::Up * 0.8f);
        room.Hold(0, true);
        room.RunSeconds(1);
        EXPECT_TRUE(room.Gun(0).interactableGravyObject);
        for (int player : {0, 1}) EXPECT_FALSE(room.Figure(player, view)->PlacedOnSpot) << player;
        room.Hold(0, false);
        room.RunSeconds(1.5);
        EXPECT_EQ(room.Hearing(view, 0), 2);
        if (slow == 0) {
            auto as = room.As(0);
            Realtime().DestroyForAll(room.Figure(0, view)->transform.Root().gameObject);
            room.RunSeconds(1);
            continue;
        }
        const int late = room.ComeLate();
        room.RunSeconds(4);
        EXPECT_EQ(room.Hearing(view, 0), 3);
        // Ignored, as only the figure's controller may say what it does.
        {
            auto as = room.As(late);
            ViewOf(room.Figure(late, view)->gameObject)
                ->Call("SendRpcToChildWithoutParams", Target::Others, std::string("OnRemovedFromSpot"));
            RoviroSpotsContainer::Instance()->_roviroSpots[0]->GetComponent<NetworkView>()->Call(
                "ExitPreviewModeOnline", Target::Others, view);
        }
        room.RunSeconds(1);
        EXPECT_EQ(room.Hearing(view, 0), 3);

        // Any player may remove the figure with the tool gun, as he may remove other things.
        room.Take(late, HandTool::ToolGun);
        room.LookAt(late, middle + spots[0].place + Vector3::Up * 0.8f);
        {
            auto as = room.As(late);
            auto* tool = room.Own(late).GetComponentInChildren<ToolGunOnline>(true);
            tool->SetSyringe(Syringe::Remover, nullptr);
            tool->OnFireDown();
        }
        room.RunSeconds(2);
        for (int player = 0; player < room.Players(); ++player) {
            auto as = room.As(player);
            EXPECT_TRUE(FindComponents<RoviroModel>(true).empty()) << player;
            EXPECT_TRUE(RoviroSpotsContainer::Instance()->_roviroSpots[0]->Empty()) << player;
        }
    }
}

// The host's messages about the spot and the owner's message about the figure cross on their ways.
TEST(SingingFigures, SingForAllIfTheySwayedOutOfTheSpotWhenTheyWereLetGo) {
    StageRoom room(2);
    const int view = room.Place(1, GameObjectType::DedevuzSky, middle + spots[0].place);
    room.RunSeconds(1);
    room.LookAt(1, middle + spots[0].place + Vector3::Up * 0.8f);
    room.Hold(1, true);
    room.RunSeconds(1);
    ASSERT_TRUE(room.Figure(1, view)->EnteredPreviewSpot);
    room.SetLine(1, 0.5);
    const auto hear = [&](auto message, int id) {
        auto as = room.As(1);
        ((*RoviroSpotsContainer::Instance()->_roviroSpots[0]).*message)(id);
    };
    room.Hold(1, false);
    hear(&RoviroSpot::ExitPreviewModeOnline, view);
    room.RunSeconds(1.5);
    hear(&RoviroSpot::EnterPreviewModeOnline, view);
    room.RunSeconds(2);
    EXPECT_EQ(room.Hearing(view, 0), 2);
}

TEST(SingingFigures, WhoComesLateCanSetFireToThemAgain) {
    StageRoom room(2);
    const int view = room.Place(1, GameObjectType::DedevuzGold, middle + Vector3(0, 0, 6));
    room.RunSeconds(2);  // a figure that was just placed can't burn
    const auto take = [&](Vector3 from, Vector3 to) {
        room.LookAt(1, from + Vector3::Up * 0.8f);
        room.Hold(1, true);
        room.LookAt(1, to + Vector3::Up);
        room.RunSeconds(1.5);
        room.Hold(1, false);
        room.RunSeconds(1);
    };
    {
        auto as = room.As(1);
        room.Figure(1, view)->Actor()->fire.Burn(Flammable::Touches);
    }
    take(room.PlaceOf(1, view), middle + spots[0].place);
    ASSERT_EQ(room.Hearing(view, 0), 2);
    take(middle + spots[0].place, middle + Vector3(0, 0, 6));
    const int late = room.ComeLate();
    room.RunSeconds(1);
    EXPECT_FALSE(room.Figure(late, view)->PlacedOnSpot);
    EXPECT_FALSE(room.Figure(late, view)->Actor()->fire.burned);
}

TEST(SingingFigures, GoOnWhenTheHostLeaves) {
    StageRoom room(3);
    const int view = room.Place(1, GameObjectType::DedevuzSky, middle + spots[0].place);
    ASSERT_NE(view, 0);
    room.RunSeconds(1);
    const auto touch = [&](int player) {
        room.LookAt(player, middle + spots[0].place + Vector3::Up * 0.8f);
        room.Hold(player, true);
        ASSERT_TRUE(room.Gun(player).interactableGravyObject);
    };
    touch(1);
    room.Hold(1, false);
    room.RunSeconds(1);
    ASSERT_EQ(room.Hearing(view, 0), 3);
    {
        auto as = room.As(0);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(3);
    const auto sings = [&](int index) {
        for (const int player : {1, 2}) {
            auto as = room.As(player);
            const Roviro* figure = room.Figure(player, view);
            if (!figure || !Sings(*figure) ||
                figure->RoviroSpot != RoviroSpotsContainer::Instance()->_roviroSpots[index])
                return false;
        }
        return true;
    };
    EXPECT_TRUE(sings(0));
    const auto carry = [&](Vector3 place) {
        room.LookAt(1, place);
        room.RunSeconds(1.5);
        room.Hold(1, false);
        room.RunSeconds(1);
    };
    touch(1);
    carry(middle + spots[1].place + Vector3::Up);
    EXPECT_TRUE(sings(1));

    room.LookAt(1, middle + spots[1].place + Vector3::Up * 0.8f);
    room.Hold(1, true);
    carry(middle + Vector3(0, 1, 6));
    for (const int player : {1, 2}) {
        auto as = room.As(player);
        EXPECT_TRUE(RoviroSpotsContainer::Instance()->_roviroSpots[1]->Empty()) << player;
    }
}

}  // namespace
}  // namespace game
