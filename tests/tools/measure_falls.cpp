// Lets everything loose in the catalogue fall, and counts what ends in the ground or hangs above it:
//     measure_falls [--turns 3]
// Run it before and after a change to the physics: what helps one thing often harms another.
#include <cmath>
#include <cstdio>
#include <cstring>
#include <optional>
#include <random>
#include <set>

#include "engine/base/Log.h"
#include "engine/base/Scenes.h"
#include "engine/physics/Body.h"
#include "engine/physics/Wheel.h"
#include "engine/render/Terrain.h"
#include "game/vehicles/TestTrack.h"

using namespace game;

namespace {

struct Ground {
    const char* name;
    float thickness;  // metres; 0: the meadow of a map
    float speed;      // metres a second at which it rises
};
constexpr Ground grounds[] = {
    {"meadow", 0, 0}, {"floor", 0.2f, 0}, {"thin floor", 0.02f, 0}, {"rising", 0.2f, 1}, {"sinking", 0.2f, -2}};

struct Fallen {
    int number = 0, inGround = 0, inAir = 0;
    std::set<std::string> names;  // of those that are in the ground or in the air
};

// Things that one can carry, or vehicles.
std::vector<GameObjectType> FindLoose(bool vehicles) {
    const TestTrack track;
    std::vector<GameObjectType> found;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, row] : chapter.rows) {
            const auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            const bool wanted =
                vehicles ? row.archetype == "vehicle" : row.archetype == "prop" || row.archetype == "furniture";
            if (wanted && original && original->GetComponent<Body>()) found.push_back(type);
        }
    return found;
}

// The box around everything solid of a thing.
Bounds Extent(const GameObject& thing) {
    std::optional<Bounds> all;
    for (const Collider* part : thing.GetComponentsInChildren<Collider>()) {
        if (part->IsTrigger()) continue;
        if (all)
            all->Encapsulate(part->GetBounds());
        else
            all = part->GetBounds();
    }
    return all.value_or(Bounds());
}

void Drop(const std::vector<GameObjectType>& types, const Ground& ground, float height, unsigned turn, Fallen& fallen) {
    TestWorld world;
    SetUpCollisionLayers();
    Body* floor = nullptr;
    const Terrain* meadow = nullptr;
    if (ground.thickness == 0) {
        GetScenes().LoadNow("Flatgrass");
        meadow = FindComponent<Terrain>();
    } else {
        GameObject& slab = GameObject::Create("Floor");
        slab.AddComponent<BoxCollider>().SetSize({2000, ground.thickness, 2000});
        floor = &slab.AddComponent<Body>();
        floor->SetKinematic(true);
    }
    const auto surface = [&](Vector3 place) {
        return meadow ? meadow->HeightAt(place) : floor->Position().y + ground.thickness / 2;
    };

    std::mt19937 dice(turn);
    std::uniform_real_distribution<float> any(-1, 1);
    std::vector<Body*> bodies;
    for (size_t i = 0; i < types.size(); ++i) {
        GameObject& thing = TestTrack::Spawn(types[i], {float(i % 16) * 12 - 90, 100, float(i / 16) * 12 - 80});
        Transform& place = thing.GetTransform();
        place.SetRotation(Quaternion(any(dice), any(dice), any(dice), any(dice)).Normalized());
        place.SetPosition(place.Position() -
                          Vector3::Up * (Extent(thing).Min().y - surface(place.Position()) - height));
        bodies.push_back(thing.GetComponent<Body>());
        bodies.back()->SetAngularVelocity(Vector3(any(dice), any(dice), any(dice)) * 5);
    }
    for (int step = 0; step < 600; ++step) {
        if (ground.speed != 0) floor->MoveTo(floor->Position() + Vector3::Up * ground.speed * 0.02f);
        world.Step(0.02);
    }

    for (size_t i = 0; i < types.size(); ++i) {
        const Body& body = *bodies[i];
        const Bounds bounds = Extent(body.gameObject);
        const auto wheels = body.GetComponentsInChildren<engine::Wheel>();
        const bool stands = std::ranges::any_of(wheels, &engine::Wheel::IsGrounded);
        const float level = surface(bounds.center);
        const bool inGround = bounds.center.y < level;
        const bool inAir = bounds.Min().y > level + 0.3f && !stands;
        ++fallen.number;
        fallen.inGround += inGround;
        fallen.inAir += inAir;
        if (inGround || inAir) fallen.names.emplace(NameOf(types[i]));
    }
}

}  // namespace

int main(int count, char** arguments) {
    Log::PrintFrom(LogKind::Exception);
    const int turns = count == 3 && !std::strcmp(arguments[1], "--turns") ? std::atoi(arguments[2]) : 1;
    std::printf("%-10s %-10s %6s %7s %9s %6s\n", "", "onto", "from m", "number", "in ground", "in air");
    for (const bool vehicles : {false, true}) {
        const std::vector<GameObjectType> types = FindLoose(vehicles);
        for (const Ground& ground : grounds)
            for (const float height : {1.0f, 10.0f, 30.0f}) {
                Fallen fallen;
                for (int turn = 0; turn < turns; ++turn) Drop(types, ground, height, unsigned(turn), fallen);
                std::printf("%-10s %-10s %6.0f %7d %9d %6d ", vehicles ? "vehicles" : "things", ground.name, height,
                            fallen.number, fallen.inGround, fallen.inAir);
                for (const std::string& name : fallen.names) std::printf(" %s", name.c_str());
                std::printf("\n");
                std::fflush(stdout);
            }
    }
}
