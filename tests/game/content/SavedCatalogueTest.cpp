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
    float girth = 0;       // of an actor
    bool tumbles = false;  // and may still fall to this side or that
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
            // Frozen in the air, or fallen over.
            thing->fixKinematic = state == 1;
            thing->SetRbKinematic(state == 1);
            thing->transform.SetPosition(thing->transform.Position() + Vector3::Up * 3);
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
            if (const Body* body = thing->GORigidbody.Get(); body && !thing->combatActor)
                now.tumbles = body->AngularVelocity().Length() > 0.1f;
            seen.emplace(marker->gameObjectType, now);
        }
        return seen;
    }

private:
    std::vector<std::pair<Ref<InteractableGravyObject>, int>> things;
};

TEST(SavedCatalogue, EverythingComesBackAsItWas) {
    std::vector<GameObjectType> types;
    {
        TestWorld world;
        for (const ObjectsCategory& category : GameObjectConfig().objectsCategories)
            for (const GameObjectType type : category.objectTypes)
                if (std::ranges::count(types, type) == 0) types.push_back(type);
    }
    // These go their own ways: they fly about, blow up, drive off or dissolve.
    using enum GameObjectType;
    const std::vector restless{Drone, Train, ToiletRembo, ToiletWarhead, Odessa, Plane, Tornado, Fan, TornadoVehicle};
    constexpr size_t batch = 144;
    size_t compared = 0;
    for (size_t from = 0; from < types.size(); from += batch) {
        std::map<GameObjectType, Seen> before;
        std::string file;
        {
            FullScene scene;
            for (size_t i = from; i < std::min(from + batch, types.size()); ++i) {
                const int cell = int(i - from);
                scene.Put(types[i], {float(cell % 12 - 6) * 32 + 16, 0, float(cell / 12 - 6) * 32 + 16}, int(i % 5));
            }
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
            EXPECT_EQ(is.state, was.state) << name;
            EXPECT_LT(Vector3::Distance(is.place, was.place), dead          ? 0.5f + was.size / 3
                                                              : was.tumbles ? 3
                                                                            : 0.3f)
                << name;
            EXPECT_LT((is.scale - was.scale).Length(), 0.01f) << name;
            EXPECT_NEAR(is.girth, was.girth, 0.01f) << name;
            if (!dead && !was.tumbles) EXPECT_LT(Quaternion::Angle(is.turn, was.turn), 30) << name;
            ++compared;
        }
    }
    EXPECT_GT(compared, types.size() * 9 / 10);
}

}  // namespace
}  // namespace game
