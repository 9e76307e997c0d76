#include <gtest/gtest.h>

#include <map>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/GameObjectConfig.h"
#include "content/SaveManager.h"
#include "content/SaveObject.h"
#include "content/Spawner.h"
#include "game/catalogue/BuilderScene.h"
#include "world/BuildingComponent.h"

namespace game {
namespace {

struct Seen {
    Vector3 place;
    Quaternion turn;
    Vector3 scale;
    std::string state;
    float size = 0;
    float girth = 0;     // of an actor
    bool loose = false;  // lies as it fell, and may still roll
};

// Everything of the catalogue on one floor, each in a state of its own.
class FullScene : public BuilderScene {
public:
    FullScene() { GameObjectManager::Instance()->allLoaded = true; }

    void Put(GameObjectType type, Vector3 place, int state) {
        const Task<GameObject*> made = GameObjectManager::Instance()->SpawnNewObject(
            Ref<GameObject>(Template(type)), place, Quaternion::Euler(0, 30, 0), false, false);
        auto* thing = made.Result() ? made.Result()->GetComponent<InteractableGravyObject>() : nullptr;
        if (thing) things.emplace_back(thing, state);
    }
    void BringIntoStates() {
        for (const auto& [thing, state] : things) {
            if (!thing) continue;
            CombatActorBase* actor = thing->combatActor.Get();
            if (actor && state == 0) actor->Die();
            if (actor && state == 1) actor->FreezeIce();
            if (actor && state == 2) actor->FreezeLava();
            if (actor && state == 3) actor->Immortal();
            if (actor && state == 4) actor->ChangeScale(true);
            if (actor || !thing->GORigidbody) continue;
            if (state == 4) thing->ChangeScale(true);
            if (thing->buildingComponent || state == 0) continue;
            // Frozen in the air, or fallen over; high enough that the longest does not stick in the ground.
            thing->fixKinematic = state == 1;
            thing->SetRbKinematic(state == 1);
            thing->transform.SetPosition(thing->transform.Position() + Vector3::Up * (3 + thing->size));
            thing->transform.SetRotation(Quaternion::Euler(80, 20, 10));
        }
    }
    static std::map<GameObjectType, Seen> Look() {
        std::map<GameObjectType, Seen> seen;
        for (const auto& marker : *SaveManager::objectsToSave) {
            const auto* thing = marker ? marker->GetComponent<InteractableGravyObject>() : nullptr;
            if (!thing) continue;
            Seen now{thing->transform.Position(), thing->transform.Rotation(), thing->transform.LocalScale(), {}};
            if (const CombatActorBase* actor = thing->combatActor.Get()) {
                now.state = "side " + std::to_string(int(actor->typeOfActor));
                now.girth = actor->girth;
                if (actor->dead) now.state += ", dead";
                if (actor->freezed) now.state += ", frozen " + std::to_string(int(actor->freezeType));
                if (actor->health && actor->health->immortal) now.state += ", immortal";
                if (actor->dead && thing->rootBone) now.place = thing->rootBone->Position();
            } else if (thing->fixKinematic) {
                now.state = "fixed";
            }
            now.size = thing->height;
            const Body* body = thing->GORigidbody.Get();
            now.loose = body && !body->IsKinematic() && !thing->combatActor &&
                        (thing->transform.Up().y < 0.9f || body->AngularVelocity().Length() > 0.1f);
            seen.emplace(marker->gameObjectType, now);
        }
        return seen;
    }

private:
    std::vector<std::pair<Ref<InteractableGravyObject>, int>> things;
};

constexpr int parts = 5;

class SavedCatalogue : public testing::TestWithParam<int> {
public:
    // This part of the catalogue.
    static std::vector<GameObjectType> Types() {
        TestWorld world;
        std::vector<GameObjectType> types;
        for (const ObjectsCategory& category : GameObjectConfig().objectsCategories)
            for (const GameObjectType type : category.objectTypes)
                if (std::ranges::count(types, type) == 0) types.push_back(type);
        const auto begin = [&](int part) { return types.begin() + int(types.size()) * part / parts; };
        return {begin(GetParam()), begin(GetParam() + 1)};
    }
};

TEST_P(SavedCatalogue, ComesBackAsItWas) {
    // These go their own ways: they fly about, blow up, drive off or dissolve.
    using enum GameObjectType;
    const std::vector restless{Drone, Train, ToiletRembo, ToiletWarhead, Odessa, Plane, Tornado, Fan, TornadoVehicle};
    const std::vector<GameObjectType> types = Types();
    std::map<GameObjectType, Seen> before;
    std::string file;
    {
        FullScene scene;
        for (int i = 0; i < int(types.size()); ++i)
            scene.Put(types[i], {float(i % 12 - 6) * 32 + 16, 0, float(i / 12 - 6) * 32 + 16}, i % 5);
        scene.RunSeconds(0.5);
        scene.BringIntoStates();
        scene.RunSeconds(5);
        before = scene.Look();
        file = PlainJson::Write(SaveManager::Instance()->TakeRecord());
    }
    FullScene later;
    Spawner& spawner = *FindComponent<Spawner>(true);
    spawner.StartRoutine(spawner.SpawnObjects(PlainJson::Read<SaveData>(file).value_or(SaveData())));
    later.RunSeconds(4);
    const auto after = later.Look();
    size_t compared = 0;
    for (const auto& [type, was] : before) {
        if (std::ranges::count(restless, type)) continue;
        const std::string name(NameOf(type));
        const auto found = after.find(type);
        if (found == after.end()) {
            ADD_FAILURE() << name << " is gone";
            continue;
        }
        const Seen& is = found->second;
        const bool dead = was.state.find("dead") != was.state.npos;
        const float farthest = dead ? 0.5f + was.size / 3 : was.loose ? 6 : 0.3f;
        EXPECT_EQ(is.state, was.state) << name;
        EXPECT_LT(Vector3::Distance(is.place, was.place), farthest) << name;
        EXPECT_LT((is.scale - was.scale).Length(), 0.01f) << name;
        EXPECT_NEAR(is.girth, was.girth, 0.01f) << name;
        const auto height = [](const Seen& seen) { return (seen.turn * Vector3::Up).y; };
        if (was.loose) {
            EXPECT_FALSE(height(was) < 0.5f && height(is) > 0.9f) << name << " stands up again";
        } else if (!dead) {
            EXPECT_LT(Quaternion::Angle(is.turn, was.turn), 30) << name;
        }
        ++compared;
    }
    EXPECT_GT(compared, types.size() * 8 / 10);
}

INSTANTIATE_TEST_SUITE_P(Part, SavedCatalogue, testing::Range(0, parts));

}  // namespace
}  // namespace game
