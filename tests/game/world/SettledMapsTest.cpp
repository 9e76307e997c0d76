#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "actors/ActorsController.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Terrain.h"
#include "engine/render/WorldText.h"
#include "game/world/EachMap.h"
#include "scene/Map.h"
#include "support/TestWorld.h"
#include "vehicles/ai/BaseAIControl.h"
#include "vehicles/control/DisappearingText.h"
#include "weapons/WeaponHolder.h"
#include "world/MapData.h"

namespace game {
namespace {

// Whether the body moves on its own: traffic drives, and motors turn what hangs on them.
bool MovesByItself(const Body& body) {
    if (body.IsKinematic() || body.gameObject.GetComponentInChildren<Trundor::BaseAIControl>()) return true;
    for (const Transform* part = &body.transform; part; part = part->Parent())
        if (const auto* hinge = part->gameObject.GetComponent<HingeJoint>(); hinge && hinge->useMotor) return true;
    return false;
}

// A player who comes later finds things as they were put: none was placed on a slope, in a wall or in the air.
TEST_P(EachMap, SettlesWithoutAnythingFallingOver) {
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
    world.RunSeconds(5);
    for (const auto& [body, place] : standing) {
        ASSERT_TRUE(body) << map << ": something is gone from " << place.x << ", " << place.z;
        const Vector3 way = body->WorldCenterOfMass() - place;
        EXPECT_LT(way.WithY(std::min(way.y, 0.0f)).Length(), 1)  // lanterns rise
            << map << ": " << body->Name() << " left " << place.x << ", " << place.y << ", " << place.z;
    }
}

bool IsPartOf(const GameObject& whole, const Collider& collider) {
    for (const Transform* part = &collider.transform; part; part = part->Parent())
        if (&part->gameObject == &whole) return true;
    return false;
}

// Whether the object is meant to stand on the ground. One with a height in the map's file hangs, floats or is sunk on
// purpose.
bool StandsOnTheGround(const MapData& map, const GameObject& object) {
    const Vector3 place = object.GetTransform().Position().WithY(0);
    const auto isIt = [&](const MapData::Thing& thing) {
        if (object.name != (thing.name.empty() ? thing.model : thing.name)) return false;
        const Vector3 from{thing.at.front(), 0, thing.at.back()};
        const Vector3 way = thing.to.empty() ? Vector3() : Vector3(thing.to.front(), 0, thing.to.back()) - from;
        const float along = Math::Clamp01(Vector3::Dot(place - from, way) / std::max(way.SqrLength(), 1e-6f));
        return Vector3::Distance(from + way * along, place) < 0.01f;
    };
    const auto isScattered = [&](const MapData::Scatter& scatter) {
        return std::ranges::count(scatter.models, object.name) > 0;
    };
    bool listed = false;
    for (const MapData::Thing& thing : map.things) {
        if (!isIt(thing)) continue;
        if (thing.at.size() > 2 || thing.afloat || thing.mass > 0) return false;
        listed = true;
    }
    return listed || std::ranges::any_of(map.scatter, isScattered);
}

// Metres of air below the side of the object's foot that hangs highest.
float AirBelow(const GameObject& object, const Terrain* land) {
    constexpr float foot = 0.1f;  // metres: lower edges are round
    const Transform& place = object.GetTransform();
    float most = 0;
    for (const auto* shown : object.GetComponentsInChildren<MeshRenderer>(true))
        for (const Vector3 vertex : shown->mesh ? shown->mesh->vertices : std::vector<Vector3>()) {
            const Vector3 point = shown->transform.TransformPoint(vertex);
            if (place.InverseTransformPoint(point).y > foot) continue;
            float air = land ? point.y - land->HeightAt(point) : INFINITY;
            if (air <= most) continue;
            for (const RaycastHit& hit : Physics().RaycastAll({point + Vector3::Up * 0.4f, Vector3::Down}, 20))
                if (!IsPartOf(object, *hit.collider)) air = std::min(air, point.y - hit.point.y);
            most = std::max(most, air);
        }
    return most;
}

// Height of the highest piece of ground inside a house, in metres above its floor.
float GroundInside(const GameObject& house, const Terrain& land) {
    const Bounds bounds = house.GetTransform().Find("Ceilings")->gameObject.GetComponent<Collider>()->GetBounds();
    const float floor = house.GetTransform().Position().y + 0.12f;
    float highest = -INFINITY;
    for (float x = bounds.Min().x; x < bounds.Max().x; x += 0.5f)
        for (float z = bounds.Min().z; z < bounds.Max().z; z += 0.5f) {
            const Vector3 place{x, floor - 0.05f, z};
            const float ground = land.HeightAt(place) - floor;
            if (ground <= std::max(highest, -0.01f)) continue;
            const auto below = Physics().OverlapSphere(place, 0.01f);
            if (std::ranges::any_of(below, [&](const Collider* it) { return IsPartOf(house, *it); })) highest = ground;
        }
    return highest;
}

// No hill comes through a floor, no foot hangs in the air, no letters hang in front of the sky, and no gun lies where
// nobody can take it.
TEST_P(EachMap, LooksFinished) {
    const std::string& map = GetParam();
    TestWorld world;
    world.SetRepeatable(true);
    SetUpCollisionLayers();
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    GameObject::Create("ActorsController").AddComponent<ActorsController>();
    GetScenes().LoadNow(map, SceneMode::Added);
    world.RunSeconds(1);
    const auto data = Resources().Load<MapData>("maps/" + map);
    ASSERT_TRUE(data);
    const auto* land = FindComponent<Terrain>();
    const auto where = [&](const Transform& thing) {
        const Vector3 at = thing.Position();
        return map + ": " + thing.Name() + " at " + std::to_string(at.x) + ", " + std::to_string(at.z);
    };
    for (const Transform* thing : Map::Instance()->transform.Children()) {
        if (land && thing->Find("Ceilings")) {
            EXPECT_LT(GroundInside(thing->gameObject, *land), -0.01f) << where(*thing);
        }
        if (StandsOnTheGround(*data, thing->gameObject)) {
            EXPECT_LT(AirBelow(thing->gameObject, land), 0.16f) << where(*thing);
        }
    }
    for (const auto* sign : FindComponents<WorldText>(true)) {
        if (sign->Name() != "Sign" || sign->GetComponent<Trundor::DisappearingText>()) continue;
        const Bounds letters = sign->GetBounds();
        const Vector3 side =
            sign->transform.Right() *
            Vector3::Dot(letters.extents, Vector3::Max(sign->transform.Right(), -sign->transform.Right()));
        for (const float part : {-0.95f, -0.5f, 0.0f, 0.5f, 0.95f}) {
            const Vector3 before = letters.center + side * part - sign->transform.Forward() * 0.3f;
            EXPECT_TRUE(Physics().Raycast({before, sign->transform.Forward()}, 1.5f, QueryLayers, Triggers::Ignore))
                << where(sign->transform) << " says " << sign->text << " before nothing";
        }
    }
    for (const auto* pickup : FindComponents<WeaponHolder>()) {
        const Vector3 gun = pickup->transform.Position() + Vector3::Up * 0.95f;
        for (const Collider* near : Physics().OverlapSphere(gun, 0.5f, QueryLayers, Triggers::Ignore))
            EXPECT_TRUE(IsPartOf(pickup->gameObject, *near)) << where(pickup->transform) << " is in " << near->Name();
    }
}

}  // namespace
}  // namespace game
