#include <gtest/gtest.h>

#include <set>

#include "actors/ActorsController.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/HingeJoint.h"
#include "game/world/EachMap.h"
#include "support/TestWorld.h"
#include "vehicles/ai/BaseAIControl.h"

namespace game {
namespace {

// Traffic drives, and wheels turn what hangs on them.
bool MovesByItself(const Body& body) {
    if (body.IsKinematic() || body.gameObject.GetComponentInChildren<Trundor::BaseAIControl>()) return true;
    for (const Transform* part = &body.transform; part; part = part->Parent())
        if (const auto* hinge = part->gameObject.GetComponent<HingeJoint>(); hinge && hinge->useMotor) return true;
    return false;
}

// Whoever comes later finds things as they were put: nothing stood on a slope, in a wall or in the air.
TEST_P(EachMap, SettlesWithoutAnythingFallingOver) {
    const std::set<std::string> hardlyFurnished{"KelvaryRoom",   "HotelPortals",  "FlatgrassArena", "SoccerPlay",
                                                "Galaxy_Online", "StealBrainrot", "Winter",         "GeneratedMaze",
                                                "Backfloors",    "SquidGame",     "SprankMod"};
    const std::string& map = GetParam();
    TestWorld world;
    world.SetRepeatable(true);
    SetUpCollisionLayers();
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    GameObject::Create("ActorsController").AddComponent<ActorsController>();
    GetScenes().LoadNow(map, SceneMode::Added);
    world.RunFrames(2);
    std::vector<std::pair<Ref<Body>, Vector3>> standing;
    for (Body* body : FindComponents<Body>())
        if (!MovesByItself(*body)) standing.push_back({Ref<Body>(body), body->WorldCenterOfMass()});
    EXPECT_TRUE(standing.size() > 20 || hardlyFurnished.contains(map)) << map;
    world.RunSeconds(5);
    for (const auto& [body, place] : standing) {
        ASSERT_TRUE(body) << map << ": something is gone from " << place.x << ", " << place.z;
        const Vector3 way = body->WorldCenterOfMass() - place;
        EXPECT_LT(way.WithY(std::min(way.y, 0.0f)).Length(), 1)  // lanterns rise
            << map << ": " << body->Name() << " left " << place.x << ", " << place.y << ", " << place.z;
    }
}

}  // namespace
}  // namespace game
