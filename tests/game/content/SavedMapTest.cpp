#include <gtest/gtest.h>

#include <map>
#include <set>
#include <stdexcept>
#include <utility>

#include "actors/CombatActorBase.h"
#include "actors/kinds/CompositeCharacter.h"
#include "boot/LoadingTxt.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/GluedPart.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/KelvaryBuilder.h"
#include "content/ObjectRestorer.h"
#include "content/SaveManager.h"
#include "content/SaveObject.h"
#include "content/SavePresetsManager.h"
#include "content/SavedLines.h"
#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/data/Base64.h"
#include "engine/data/Resources.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/world/OpenMap.h"
#include "player/Character.h"
#include "player/EraseMapButton.h"
#include "player/ShootButton.h"
#include "player/ViewController.h"
#include "support/TestWorld.h"
#include "vehicles/CarController.h"
#include "vehicles/kit/Trailer.h"
#include "vehicles/train/TheTrain_Train.h"
#include "weapons/BalloonGun.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"
#include "weapons/SprayPaint.h"
#include "weapons/StickyRocket.h"
#include "weapons/Weld.h"
#include "world/Balloon.h"
#include "world/BuildingComponent.h"
#include "world/Lift.h"
#include "world/LooseThing.h"
#include "world/MapScenes.h"
#include "world/Mine.h"
#include "world/ToolMarks.h"

namespace game {
namespace {

using enum GameObjectType;
using Ombrevo::Kestrune::Character;

// The game of one player, who starts it again and again with the same files.
class StartedGame : public TestWorld {
public:
    const Vector3 start;  // where the player stands, on the ground
    SaveManager& saves;

    explicit StartedGame(const Files::Path& folder, const std::string& map = "Flatgrass")
        : TestWorld(folder), start(Begin(map)), saves(*SaveManager::Instance()) {}

    InteractableGravyObject& Put(GameObjectType type, Vector3 place, Quaternion turn = Quaternion::Identity) {
        GameObjectManager& registry = *GameObjectManager::Instance();
        const Task<GameObject*> load = registry.ConvertEnumToPrefab(type);
        RunUntil([&] { return load.IsDone(); });
        const Task<GameObject*> made =
            registry.SpawnNewObject(Ref<GameObject>(load.Result()), start + place, turn, false, false);
        return *made.Result()->GetComponent<InteractableGravyObject>();
    }
    // Opens a saved map; false if that takes too long.
    bool Load(const SaveData& saved) {
        saves.StartRoutine(saves.LoadSavedContent(saved));
        RunFrames(2);
        return RunUntil([] { return !*SaveManager::isLoading; }, 20);
    }
    MyRope& Tie(InteractableGravyObject& first, InteractableGravyObject& second) {
        auto* rope = Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
        rope->SetStartPoint(HitOn(first));
        EXPECT_TRUE(rope->SetEndPoint(HitOn(second)));
        return *rope;
    }
    void Join(InteractableGravyObject& first, InteractableGravyObject& second) {
        auto* rail = Instantiate(*GameObjectManager::Instance()->railPrefab).GetComponent<Rail>();
        EXPECT_TRUE(rail->TrySetFirstPoint(HitOn(first)) && rail->TrySetSecondPoint(HitOn(second)));
    }
    static InteractableGravyObject* Find(GameObjectType type) {
        for (const auto& marker : *SaveManager::objectsToSave)
            if (marker && marker->gameObjectType == type) return marker->GetComponent<InteractableGravyObject>();
        return nullptr;
    }

private:
    Vector3 Begin(const std::string& map) {
        OpenMap(map);
        RunRealSeconds(3);
        return Character::Instance()->transform.Position();
    }
    static MyRope::Hit HitOn(InteractableGravyObject& thing) {
        MyRope::Hit hit(thing.transform, thing.transform.Position());
        hit.rigidbody = thing.rb;
        return hit;
    }
};

TEST(SavedMap, GoesOnAfterARestart) {
    TemporaryFolder folder;
    SavedCharacter monster;
    monster.configurations = {{0, 1}, {1, 2}};
    monster.modType = CompositeToilet;
    Vector3 crane, fridge, man, bedPlace, bedScale;
    {
        StartedGame game(folder.path);
        // A fridge hangs on a rope from a fixed container, and a person from another fixed thing.
        const auto fix = [&](GameObjectType type, Vector3 place) -> InteractableGravyObject& {
            auto& thing = game.Put(type, place);
            thing.SetRbKinematic(true);
            thing.fixKinematic = true;
            return thing;
        };
        game.Tie(fix(Container, {0, 9, 12}), game.Put(Fridge, {0, 5, 12}));
        game.Tie(fix(Bobine, {12, 9, 12}), game.Put(CameraMan, {12, 4, 12}));
        auto& chair = game.Put(Chair, {-6, 0, 10});
        auto& table = game.Put(Table, {-6, 0, 12});
        game.Join(chair, table);
        auto& car = game.Put(PlatformCar, {6, 0.5f, 10});
        for (int i = 0; i < 4; ++i) car.ChangeScale(true);
        game.RunSeconds(1);
        const Ref<Transform> bed(game.Put(Bed, {6, 3, 10}).transform);
        GameObjectManager::ConnectPropsToPlatform(*car.MyCarController, bed->gameObject);
        bedPlace = bed->LocalPosition();
        bedScale = bed->LocalScale();
        CompositeCharacter::Build(*game.Put(CompositeToilet, {-10, 0, 16}).combatActor, monster);
        game.Put(BaseFloor, {-14, 0, 6});
        game.Put(SpeakerMan, {3, 0, 5});
        DrawingData stroke;
        stroke.Points = {game.start, game.start + Vector3::Up};
        stroke.ViewDirection = Vector3::Forward;
        stroke.ColorHtml = "FF8000";
        FindComponent<SprayPaint>(true)->SurfaceDrawing().LoadDrawings({stroke});
        game.RunSeconds(4);
        BalloonGun::SetUpBallon(game.Find(SpeakerMan)->transform, game.Find(SpeakerMan)->transform.Position());
        game.RunSeconds(0.1);
        crane = game.Find(Container)->transform.Position();
        fridge = game.Find(Fridge)->transform.Position();
        man = game.Find(CameraMan)->rootBone->Position();
        EXPECT_GT(man.y, game.start.y + 3) << "he hangs in the air";
        game.saves.nameInputField->SetText("My town");
        game.saves.SaveData(false);
        game.RunUntil([&] { return Files::Exists(folder.path / "Saves/My town.json"); });
    }
    StartedGame game(folder.path);
    SavePresetsManager& screen = *FindComponent<SavePresetsManager>(true);
    screen.Open(true);
    ASSERT_TRUE(game.RunUntil([&] { return screen.presets.size() == 1; }));
    EXPECT_EQ(screen.selectedPresset->loadedData.presetName, "My town");
    screen.ClickLoad();
    game.RunFrames(2);
    ASSERT_TRUE(*SaveManager::isLoading);
    ASSERT_TRUE(game.RunUntil([] { return !*SaveManager::isLoading; }, 20));
    game.RunSeconds(3);
    for (auto type :
         {Container, Fridge, Bobine, CameraMan, Chair, Table, PlatformCar, CompositeToilet, BaseFloor, SpeakerMan})
        ASSERT_TRUE(game.Find(type)) << NameOf(type);
    const auto& hangingFridge = *game.Find(Fridge);
    const auto& hangingMan = *game.Find(CameraMan);
    EXPECT_LT(Vector3::Distance(game.Find(Container)->transform.Position(), crane), 0.1f);
    EXPECT_LT(Vector3::Distance(hangingFridge.transform.Position(), fridge), 0.5f);
    EXPECT_EQ(hangingFridge.ropes.size(), 1u);
    EXPECT_LT(Vector3::Distance(hangingMan.rootBone->Position(), man), 1);
    EXPECT_EQ(hangingMan.ropes.size(), 1u);
    EXPECT_TRUE(game.Find(Chair)->rail);
    EXPECT_EQ(game.Find(PlatformCar)->GetComponentsInChildren<GluedPart>().size(), 1u);
    const Transform* bed = game.Find(PlatformCar)->transform.FindChildByName("Bed(Clone)");
    ASSERT_TRUE(bed);
    EXPECT_LT(Vector3::Distance(bed->LocalPosition(), bedPlace), 0.05f);
    EXPECT_LT(Vector3::Distance(bed->LocalScale(), bedScale), 0.02f);
    EXPECT_TRUE(game.Find(BaseFloor)->buildingComponent->buildingInstalled);
    EXPECT_EQ(game.Find(SpeakerMan)->baloons.size(), 1u);
    const auto* parts = game.Find(CompositeToilet)->GetComponentInChildren<CompositeCharacter>(true);
    ASSERT_TRUE(parts);
    EXPECT_EQ(parts->savedCharacter.configurations.size(), 2u);
    EXPECT_EQ(FindComponent<SprayPaint>(true)->SurfaceDrawing().GetDrawingsData().size(), 1u);
}

// Names of the things that each rope, rod, rail and weld holds together.
std::vector<std::string> HeldByLines() {
    std::vector<std::string> lines;
    const auto add = [&](const Ref<Transform>& first, const Ref<Transform>& second) {
        lines.emplace_back();
        for (const Ref<Transform>& end : {first, second}) {
            const auto* thing = end ? end->GetComponentInParent<SaveObject>(true) : nullptr;
            lines.back() += thing ? std::string(NameOf(thing->gameObjectType)) + ' ' : end ? "ground " : "nothing ";
        }
    };
    for (const auto& marker : *SaveManager::ropesToSave)
        if (const auto* rope = marker ? marker->GetComponent<MyRope>() : nullptr)
            add(rope->firstHit.transform, rope->secondHit.transform);
    for (const auto& marker : *SaveManager::railsToSave)
        if (const auto* rail = marker ? marker->GetComponent<Rail>() : nullptr) add(rail->points[0], rail->points[1]);
    for (const Weld* weld : FindComponents<Weld>())
        add(Ref<Transform>(weld->transform), Ref<Transform>(weld->secondRb->transform));
    return lines;
}

// The end of a rope on the thing, at the point that is nearest to `eyes`, whatever stands between.
MyRope::Hit EndOn(const InteractableGravyObject& thing, Vector3 eyes) {
    RaycastHit hit;
    hit.distance = INFINITY;
    for (Collider* each : thing.GetComponentsInChildren<Collider>()) {
        const Vector3 point = each->ClosestPoint(eyes);
        const float distance = Vector3::Distance(point, eyes);
        if (each->IsTrigger() || distance >= hit.distance) continue;
        hit.collider = each;
        hit.body = Ref<Body>(each->GetBody());
        hit.point = point;
        hit.distance = distance;
    }
    return MyRope::Hit(hit);
}

TEST(SavedMap, RopesRodsRailsAndWeldsHoldWhatTheyHeld) {
    TemporaryFolder folder;
    SaveData saved;
    std::vector<std::string> held;
    std::map<GameObjectType, float> heights;  // of the ends of two bridges
    {
        StartedGame game(folder.path);
        struct Case {
            GameObjectType first, second;  // `second` is None for the ground beside what stands between
            float apart;                   // metres from each to the next
            GameObjectType between = None;
        };
        const Case cases[] = {{Fridge, Cabinet, -0.02f},          {Fridge, Cabinet, 0.5f},
                              {WhiteCar, PoliceCar, 0.3f},        {CameraMan, SpeakerMan, 0.3f},
                              {Fridge, Cabinet, 0.03f, Wardrobe}, {Fridge, None, 0.1f, Cabinet}};
        for (int tool = 0; tool < 4; ++tool)
            for (int i = 0; i < (tool == 3 ? 5 : 6); ++i) {  // nothing can be welded to the ground
                const auto& [firstType, secondType, apart, between] = cases[i];
                Vector3 place(float(i) * 4.5f - 22, 0.02f, float(tool) * 5 - 37);  // where the meadow is empty
                const auto put = [&](GameObjectType type) -> InteractableGravyObject& {
                    auto& thing = game.Put(type, place - game.start);
                    const auto edge = [&](float side) {
                        return EndOn(thing, place + Vector3(side * 50, 0.5f, 0)).point.x;
                    };
                    thing.transform.Translate({place.x - edge(-1), 0, 0}, false);
                    place.x = edge(1) + apart;
                    return thing;
                };
                auto& first = put(firstType);
                if (between != None) put(between);
                const Vector3 eyes = place + Vector3::Up * 0.5f;
                const MyRope::Hit second = secondType == None
                                               ? MyRope::Hit(Physics().Raycast({eyes, Vector3::Down}, 2))
                                               : EndOn(put(secondType), first.transform.Position().WithY(eyes.y));
                if (tool == 2) {
                    auto* rail = Instantiate(*GameObjectManager::Instance()->railPrefab).GetComponent<Rail>();
                    EXPECT_TRUE(rail->TrySetFirstPoint(EndOn(first, eyes)) && rail->TrySetSecondPoint(second));
                    continue;
                }
                if (tool == 3) {
                    Weld::Join(*EndOn(first, eyes).rigidbody, *second.rigidbody);
                    continue;
                }
                const GameObject& line =
                    *Resources().Load<GameObject>(tool ? "Prefabs/Tools/Rod" : "Prefabs/Tools/Rope");
                auto* rope = Instantiate(line).GetComponent<MyRope>();
                rope->fromSave = true;  // ropes from a save pull nothing together
                rope->SetStartPoint(EndOn(first, eyes));
                EXPECT_TRUE(rope->SetEndPoint(second));
            }
        // Bridges that end in the air, and so bend: one of welds, one of rails.
        for (const GameObjectType last : {Bobine, Nightstand}) {
            InteractableGravyObject* end = &game.Put(Fridge, {0, 5, last == Bobine ? 12.0f : 16.0f});
            end->Freeze(true);
            for (const GameObjectType type : {Pallets, Pallets, Pallets, last}) {
                auto& next = game.Put(type, end->transform.Position() - game.start + Vector3::Right * 1.3f);
                if (last == Bobine) {
                    Weld::Join(*next.rb, *end->rb);
                } else {
                    auto* rail = Instantiate(*GameObjectManager::Instance()->railPrefab).GetComponent<Rail>();
                    EXPECT_TRUE(rail->TrySetFirstPoint(EndOn(next, end->transform.Position())) &&
                                rail->TrySetSecondPoint(EndOn(*end, next.transform.Position())));
                }
                end = &next;
            }
        }
        game.RunSeconds(2);
        held = HeldByLines();
        for (const GameObjectType last : {Bobine, Nightstand}) heights[last] = game.Find(last)->transform.Position().y;
        saved = game.saves.TakeRecord();
    }
    EXPECT_EQ(held.size(), 31u);
    for (int load = 0; load < 2; ++load) {
        StartedGame game(folder.path);
        ASSERT_TRUE(game.Load(saved));
        game.RunSeconds(2);
        EXPECT_EQ(HeldByLines(), held) << load;
        for (const auto& [last, height] : heights) game.Find(last)->rb->WakeUp();
        game.RunSeconds(2);
        for (const auto& [last, height] : heights)
            EXPECT_NEAR(game.Find(last)->transform.Position().y, height, 0.03f) << "it bends more with each load";
        saved = game.saves.TakeRecord();
    }
}

KelvarySaver SmallComposition() {
    AbstractSavedObject barrel, floor, car, bed;
    for (AbstractSavedObject* each : {&barrel, &floor, &car, &bed}) {
        each->rotation = Quaternion::Identity;
        each->scale = Vector3::One;
    }
    barrel.gameObjectType = Barrel;
    barrel.position = {-4, -0.5f, 0};
    floor.gameObjectType = BaseFloor;
    floor.position = {0, -0.5f, 4};
    bed.gameObjectType = Bed;
    bed.position = {0, 1.5f, 0};
    car.gameObjectType = PlatformCar;
    car.position = {4, 0, 0};
    car.abstractNestedObjects = {bed};
    KelvarySaver composition;
    composition.objects = {barrel, floor, car};
    return composition;
}

TEST(SavedMap, CompositionsStandAnywhereAndAreSavedWithTheMap) {
    TemporaryFolder folder;
    SaveData saved;
    const auto count = [](GameObjectType type) {
        return std::ranges::count_if(*SaveManager::objectsToSave,
                                     [=](const auto& each) { return each && each->gameObjectType == type; });
    };
    {
        StartedGame game(folder.path);
        for (const Quaternion turn :
             {Quaternion::Identity, Quaternion::Euler(0, 120, 0), Quaternion::Euler(180, 0, 0)}) {
            const Vector3 place = game.start + Vector3(0, 3, 10 + 14 * float(count(Barrel)));
            GameObject& builder = Instantiate(*GameObjectManager::Instance()->kelvaryBuilder, place, turn);
            const Task<> work = builder.GetComponent<KelvaryBuilder>()->Build(SmallComposition());
            ASSERT_TRUE(game.RunUntil([&] { return work.IsDone(); }));
        }
        game.RunSeconds(1);
        EXPECT_EQ(count(Barrel), 3);
        saved = game.saves.TakeRecord();
        EXPECT_EQ(saved.savedObjects.size(), 9u) << "the beds belong to their cars";
    }
    StartedGame game(folder.path);
    ASSERT_TRUE(game.Load(saved));
    for (const GameObjectType type : {Barrel, BaseFloor, PlatformCar}) EXPECT_EQ(count(type), 3) << NameOf(type);
}

TEST(SavedMap, ACompositionThatIsPlacedOnTheMovingTrainStaysOnIt) {
    TemporaryFolder folder;
    StartedGame game(folder.path, "TheTrain");
    const Transform& deck = *TheTrain_Train::Instance()->_platform;
    TheTrain_Train::Instance()->StartMove();
    game.RunSeconds(9);
    AbstractSavedObject barrel, bed;
    barrel.rotation = bed.rotation = Quaternion::Identity;
    barrel.gameObjectType = Barrel;
    barrel.position = {0, 0.2f, 0};
    bed.gameObjectType = Bed;
    bed.position = {0, -0.5f, 0};
    Placeable composition;
    composition.kelvarySaver.objects = {barrel, bed};  // the barrel was made first, and put onto the bed later
    GameObjectManager& registry = *GameObjectManager::Instance();
    const RaycastHit floor = Physics().Raycast({deck.TransformPoint({0, 4, 2}), Vector3::Down}, 5);
    const Task<GameObject*> made =
        registry.SpawnNewObject(registry.kelvaryBuilder, floor.point, deck.Rotation(), true, false, composition);
    ASSERT_TRUE(game.RunUntil([&] { return made.IsDone(); }));
    game.RunSeconds(3);
    for (const GameObjectType type : {Barrel, Bed})
        EXPECT_NEAR(deck.InverseTransformPoint(game.Find(type)->transform.Position()).z, 2, 0.5f) << NameOf(type);
}

TEST(SavedMap, WhatWasKnockedOutOfTheAirIsFreeAfterALoad) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    InteractableGravyObject& car = game.Put(WhiteCar, {0, 3, 12});
    car.Freeze(true);
    EXPECT_TRUE(game.saves.TakeRecord().savedObjects.at(0).fixKinemtic);
    car.Push(Vector3::Forward, 10);
    game.RunSeconds(1);
    EXPECT_FALSE(game.saves.TakeRecord().savedObjects.at(0).fixKinemtic) << "it would never drive again";
}

TEST(SavedMap, WhoeverHangsInTheAirStaysThereUntilTheHolderIsGone) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    InteractableGravyObject& holder = game.Put(Container, {0, 8, 12});
    holder.Freeze(true);
    const GameObjectType hanging[] = {ZoochosisPig, SpiderSpeaker, CameraMan};
    for (float x = -4; const GameObjectType type : hanging) game.Put(type, {std::exchange(x, x + 4), 4, 12});
    game.RunSeconds(0.5);
    game.Tie(*game.Find(ZoochosisPig), holder);
    Weld::Join(*game.Find(SpiderSpeaker)->rb, *holder.rb);
    game.Join(*game.Find(CameraMan), holder);
    for (const GameObjectType type : hanging) game.Find(type)->Throw();  // as if the gravity gun had lifted them
    game.Find(SpiderSpeaker)->combatActor->Freeze(FreezeType::Ice);
    const auto height = [&](GameObjectType type) { return game.Find(type)->transform.Position().y - game.start.y; };
    game.RunSeconds(3);
    for (const GameObjectType type : hanging) EXPECT_GT(height(type), 2) << NameOf(type);
    ASSERT_TRUE(game.Load(game.saves.TakeRecord()));
    game.RunSeconds(2);
    for (const GameObjectType type : hanging) EXPECT_GT(height(type), 2) << NameOf(type);
    Destroy(game.Find(Container)->gameObject);
    game.RunSeconds(4);
    for (const GameObjectType type : hanging) EXPECT_LT(height(type), 1.5f) << NameOf(type);
}

TEST(SavedMap, DeadCreaturesLieInTheirHeapAfterALoad) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    for (int i = 0; i < 12; ++i) {
        game.Put(GToilet, {float(i % 3) - 1, 0, 9 + float(i % 4)}).combatActor->Die();
        game.RunSeconds(1);
    }
    game.RunSeconds(10);
    const auto places = [] {
        std::vector<Vector3> all;
        for (const auto& each : *SaveManager::objectsToSave)
            if (each) all.push_back(each->transform.Position());
        return all;
    };
    const std::vector<Vector3> before = places();
    ASSERT_TRUE(game.Load(game.saves.TakeRecord()));
    game.RunSeconds(4);
    for (const Vector3 place : places())
        EXPECT_TRUE(std::ranges::any_of(before, [&](Vector3 was) { return Vector3::Distance(was, place) < 0.2f; }));
}

TEST(SavedMap, WhatHangsInTheBuildingRoomHangsOnEveryMap) {
    TemporaryFolder folder;
    SaveData saved;
    std::vector<std::string> held;
    {
        StartedGame room(folder.path, "KelvaryRoom");
        const Vector3 middle(-room.start.x, 0, -room.start.z);
        InteractableGravyObject& hook = room.Put(Container, middle + Vector3(0, 7, 0));
        hook.Freeze(true);
        for (const GameObjectType type : {Chair, CameraMan, Barrel}) {
            const float aside = float(type == CameraMan) - float(type == Barrel);
            InteractableGravyObject& load = room.Put(type, middle + Vector3(aside, 3, 0));
            if (type == Barrel) {
                room.Join(hook, load);
                continue;
            }
            auto* rope = Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
            rope->fromSave = true;
            rope->SetStartPoint(EndOn(hook, load.transform.Position()));
            EXPECT_TRUE(rope->SetEndPoint(EndOn(load, hook.transform.Position())));
        }
        room.RunSeconds(3);
        held = HeldByLines();
        saved = room.saves.TakeRecord();
    }
    std::ranges::sort(held);
    ASSERT_EQ(held.size(), 3u);
    StartedGame game(folder.path);
    for (const float turn : {0.0f, 120.0f}) {
        const KelvarySaver composition = PlainJson::Read<SaveData>(PlainJson::Write(saved)).value().kelvarySaver;
        GameObject& builder = Instantiate(*GameObjectManager::Instance()->kelvaryBuilder,
                                          game.start + Vector3(turn / 8 - 7, 0, 12), Quaternion::Euler(0, turn, 0));
        const Task<> work = builder.GetComponent<KelvaryBuilder>()->Build(composition);
        ASSERT_TRUE(game.RunUntil([&] { return work.IsDone(); }));
        game.RunSeconds(3);
        auto lines = HeldByLines();
        std::ranges::sort(lines);
        EXPECT_EQ(lines, held);
        for (const Ref<GameObject>& object : builder.GetComponent<KelvaryBuilder>()->gameObjects)
            EXPECT_GT(object->GetTransform().Position().y, game.start.y + 1.5f) << object->name;
        for (size_t i = 0; i < 3; ++i) held.push_back(held[i]);
        std::ranges::sort(held);
    }
}

TEST(SavedMap, ACompositionOpensInItsRoomAndIsBuiltOn) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    SaveData saved;
    saved.mapName = "KelvaryRoom";
    saved.kelvarySaver = SmallComposition();
    saved.characterPos = {0, 3, 12};
    saved.characterRot = Quaternion::Identity;
    ASSERT_TRUE(game.Load(saved));
    game.RunSeconds(2);
    ASSERT_TRUE(Saver::Instance());
    const KelvarySaver again = Saver::Instance()->Save();
    ASSERT_EQ(again.objects.size(), 3u);
    const auto distance = [](const KelvarySaver& saver) {
        return Vector3::Distance(saver.objects[0].position, saver.objects[1].position);
    };
    EXPECT_NEAR(distance(again), distance(saved.kelvarySaver), 0.1f);
    EXPECT_EQ(again.objects[2].abstractNestedObjects.size(), 1u);

    // The player flies about without weapons, but can place things.
    Character& player = *Character::Instance();
    const Task<> selection = GameObjectManager::Instance()->SetCurrentGO(Chair);
    game.RunUntil([&] { return selection.IsDone(); });
    player.OnLook({0, -300});
    game.RunFrames(2);
    player.OnLook({});
    Pointer finger;
    ShootButton::Instance()->OnPointerDown(finger);
    player.OnTryFire(FireButtonPressedState::Begin);
    game.RunFrames(2);
    ShootButton::Instance()->OnPointerUp(finger);
    player.OnTryFire(FireButtonPressedState::Cancel);
    game.RunSeconds(0.5);
    EXPECT_TRUE(game.Find(Chair));
}

// A map or composition from a newer version of the game.
TEST(SavedMap, ThingsThatThisGameLacksAreSavedAgain) {
    constexpr auto newer = GameObjectType(987654);
    TemporaryFolder folder;
    StartedGame game(folder.path);
    for (const char* map : {"KelvaryRoom", "Flatgrass"}) {
        SCOPED_TRACE(map);
        SaveData saved;
        saved.mapName = map;
        saved.characterRot = Quaternion::Identity;
        saved.kelvarySaver = SmallComposition();
        saved.kelvarySaver.objects[0].gameObjectType = newer;
        saved.kelvarySaver.objects[2].abstractNestedObjects[0].gameObjectType = newer;
        if (map == std::string("Flatgrass")) saved.savedObjects.swap(saved.kelvarySaver.objects);
        ASSERT_TRUE(game.Load(saved));
        const SaveData again = game.saves.TakeRecord();
        const auto& objects = again.IsComposition() ? again.kelvarySaver.objects : again.savedObjects;
        ASSERT_EQ(objects.size(), 3u);
        const auto kept = std::ranges::find(objects, newer, &AbstractSavedObject::gameObjectType);
        const auto car = std::ranges::find(objects, PlatformCar, &AbstractSavedObject::gameObjectType);
        ASSERT_TRUE(kept != objects.end() && car != objects.end());
        EXPECT_NEAR(Vector3::Distance(kept->position, car->position), 8, 0.2f);
        ASSERT_EQ(car->abstractNestedObjects.size(), 1u);
        EXPECT_EQ(car->abstractNestedObjects[0].gameObjectType, newer);
    }
    EXPECT_TRUE(game.Logged(LogKind::Info, "told the player: Your game doesn't have some things"));
    FindComponent<EraseMapButton>(true)->EraseInstant();
    game.RunFrames(2);
    EXPECT_TRUE(game.saves.TakeRecord().savedObjects.empty()) << "the player has cleared the map";
}

TEST(SavedMap, FiveHundredThingsAreThereWithinThreeSeconds) {
    TemporaryFolder folder;
    SaveData saved;
    {
        StartedGame game(folder.path);
        constexpr GameObjectType types[] = {Barrel, CameraMan, Chair, WallBase, WhiteCar, Fridge, SpeakerMan, Table};
        for (int i = 0; i < 500; ++i) game.Put(types[i % 8], Vector3(float(i % 25 - 12), 0, float(i / 25 - 10)) * 4);
        game.RunSeconds(1);
        saved = game.saves.TakeRecord();
    }
    StartedGame game(folder.path);
    const double before = game.Time().RealNow();
    ASSERT_TRUE(game.Load(saved));
    constexpr double fixedWaits = 0.3 + 2;
    EXPECT_LT(game.Time().RealNow() - before - fixedWaits, 3);
    EXPECT_GE(SaveManager::objectsToSave->size(), 500u);
}

// The player waits in the middle of the map until everything is loaded.
TEST(SavedMap, ThePlayerTouchesNothingWhileItLoads) {
    TemporaryFolder folder;
    SaveData saved;
    std::vector<Vector3> before;
    const auto tower = [] {
        std::vector<Vector3> places;
        for (const auto& marker : *SaveManager::objectsToSave)
            if (marker) places.push_back(marker->transform.Position());
        return places;
    };
    {
        StartedGame game(folder.path);
        for (const Vector3& place : {Vector3(), Vector3(1.5f, 0, 0), Vector3(0, 0, -1.5f)})
            game.Put(Fridge, place.WithY(0) - game.start.WithY(0)).transform.SetPosition(place.WithY(game.start.y));
        game.RunSeconds(4);
        before = tower();
        saved = game.saves.TakeRecord();
    }
    StartedGame game(folder.path);
    ASSERT_TRUE(game.Load(saved));
    game.RunSeconds(1);
    const auto after = tower();
    ASSERT_EQ(after.size(), before.size());
    for (size_t i = 0; i < before.size(); ++i) EXPECT_LT(Vector3::Distance(after[i], before[i]), 0.15f) << i;
    // After loading the player is solid again.
    EXPECT_TRUE(Character::Instance()->GetComponent<CharacterController>()->DetectsCollisions());
}

TEST(SavedMap, PaintAndBalloonsKeepTheirPlacesAndColours) {
    TemporaryFolder folder;
    SaveData saved;
    std::vector<int> colors;
    const auto colorsIn = [](const StartedGame& game) {
        std::vector<int> found;
        for (const Ref<Balloon>& balloon : game.Find(SpeakerMan)->baloons) found.push_back(balloon->color);
        return found;
    };
    const auto distance = [](const StartedGame& game, GameObjectType type) {
        const Transform& chest = *game.Find(type)->transform.FindChildByName("Chest");
        float nearest = INFINITY;
        for (const auto* line : FindComponents<LineRenderer>())
            if (line->Name() == "PaintDrawing" && line->transform.IsChildOf(chest))
                nearest = Vector3::Distance(line->transform.Position(), chest.Position());
        return nearest;
    };
    {
        StartedGame game(folder.path);
        for (const GameObjectType type : {CameraMan, SpeakerMan}) {
            InteractableGravyObject& man = game.Put(type, {type == CameraMan ? 0.0f : 5.0f, 0, 9});
            game.RunSeconds(1);
            const Vector3 chest = man.transform.FindChildByName("Chest")->Position();
            const RaycastHit front = Physics().Raycast({chest - Vector3::Forward * 3, Vector3::Forward}, 4);
            ASSERT_EQ(&front.collider->gameObject, &man.gameObject);
            const DrawingData stroke{{front.point, front.point + Vector3::Up * 0.1f}, Vector3::Forward, "FF8000"};
            ToolMarks::Instance()->paint.AddDrawing(stroke);
        }
        game.Find(CameraMan)->combatActor->Die();
        for (int i = 0; i < 4; ++i)
            BalloonGun::SetUpBallon(*game.Find(SpeakerMan)->rootBone, game.Find(SpeakerMan)->rootBone->Position());
        game.RunSeconds(4);
        colors = colorsIn(game);
        saved = game.saves.TakeRecord();
    }
    StartedGame game(folder.path);
    ASSERT_TRUE(game.Load(saved));
    game.RunSeconds(2);
    EXPECT_EQ(colorsIn(game), colors);
    for (const GameObjectType type : {CameraMan, SpeakerMan}) EXPECT_LT(distance(game, type), 0.7f) << NameOf(type);
}

TEST(SavedMap, PaintStaysOnWhoeverIsJustGettingUp) {
    TemporaryFolder folder;
    SaveData saved;
    constexpr int strokes = 4;
    const auto countPaint = [](const StartedGame& game) {
        const Transform& man = game.Find(CameraMan)->transform;
        return std::ranges::count_if(FindComponents<LineRenderer>(), [&](const LineRenderer* line) {
            return line->Name() == "PaintDrawing" && line->transform.IsChildOf(man);
        });
    };
    {
        StartedGame game(folder.path);
        InteractableGravyObject& man = game.Put(CameraMan, {0, 0, 9});
        game.RunSeconds(1);
        for (int i = 0; i < strokes; ++i) {
            const Vector3 eye = man.transform.Position() + Vector3(0, 0.5f + 0.3f * float(i), -3);
            const RaycastHit front = Physics().Raycast({eye, Vector3::Forward}, 4, Layer::Bodies, Triggers::Ignore);
            ASSERT_EQ(&front.collider->gameObject, &man.gameObject);
            ToolMarks::Instance()->paint.AddDrawing(
                {{front.point, front.point + Vector3::Up * 0.1f}, Vector3::Forward, "FF8000"});
        }
        man.Push({0, 0.3f, 1}, 30);
        game.RunSeconds(1);
        ASSERT_TRUE(game.RunUntil([&] { return !man.qelRagdoll->IsRagdolled(); }, 20));
        game.RunSeconds(0.3);
        ASSERT_EQ(countPaint(game), strokes);
        saved = game.saves.TakeRecord();
    }
    StartedGame game(folder.path);
    ASSERT_TRUE(game.Load(saved));
    game.RunSeconds(2);
    EXPECT_EQ(countPaint(game), strokes);
}

static void PaintOn(const Component& thing) {
    const Bounds bounds = thing.GetComponentInChildren<Collider>()->GetBounds();
    const Vector3 before = bounds.center - Vector3::Forward * (bounds.extents.z + 0.1f);
    const RaycastHit hit = Physics().Raycast({before, Vector3::Forward}, 8);
    EXPECT_TRUE(hit && hit.collider->transform.IsChildOf(thing.transform)) << thing.Name();
    ToolMarks::Instance()->paint.AddDrawing({{hit.point, hit.point + Vector3::Up * 0.1f}, -hit.normal, "FF8000"});
}

// Returns the places of all strokes on their surfaces, by the names of these.
static std::map<std::string, Vector3> FindPaint() {
    std::map<std::string, Vector3> places;
    for (const auto* line : FindComponents<LineRenderer>())
        if (const Transform* surface = line->transform.Parent(); line->Name() == "PaintDrawing")
            places[surface ? surface->Name() : "air"] = line->transform.LocalPosition();
    return places;
}

TEST(SavedMap, PaintStaysOnGondolasAndOnWhatFloatsOrFalls) {
    TemporaryFolder folder;
    StartedGame game(folder.path, "DovurEdad");
    const auto floors = FindComponents<MovingFloor>();
    PaintOn(**std::ranges::find(floors, "Gondola1", &Component::Name));
    InteractableGravyObject &fridge = game.Put(Fridge, {0, 0, 12}), &barrel = game.Put(Barrel, {4, 0, 12});
    game.RunSeconds(1);
    PaintOn(fridge);
    PaintOn(barrel);
    fridge.ApplyLevitation({});
    game.RunSeconds(10);
    barrel.transform.SetPosition(barrel.transform.Position() + Vector3::Up * 9);
    const auto before = FindPaint();
    ASSERT_EQ(before.size(), 3u);
    ASSERT_TRUE(game.Load(game.saves.TakeRecord()));
    const auto after = FindPaint();
    for (const auto& [surface, place] : before)
        EXPECT_TRUE(after.contains(surface) && Vector3::Distance(after.at(surface), place) < 0.05f) << surface;
}

// A map closes its doors and puts its furniture back when it is loaded.
TEST(SavedMap, PaintStaysOnOpenedDoorsAndMovedFurniture) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    for (const char* name : {"Door", "television"}) {
        const auto things = FindComponents<InteractableGravyObject>();
        InteractableGravyObject& thing = **std::ranges::find(things, std::string(name), &Component::Name);
        PaintOn(thing);
        thing.Push({0.7f, 0.3f, 0.7f}, 8);
    }
    game.RunSeconds(4);
    const auto before = FindPaint();
    ASSERT_EQ(before.size(), 2u);
    ASSERT_TRUE(game.Load(game.saves.TakeRecord()));
    const auto after = FindPaint();
    for (const auto& [surface, place] : before)
        EXPECT_TRUE(after.contains(surface) && Vector3::Distance(after.at(surface), place) < 0.05f) << surface;
}

TEST(SavedMap, FrozenPeopleUnderBalloonsStayStiffAndOnTheGround) {
    TemporaryFolder folder;
    SaveData saved;
    float height = 0;
    {
        StartedGame game(folder.path);
        InteractableGravyObject& man = game.Put(CameraMan, {0, 0, 9});
        game.RunSeconds(1);
        man.combatActor->FreezeIce();
        game.RunSeconds(4);
        Transform& chest = *man.transform.FindChildByName("Chest");
        for (int i = 0; i < 4; ++i) BalloonGun::SetUpBallon(chest, chest.Position());
        game.RunSeconds(3);
        ASSERT_FALSE(man.qelRagdoll->IsRagdolled());
        height = chest.Position().y;
        saved = game.saves.TakeRecord();
    }
    StartedGame game(folder.path);
    ASSERT_TRUE(game.Load(saved));
    game.RunSeconds(4);
    const InteractableGravyObject& man = *game.Find(CameraMan);
    EXPECT_EQ(man.baloons.size(), 4u);
    EXPECT_TRUE(man.combatActor->freezed);
    EXPECT_FALSE(man.qelRagdoll->IsRagdolled());
    EXPECT_NEAR(man.transform.FindChildByName("Chest")->Position().y, height, 0.2f);
}

TEST(SavedMap, PeopleHighUpUnderBalloonsHangThereOnTheSameStrings) {
    TemporaryFolder folder;
    SaveData saved;
    float height = 0;
    {
        StartedGame game(folder.path);
        InteractableGravyObject& man = game.Put(CameraMan, {0, 0, 9});
        game.RunSeconds(1);
        for (int i = 0; i < 4; ++i) BalloonGun::SetUpBallon(*man.rootBone, man.rootBone->Position());
        game.RunSeconds(8);
        height = man.rootBone->Position().y;
        ASSERT_GT(height, game.start.y + 5);
        saved = game.saves.TakeRecord();
    }
    StartedGame game(folder.path);
    ASSERT_TRUE(game.Load(saved));
    const InteractableGravyObject& man = *game.Find(CameraMan);
    EXPECT_GT(man.rootBone->Position().y, height - 1);
    ASSERT_EQ(man.baloons.size(), 4u);
    for (const Ref<Balloon>& balloon : man.baloons)
        EXPECT_LT(Vector3::Distance(balloon->transform.Position(), balloon->balloonRb->Position()), 5);
}

// Returns the table that is farthest from a place. It is hidden as long as no player is near its house.
static InteractableGravyObject& FindFarTable(Vector3 from) {
    std::vector<InteractableGravyObject*> tables = FindComponents<InteractableGravyObject>(true);
    std::erase_if(tables, [](const auto* thing) { return thing->Name() != "table"; });
    const auto distance = [&](const auto* table) { return Vector3::Distance(table->transform.Position(), from); };
    InteractableGravyObject& farthest = **std::ranges::max_element(tables, {}, distance);
    EXPECT_GT(distance(&farthest), 50);
    return farthest;
}

// The player loads the map far away from the house.
TEST(SavedMap, KeepsWhatStandsOnTheTablesOfAHouse) {
    TemporaryFolder folder;
    SaveData saved;
    Vector3 place;
    {
        StartedGame game(folder.path, "School");
        const Transform& table = FindFarTable(game.start).transform;
        Character::Instance()->MoveTo(table.Position() + Vector3::Right * 2);
        game.RunSeconds(1);
        const auto& laptop = game.Put(Laptop, table.Position() + Vector3::Up - game.start);
        game.RunSeconds(3);
        place = laptop.transform.Position();
        ASSERT_GT(place.y, table.Position().y + 0.5f) << "it stands on the table";
        saved = game.saves.TakeRecord();
    }
    StartedGame game(folder.path, "School");
    ASSERT_TRUE(game.Load(saved));
    game.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(game.Find(Laptop)->transform.Position(), place), 0.1f);
}

TEST(SavedMap, FurnitureHoldsWhatIsTiedToItFromOutsideWhileThePlayerIsFarAway) {
    TemporaryFolder folder;
    SaveData saved;
    {
        StartedGame game(folder.path, "School");
        InteractableGravyObject& table = FindFarTable(game.start);
        const Vector3 place = table.transform.Position();
        Character::Instance()->MoveTo(place + Vector3::Right * 2);
        game.RunSeconds(1);
        for (const GameObjectType type : {Laptop, Chair})
            game.Put(type, place + Vector3::Up * 9 - game.start).Freeze(true);
        Weld::Join(*game.Find(Laptop)->rb, *table.rb);
        auto* rail = Instantiate(*GameObjectManager::Instance()->railPrefab).GetComponent<Rail>();
        EXPECT_TRUE(rail->TrySetFirstPoint(EndOn(*game.Find(Chair), place)) &&
                    rail->TrySetSecondPoint(EndOn(table, place + Vector3::Up * 3)));
        Character::Instance()->MoveTo(game.start);
        game.RunSeconds(2);
        EXPECT_TRUE(table.gameObject.ActiveInHierarchy());
        saved = game.saves.TakeRecord();
    }
    StartedGame game(folder.path, "School");
    ASSERT_TRUE(game.Load(saved));
    const auto* weld = game.Find(Laptop)->GetComponentInChildren<Weld>();
    EXPECT_TRUE(weld && weld->secondRb->Name() == "table");
    const Rail* rail = game.Find(Chair)->rail.Get();
    EXPECT_TRUE(rail && rail->secondRb->Name() == "table");
}

// Files come from everywhere, and from other versions.
TEST(SavedMap, OnlyMapsOfThisGameAreOpened) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    for (const char* map : {"Atlantis", "MainMenu", "MainGameplay", "MainGameplay_Online", "Loading", "Lobby",
                            "AssetBundlesSample", "", "../Flatgrass"}) {
        SaveData saved;
        saved.mapName = map;
        game.saves.StartRoutine(game.saves.LoadSavedContent(saved));
        game.RunSeconds(0.5);
        EXPECT_FALSE(*SaveManager::isLoading) << map;
        EXPECT_TRUE(GetScenes().Find("Flatgrass")) << map;
    }
}

// Some of the maps, one after the other in the same game.
class SavedMaps : public testing::TestWithParam<int> {
public:
    static constexpr int parts = 6;
    static std::vector<std::string> Scenes() {
        std::vector<std::string> scenes;
        int number = 0;
        for (const std::string& map : MapScenes())
            if (number++ % parts == GetParam()) scenes.push_back(map);
        return scenes;
    }
};
INSTANTIATE_TEST_SUITE_P(Part, SavedMaps, testing::Range(0, SavedMaps::parts));

// While a save loads the player waits in the middle of the map, and some maps have a pit there.
TEST_P(SavedMaps, HaveThePlayerWhereHeSavedAndAlive) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    for (const std::string& map : Scenes()) {
        SCOPED_TRACE(map);
        if (map == "KelvaryRoom") continue;  // there the player flies
        SaveData saved;
        saved.mapName = map;
        saved.characterRot = Quaternion::Identity;
        saved.characterPos = {0, 60, 0};
        game.saves.StartRoutine(game.saves.LoadSavedContent(saved));
        game.RunFrames(2);
        bool died = false;
        ASSERT_TRUE(game.RunUntil(
            [&] {
                const Ref<Character> player = Character::Instance();
                died |= player && !player->IsAlive();
                return !*SaveManager::isLoading;
            },
            30));
        EXPECT_FALSE(died);
        EXPECT_LT(Vector3::Distance(Character::Instance()->transform.Position(), saved.characterPos), 3);
        game.RunSeconds(0.3);
        EXPECT_LT(Character::Instance()->transform.Position().y, saved.characterPos.y) << "he hangs in the air";
    }
}

// The nearest of the map's own things.
static InteractableGravyObject* FindOwnNear(Vector3 place) {
    auto things = FindComponents<InteractableGravyObject>();
    std::erase_if(things, [](const Component* thing) { return bool(thing->GetComponent<SaveObject>()); });
    if (things.empty()) throw std::runtime_error("the map has no things of its own");
    return *std::ranges::min_element(
        things, {}, [&](const Component* thing) { return Vector3::Distance(thing->transform.Position(), place); });
}

TEST(SavedMap, ACarStandsWhereAnotherHadBeenPushedAway) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    Transform& own = FindOwnNear({-9, 0, 9})->transform;
    const Vector3 place = own.Position() + Vector3(0.5f, 0.1f, 1);
    const Vector3 aside = place + Vector3(0, 0.2f, 8);
    own.SetPosition(aside);
    game.Put(WhiteCar, place - game.start);
    game.RunSeconds(1);
    const SaveData saved = game.saves.TakeRecord();
    ASSERT_TRUE(game.Load(saved));
    game.RunSeconds(2);
    const Transform& car = StartedGame::Find(WhiteCar)->transform;
    EXPECT_LT(Vector3::Distance(car.Position(), place), 0.3f);
    EXPECT_GT(car.Up().y, 0.98f);
    const Transform& parked = FindOwnNear(aside)->transform;
    EXPECT_LT(Vector3::Distance(parked.Position(), aside), 0.5f);
    EXPECT_GT(parked.Up().y, 0.98f);
}

TEST(SavedMap, WhoWasToldToDanceDancesOn) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    game.Put(CameraMan, {4, 0, 8}).combatActor->SetCurrentBehaviour(ActorBehaviorType::Dancer);
    game.Put(SpeakerMan, {-4, 0, 8});
    const std::string text = PlainJson::Write(game.saves.TakeRecord());
    EXPECT_EQ(text.find("Behaviour"), text.rfind("Behaviour")) << "whoever hunts is stored as before";
    const auto saved = PlainJson::Read<SaveData>(text);
    ASSERT_TRUE(game.Load(*saved));
    game.RunSeconds(1);
    EXPECT_EQ(game.Find(CameraMan)->combatActor->CurrentBehaviorType(), ActorBehaviorType::Dancer);
    EXPECT_EQ(game.Find(SpeakerMan)->combatActor->CurrentBehaviorType(), ActorBehaviorType::Default);
}

TEST(SavedMap, TheMapsOwnCarStaysWhereItsDriverSaved) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    InteractableGravyObject& car = *FindOwnNear({-9, 0, 9});
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    game.RunSeconds(0.5);
    car.transform.SetPosition(game.start + Vector3(20, 0.3f, 0));
    game.RunSeconds(2);
    const Vector3 place = car.transform.Position();
    const auto saved = PlainJson::Read<SaveData>(PlainJson::Write(game.saves.TakeRecord()));
    ASSERT_TRUE(game.Load(*saved));
    game.RunSeconds(1);
    const auto* parked = FindOwnNear(place)->GetComponent<IVehicle>();
    ASSERT_TRUE(parked);
    EXPECT_FALSE(parked->playerIn);
    EXPECT_LT(Vector3::Distance(FindOwnNear(place)->transform.Position(), place), 0.3f);
    EXPECT_LT(Vector3::Distance(Character::Instance()->transform.Position(), saved->characterPos), 0.5f);
}

// Lifts and the Ferris wheel begin anew with each load, so everybody would fall down a shaft or out of the sky.
TEST(SavedMap, WhoRidesALiftOrAGondolaStillDoesAfterALoad) {
    struct Ride {
        std::string map, floor;
        float height;  // of the floor, in metres
        double seconds;
    };
    for (const auto& [map, name, height, seconds] :
         {Ride{"Hotel", "Lift", 0, 10}, {"DovurEdad", "Gondola7", -2.2f, 30}}) {
        SCOPED_TRACE(map);
        TemporaryFolder folder;
        StartedGame game(folder.path, map);
        const auto floor = [&name = name]() -> Transform& {
            const auto floors = FindComponents<MovingFloor>();
            return (*std::ranges::find(floors, name, &Component::Name))->transform;
        };
        const auto put = [&](GameObjectType type, float x, float z) -> InteractableGravyObject& {
            return game.Put(type, floor().TransformPoint({x, height, z}) - game.start);
        };
        const auto places = [&] {
            std::vector<Vector3> places{Character::Instance()->transform.Position()};
            for (const GameObjectType type : {CameraMan, Chair, Fridge})
                places.push_back(game.Find(type)->transform.Position());
            for (Vector3& place : places) place = floor().InverseTransformPoint(place);
            return places;
        };
        put(CameraMan, -0.4f, 0.4f);
        game.Tie(put(Chair, -0.4f, -0.4f), put(Fridge, 0.4f, -0.4f));
        Character::Instance()->MoveTo(floor().TransformPoint({0.4f, height, 0.4f}));
        game.RunSeconds(seconds);
        const std::vector<Vector3> before = places();
        const auto saved = PlainJson::Read<SaveData>(PlainJson::Write(game.saves.TakeRecord()));
        ASSERT_TRUE(game.Load(*saved));
        game.RunSeconds(3);
        const std::vector<Vector3> after = places();
        for (size_t i = 0; i < before.size(); ++i) {
            EXPECT_LT(before[i].Length(), 3) << i;
            EXPECT_LT(Vector3::Distance(before[i], after[i]), 0.2f) << i;
        }
        EXPECT_EQ(game.Find(Fridge)->ropes.size(), 1u);
    }
}

// The map's own trailer, cart or horse.
static Transform& FindOwn(const std::string& name) {
    const auto things = FindComponents<SharedMapThing>();
    const auto found = std::ranges::find(things, name + "(Clone)", &Component::Name);
    if (found == things.end()) throw std::runtime_error("the map has no " + name);
    return (*found)->transform;
}

// A gondola leans to the side of its load. After a load of the map it hangs straight at first.
TEST(SavedMap, AHighThingThatLeansWithItsGondolaDoesNotFallOverAfterALoad) {
    TemporaryFolder folder;
    StartedGame game(folder.path, "DovurEdad");
    const auto floors = FindComponents<MovingFloor>();
    const Component* gondola = *std::ranges::find(floors, "Gondola5", &Component::Name);
    game.Put(ModernFridge, gondola->transform.TransformPoint({0, -2.1f, 0}) - game.start);
    game.RunSeconds(21);
    const auto saved = PlainJson::Read<SaveData>(PlainJson::Write(game.saves.TakeRecord()));
    ASSERT_TRUE(game.Load(*saved));
    game.RunSeconds(1);
    EXPECT_GT(game.Find(ModernFridge)->transform.Up().y, 0.95f);
}

// The map's stairs to the roof end over the lift's shaft.
TEST(SavedMap, WhoStandsOverALiftDoesNotFallDownItsShaftAfterALoad) {
    TemporaryFolder folder;
    StartedGame game(folder.path, "Hotel");
    const auto height = [] { return FindComponent<MovingFloor>()->transform.Position().y; };
    ASSERT_TRUE(game.RunUntil([&] { return height() > 12.85f; }, 60) &&
                game.RunUntil([&] { return height() < 12.8f; }, 60));
    Character::Instance()->MoveTo(FindComponent<MovingFloor>()->transform.Position().WithY(16.1f));
    game.RunSeconds(0.2);
    const auto saved = PlainJson::Read<SaveData>(PlainJson::Write(game.saves.TakeRecord()));
    ASSERT_TRUE(game.Load(*saved));
    game.RunSeconds(1);
    EXPECT_NEAR(Character::Instance()->transform.Position().y, 16.1f, 0.1f);
}

TEST(SavedMap, TheMapsOwnHorseStaysOnTheTrain) {
    TemporaryFolder folder;
    StartedGame game(folder.path, "TheTrain");
    const auto place = [] {
        const auto floors = FindComponents<MovingFloor>();
        const Component* deck = *std::ranges::find(floors, "TrainPlatform", &Component::Name);
        return deck->transform.InverseTransformPoint(FindOwn("Horse").Position());
    };
    const Transform& train = TheTrain_Train::Instance()->_platform->transform;
    FindOwn("Horse").SetPose(train.TransformPoint({0, 1.4f, 4}), train.Rotation());
    game.RunSeconds(1);
    TheTrain_Train::Instance()->StartMove();
    game.RunSeconds(10);
    const Vector3 before = place();
    const auto saved = PlainJson::Read<SaveData>(PlainJson::Write(game.saves.TakeRecord()));
    ASSERT_TRUE(game.Load(*saved));
    game.RunSeconds(1);
    EXPECT_LT(before.Length(), 6);
    EXPECT_LT(Vector3::Distance(place(), before), 0.2f);
}

TEST(SavedMap, PaintStaysOnTheTrain) {
    TemporaryFolder folder;
    StartedGame game(folder.path, "TheTrain");
    const auto train = []() -> Transform& { return *TheTrain_Train::Instance()->_platform; };
    const auto floor = [&](float x) {
        return Physics().Raycast({train().TransformPoint({x, 3, 4}), Vector3::Down}, 5).point;
    };
    ToolMarks::Instance()->paint.AddDrawing({{floor(-0.5f), floor(0.5f)}, Vector3::Down, "17BEBB"});
    const auto place = [&] {
        const auto lines = FindComponents<LineRenderer>();
        const LineRenderer* stroke = *std::ranges::find(lines, "PaintDrawing", &LineRenderer::Name);
        return train().InverseTransformPoint(stroke->transform.TransformPoint(stroke->points.back()));
    };
    const Vector3 before = place();
    TheTrain_Train::Instance()->StartMove();
    game.RunSeconds(10);
    const auto saved = PlainJson::Read<SaveData>(PlainJson::Write(game.saves.TakeRecord()));
    ASSERT_TRUE(game.Load(*saved));
    game.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(place(), before), 0.1f);
}

TEST(SavedMap, PaintOnTheDoorOfALiftDoesNotGoUpWithTheCabin) {
    TemporaryFolder folder;
    StartedGame game(folder.path, "Hotel");
    const Vector3 cabin = FindComponent<Lift>()->transform.Position();
    const RaycastHit door = Physics().Raycast({cabin + Vector3(0.2f, 0.3f, 0), Vector3::Back}, 2);
    ASSERT_EQ(door.collider->Name(), "LiftLeafLeft");
    ToolMarks::Instance()->paint.AddDrawing({{door.point, door.point + Vector3::Up * 0.1f}, -door.normal, "17BEBB"});
    ASSERT_TRUE(game.Load(game.saves.TakeRecord()));
    ASSERT_GT(FindComponent<Lift>()->transform.Position().y, cabin.y + 0.5f);
    const Vector3 painted = ToolMarks::Instance()->paint.GetDrawingsData().at(0).Points.front();
    EXPECT_LT(Vector3::Distance(painted, door.point), 0.01f);
}

TEST(SavedMap, TheMapsTrailersAndHorseStayWhereTheyWereLeftWithTheirLoads) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    struct Left {
        std::string name;
        Vector3 place;  // from the player's
        Quaternion turn;
        GameObjectType load;
    };
    const Quaternion aside = Quaternion::Euler(0, 30, 0), onItsBack = Quaternion::Euler(0, 30, 180);
    // The trailer is left where the map has a table, which somebody has carried away.
    Transform& table = FindOwnNear({19, 0, 11})->transform;
    const Vector3 free = table.Position() - game.start + Vector3(0, 0.1f, 0);
    table.SetPosition({30, 0, 20});
    for (const auto& [name, place, turn, load] : {Left{"Trailer", free, aside, Fridge},
                                                  {"HorseCart", {26, 1.5f, -2}, onItsBack, None},
                                                  {"HorseCart", {26, 0.1f, -2}, aside, Chair},
                                                  {"Horse", {14, 0.1f, -2}, aside, None}}) {
        SCOPED_TRACE(name);
        FindOwn(name).SetPose(game.start + place, turn);
        game.RunSeconds(2);
        if (load != None) game.Put(load, place + Vector3(0, 0.8f, 0));
        game.RunSeconds(2);
        const Pose left = FindOwn(name).GetPose();
        const Vector3 above = load == None ? Vector3() : game.Find(load)->transform.Position();
        const auto saved = PlainJson::Read<SaveData>(PlainJson::Write(game.saves.TakeRecord()));
        ASSERT_TRUE(game.Load(*saved));
        game.RunSeconds(1);
        EXPECT_LT(Vector3::Distance(FindOwn(name).Position(), left.position), 0.05f);
        EXPECT_LT(Quaternion::Angle(FindOwn(name).Rotation(), left.rotation), 3);
        const Vector3 lies = load == None ? Vector3() : game.Find(load)->transform.Position();
        EXPECT_LT(Vector3::Distance(lies, above), 0.05f);
    }
}

TEST(SavedMap, TheMapsVehiclesStayFrozenInTheAirLevitateOnAndKeepTheirRockets) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    const auto find = [](const char* name) { return FindOwn(name).GetComponent<InteractableGravyObject>(); };
    const Vector3 high = game.start + Vector3(26, 3, -2);
    FindOwn("HorseCart").SetPose(high, Quaternion::Identity);
    find("HorseCart")->Freeze(true);
    find("Trailer")->ApplyLevitation({});
    const auto rocket = GameObjectManager::Instance()->ConvertEnumToPrefab(GameObjectType::StickyRocket);
    ASSERT_TRUE(game.RunUntil([&] { return rocket.IsDone(); }, 5));
    auto* stuck = Instantiate(*rocket.Result(), &FindOwn("WhiteCar")).GetComponent<game::StickyRocket>();
    stuck->block = true;
    stuck->SetUpRocketFromSave({{"", {0, 1.4f, 0}}, {}, 100, 1, 5, 100});
    game.RunSeconds(4);
    for (int load = 0; load < 2; ++load) {
        const float rose = FindOwn("Trailer").Position().y;
        const auto saved = PlainJson::Read<SaveData>(PlainJson::Write(game.saves.TakeRecord()));
        ASSERT_TRUE(game.Load(*saved));
        game.RunSeconds(2);
        EXPECT_TRUE(find("HorseCart")->IsFrozen());
        EXPECT_LT(Vector3::Distance(FindOwn("HorseCart").Position(), high), 0.05f);
        EXPECT_GT(FindOwn("Trailer").Position().y, rose);
        EXPECT_EQ(find("WhiteCar")->stickyRockets.size(), 1u);
    }
}

TEST(SavedMap, TheMapsVehiclesKeepTheirSizeTheirBalloonsAndWhatIsGluedOntoThem) {
    TemporaryFolder folder;
    StartedGame game(folder.path, "BearsConstruct");
    const auto car = []() -> InteractableGravyObject& {
        return *FindOwn("PlatformCar").GetComponent<InteractableGravyObject>();
    };
    const auto glue = [&](GameObjectType type, float forward) {
        auto& thing = game.Put(type, car().transform.TransformPoint({0, 1, forward}) - game.start);
        GameObjectManager::ConnectPropsToPlatform(*car().GetComponent<IVehicle>(), thing.gameObject);
    };
    car().ChangeScale(true);
    car().Freeze(true);
    BalloonGun::SetUpBallon(car().transform, car().transform.Position() + Vector3::Up);
    glue(Chair, 1);
    glue(CameraMan, -1);
    game.RunSeconds(1);
    const auto parts = [&] {
        std::vector<std::pair<std::string, Vector3>> parts;
        for (const auto* part : car().GetComponentsInChildren<GluedPart>())
            parts.emplace_back(part->Name(), part->transform.LocalPosition());
        return parts;
    };
    const auto before = parts();
    ASSERT_EQ(before.size(), 2u);
    for (int load = 0; load < 2; ++load) {
        const auto saved = PlainJson::Read<SaveData>(PlainJson::Write(game.saves.TakeRecord()));
        EXPECT_TRUE(saved->savedObjects.empty()) << "the parts would also lie elsewhere";
        ASSERT_TRUE(game.Load(*saved));
        game.RunSeconds(1);
        EXPECT_NEAR(car().transform.LocalScale().x, 1.1f, 0.001f);
        EXPECT_TRUE(car().IsFrozen());
        EXPECT_EQ(car().baloons.size(), 1u);
        const auto after = parts();
        ASSERT_EQ(after.size(), before.size());
        for (size_t i = 0; i < before.size(); ++i) {
            EXPECT_EQ(after[i].first, before[i].first);
            EXPECT_LT(Vector3::Distance(after[i].second, before[i].second), 0.01f);
        }
    }
}

TEST(SavedMap, AMineThatSticksToAThingIsThereAfterALoad) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    auto& container = game.Put(Container, {20, 0.2f, 20}, Quaternion::Euler(0, 40, 0));
    container.ChangeScale(true);
    game.RunSeconds(1);
    const Vector3 stood = container.transform.Position();
    const Vector3 above = stood + Vector3::Up * 5;
    const RaycastHit roof = Physics().Raycast({above, Vector3::Down}, 5, AllLayers, Triggers::Ignore);
    game.Put(GameObjectType::Mine, {20, 8, 20}).GetComponent<game::Mine>()->StickTo(roof);
    ASSERT_TRUE(game.Load(game.saves.TakeRecord()));
    game.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(game.Find(Container)->transform.Position(), stood), 0.01f) << "the mine pushes it away";
    const Transform& mine = game.Find(GameObjectType::Mine)->transform;
    EXPECT_LT(Vector3::Distance(mine.Position(), roof.point), 0.01f);
    EXPECT_NEAR(mine.LossyScale().x, 1, 0.01f);
}

TEST(SavedMap, ATrailerStillHangsOnItsCarWithWhatIsWeldedToIt) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    InteractableGravyObject& car = game.Put(WhiteCar, {26, 0.2f, -2});
    FindOwn("Trailer").SetPose(game.start + Vector3(26, 0.1f, -6.2f), Quaternion::Identity);
    game.RunSeconds(2);
    car.MyCarController->TryConnectDisconnectTrailer();
    ASSERT_TRUE(car.MyCarController->ConnectedTrailer);
    game.RunSeconds(3);
    InteractableGravyObject& fridge = game.Put(Fridge, FindOwn("Trailer").Position() - game.start + Vector3::Up);
    game.RunSeconds(1);
    Weld::Join(*fridge.rb, *FindOwn("Trailer").GetComponent<Body>());
    FindOwn("HorseCart").SetPose(game.start + Vector3(30, 0.1f, -6.2f), Quaternion::Identity);
    game.RunSeconds(1);
    Weld::Join(*FindOwn("HorseCart").GetComponent<Body>(), *FindOwn("Trailer").GetComponent<Body>());
    for (int load = 0; load < 2; ++load) {
        const auto saved = PlainJson::Read<SaveData>(PlainJson::Write(game.saves.TakeRecord()));
        ASSERT_TRUE(game.Load(*saved));
        game.RunSeconds(1);
        EXPECT_TRUE(game.Find(WhiteCar)->MyCarController->ConnectedTrailer);
        EXPECT_EQ(game.Find(Fridge)->connectedObjects.size(), 1u);
        EXPECT_EQ(FindOwn("HorseCart").GetComponent<InteractableGravyObject>()->connectedObjects.size(), 1u);
    }
}

// Some maps have vehicles from the catalogue, and make them anew each time: cars, craft that fly, and a twister, whose
// vehicle is a child of the thing.
TEST(SavedMap, VehiclesFromTheCatalogueAlsoStayWhereTheyWereLeft) {
    for (const auto& [map, count] : {std::pair("Winter", 2u), {"BearsFireworks", 3u}, {"DovurEdad", 4u}}) {
        SCOPED_TRACE(map);
        TemporaryFolder folder;
        StartedGame game(folder.path, map);
        const auto vehicles = [] {
            std::vector<Transform*> found;
            for (auto* thing : FindComponents<InteractableGravyObject>())
                if (thing->GetComponentInChildren<IVehicle>()) found.push_back(&thing->transform);
            std::ranges::sort(found, {}, [](const Transform* each) { return each->Name(); });
            return found;
        };
        const auto load = [&](const SaveData& saved) {
            ASSERT_TRUE(game.Load(saved));
            game.RunSeconds(1);
            ASSERT_EQ(vehicles().size(), count);
        };
        ASSERT_EQ(vehicles().size(), count);
        std::vector<Pose> begun, left;
        for (const Transform* each : vehicles()) begun.push_back(each->GetPose());
        SaveData before = game.saves.TakeRecord();
        before.MovedCars.clear();  // as in files of earlier versions
        for (Transform* each : vehicles())
            each->SetPose(each->Position() + Vector3(0, 0.05f, 5), Quaternion::Euler(0, 30, 0));
        game.RunSeconds(3);
        for (const Transform* each : vehicles()) left.push_back(each->GetPose());
        const SaveData after = game.saves.TakeRecord();
        for (const auto& [saved, places] : {std::pair(&after, &left), {&before, &begun}}) {
            load(*saved);
            for (size_t i = 0; i < places->size() && i < vehicles().size(); ++i) {
                EXPECT_LT(Vector3::Distance(vehicles()[i]->Position(), (*places)[i].position), 0.1f);
                EXPECT_LT(Quaternion::Angle(vehicles()[i]->Rotation(), (*places)[i].rotation), 3);
            }
        }
    }
}

// A map makes its vehicles anew each time. Those that were lost come back, but not into what the player has built.
TEST(SavedMap, LostVehiclesOfTheMapComeBackUnlessTheirPlaceIsTaken) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    const auto vehicles = [] {
        std::set<std::string> names;
        for (const auto* thing : FindComponents<SharedMapThing>())
            if (thing->GetComponent<Trundor::Trailer>() || thing->GetComponentInChildren<IVehicle>())
                names.insert(thing->Name());
        return names;
    };
    std::set<std::string> all{"CarKamikadze(Clone)", "Horse(Clone)", "HorseCart(Clone)", "Trailer(Clone)",
                              "WhiteCar(Clone)"};
    ASSERT_EQ(vehicles(), all);
    const Pose parking = FindOwn("Trailer").GetPose();
    const Vector3 stable = FindOwn("Horse").Position(), garage = FindOwn("CarKamikadze").Position();
    for (const char* lost : {"Horse", "CarKamikadze", "Trailer", "WhiteCar"}) Destroy(FindOwn(lost).gameObject);
    game.RunSeconds(1);
    FindOwn("HorseCart").SetPose(parking.position + Vector3::Up * 0.3f, parking.rotation);
    game.Put(Fridge, stable - game.start);
    game.Put(BaseFloor, garage - game.start);
    game.RunSeconds(1);
    for (int load = 0; load < 3; ++load) {
        const auto saved = PlainJson::Read<SaveData>(PlainJson::Write(game.saves.TakeRecord()));
        ASSERT_TRUE(game.Load(*saved));
        game.RunSeconds(1);
        if (load == 2) break;
        EXPECT_EQ(vehicles(), (std::set<std::string>{"HorseCart(Clone)", "WhiteCar(Clone)"}));
        if (load == 0) continue;
        for (auto type : {Fridge, BaseFloor}) Destroy(game.Find(type)->gameObject);
        game.RunSeconds(1);
    }
    all.erase("Trailer(Clone)");
    EXPECT_EQ(vehicles(), all);
}

// While a map is loading, its things are back where they began, and stand in what was left there.
TEST(SavedMap, TheMapsOwnCartStaysWhereAHayBaleHadStood) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    const auto things = FindComponents<SharedMapThing>();
    Transform& bale = (*std::ranges::find(things, "hay-bale", &Component::Name))->transform;
    FindOwn("HorseCart").SetPose(bale.Position() + Vector3(0, 0.3f, 0), Quaternion::Identity);
    bale.SetPosition(game.start + Vector3(20, 1, 20));
    game.Put(CameraMan, {0, 0, 5}).combatActor->Freeze(FreezeType::Ice);  // takes half a second to load
    game.RunSeconds(4);
    const Vector3 left = FindOwn("HorseCart").Position();
    ASSERT_TRUE(game.Load(game.saves.TakeRecord()));
    game.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(FindOwn("HorseCart").Position(), left), 0.1f);
}

TEST(SavedMap, WhoSavesAtTheWheelStandsBesideHisCar) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    InteractableGravyObject& car = game.Put(WhiteCar, {0, 0.3f, 6});
    game.RunSeconds(1);
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    game.RunSeconds(0.5);
    car.transform.SetPosition(car.transform.Position() + Vector3(20, 0.3f, 0));
    game.RunSeconds(1);
    const SaveData saved = game.saves.TakeRecord();
    const float apart = Vector3::Distance(saved.characterPos, car.transform.Position());
    EXPECT_GT(apart, 1);
    EXPECT_LT(apart, 4);
    EXPECT_LT(Vector3::Distance(SaveManager::FindEyes()->transform.Position(), car.transform.Position()), 12)
        << "the picture shows another place";
    // Nobody gets out high in the air, so the player is saved near the ground.
    car.transform.SetPosition(car.transform.Position() + Vector3::Up * 80);
    game.RunFrames(2);
    EXPECT_LT(game.saves.TakeRecord().characterPos.y, game.start.y + 10);
}

TEST(SavedMap, ProportionsComeBackAndOnlyWhoHasSomeStoresThem) {
    TemporaryFolder folder;
    SaveData saved;
    const auto head = [](GameObjectType type) { return StartedGame::Find(type)->animator->GetBone(HumanBone::Head); };
    {
        StartedGame game(folder.path);
        BonesAdjustmentSet set;
        set.Bones = {{"Head", {2, 2, 2}}, {"NoSuchBone", {3, 3, 3}}};
        game.Put(CameraMan, {0, 0, 8});
        game.Put(SpeakerMan, {4, 0, 8});
        game.RunSeconds(1);
        game.Find(CameraMan)->combatActor->size.SetProportions(set);
        const std::string text = PlainJson::Write(game.saves.TakeRecord());
        EXPECT_EQ(text.find("\"Bones\""), text.rfind("\"Bones\""));
        saved = *PlainJson::Read<SaveData>(text);
    }
    StartedGame game(folder.path);
    ASSERT_TRUE(game.Load(saved));
    EXPECT_EQ(head(CameraMan)->LocalScale().x, 2);
    EXPECT_EQ(head(SpeakerMan)->LocalScale().x, 1);
}

// Nothing of a load or of the play screen stays behind, however often the player loads.
TEST(SavedMap, TheTenthLoadIsLikeTheFirst) {
    TemporaryFolder folder;
    StartedGame game(folder.path);
    const auto load = [&](const std::string& picture = "") {
        SaveData saved;
        saved.imageData = picture;
        saved.mapName = "Flatgrass";
        saved.characterPos = game.start;
        saved.characterRot = Quaternion::Identity;
        ASSERT_TRUE(game.Load(saved));
        game.RunSeconds(1);
    };
    const auto templates = [] {
        GameObject& made = GameObject::CreateTemplate("Counter");
        const size_t count = made.GetScene().Roots().size();
        DestroyNow(made);
        return count;
    };
    load(ToBase64(Texture(4, 4, Color::Red).ToPng()));
    EXPECT_TRUE(game.saves.loadingScrenshot->Enabled());
    const size_t before = templates();
    load();
    EXPECT_FALSE(game.saves.loadingScrenshot->Enabled()) << "this one has no picture";
    load();
    EXPECT_EQ(templates(), before);
    game.saves.loadTxt->loadTxt->SetText("nothing loads");
    game.RunSeconds(2);
    EXPECT_EQ(game.saves.loadTxt->loadTxt->GetText(), "nothing loads");
}

}  // namespace
}  // namespace game
