// Lets everything loose in the catalogue fall, and counts what ends in the ground or hangs above it:
//     measure_falls [TYPE...]
// Nothing should. What helps one thing often harms another.
#include <random>

#include "Measure.h"
#include "engine/base/Log.h"
#include "engine/base/Scenes.h"
#include "engine/physics/Body.h"
#include "engine/physics/Wheel.h"
#include "engine/render/Terrain.h"

using namespace game;

namespace {

struct Ground {
    std::string name;
    float thickness;  // metres; 0: the meadow of a map
    float speed;      // metres a second at which it rises
};
const Ground grounds[] = {{"a meadow", 0, 0},
                          {"a floor", 0.2f, 0},
                          {"a thin floor", 0.02f, 0},
                          {"a rising lift", 0.2f, 1},
                          {"a sinking lift", 0.2f, -2}};

// Lets a floor rise or sink for eleven seconds.
struct Mover : Component {
    float speed = 0;  // metres a second upwards
    int steps = 0;

    void PhysicsStep() override {
        auto& floor = *GetComponent<Body>();
        if (steps++ < 11 * 50) floor.MoveTo(floor.Position() + Vector3::Up * speed / 50);
    }
};

// Drops all things at once, far from each other. Each is turned and spun at random.
void Drop(const std::vector<GameObjectType>& types, const Ground& ground, float height, FaultTable& table) {
    TestWorld world;
    world.SetRepeatable(true);
    SetUpCollisionLayers();
    const Body* floor = nullptr;
    const Terrain* meadow = nullptr;
    if (ground.thickness == 0) {
        GetScenes().LoadNow("Flatgrass");
        meadow = FindComponent<Terrain>();
        for (Collider* tree : FindComponents<Collider>())  // everything but the grass
            if (!tree->GetComponent<Terrain>()) tree->SetEnabled(false);
    } else {
        GameObject& slab = GameObject::Create("Floor");
        slab.AddComponent<BoxCollider>().SetSize({400, ground.thickness, 400});
        slab.AddComponent<Body>().SetKinematic(true);
        slab.AddComponent<Mover>().speed = ground.speed;
        floor = slab.GetComponent<Body>();
    }
    const auto levelAt = [&](Vector3 place) {
        return meadow ? meadow->HeightAt(place) : floor->Position().y + ground.thickness / 2;
    };

    std::mt19937 dice;
    std::uniform_real_distribution<float> any(-1, 1);
    std::vector<const GameObject*> things;
    for (size_t i = 0; i < types.size(); ++i) {
        GameObject& thing = TestTrack::Spawn(types[i], {float(i % 16) * 15 - 110, 100, float(i / 16) * 15 - 60});
        Transform& place = thing.GetTransform();
        place.SetRotation(Quaternion(any(dice), any(dice), any(dice), any(dice)).Normalized());
        const float above = SolidBounds(thing).Min().y - levelAt(place.Position());
        place.SetPosition(place.Position() + Vector3::Up * (height - above));
        thing.GetComponent<Body>()->SetAngularVelocity(Vector3(any(dice), any(dice), any(dice)) * 5);
        things.push_back(&thing);
    }
    world.RunSeconds(12);

    for (size_t i = 0; i < types.size(); ++i) {
        const Bounds bounds = SolidBounds(*things[i]);
        const float level = levelAt(bounds.center);
        const bool standsOnWheels =
            std::ranges::any_of(things[i]->GetComponentsInChildren<engine::Wheel>(), &engine::Wheel::IsGrounded);
        const bool inGround = bounds.center.y < level;
        const bool inAir = bounds.Min().y > level + 0.3f && !standsOnWheels;
        table.Count(types[i], {inGround, inAir});
    }
}

}  // namespace

int main(int count, char** arguments) {
    Log::PrintFrom(LogKind::Exception);
    const auto types =
        FindTypes({arguments + 1, arguments + count}, [](const CatalogueRow& row, const GameObject& original) {
            const bool isLoose = row.archetype == "prop" || row.archetype == "furniture" || row.archetype == "vehicle";
            return isLoose && original.GetComponent<Body>() && row.type != "TornadoVehicle";  // that one hovers
        });
    FaultTable table({"in the ground", "in the air"});
    for (const Ground& ground : grounds)
        for (const int height : {1, 10, 30}) {
            Drop(types, ground, float(height), table);
            table.EndLine("onto " + ground.name + " from " + std::to_string(height) + " m");
        }
    table.PrintSum();
}
