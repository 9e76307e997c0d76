/*
 * Measures frames with about 300 projectiles in the air above 2,000 boxes. Each Step counts the
 * active projectiles, fires as many guns as are needed to reach the target, and times only the
 * world's step after that. The constructor runs 120 such steps to fill the air, and Run takes 600
 * more for the median and the average count. The limit shrinks with that average, so a run with
 * fewer shots is also allowed less time.
 */
#include <algorithm>
#include <filesystem>
#include <vector>

#include "Compare.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/physics/BoxCollider.h"
#include "online/vehicles/guns/GunParts.h"
#include "online/vehicles/guns/Projectile.h"
#include "online/vehicles/guns/ProjectileWeaponUnit.h"

using namespace game;
using namespace game::DraxumCOnline::Orvennic;

namespace {

constexpr size_t wanted = 300;

// Guns of all kinds that fire over a town of boxes.
class Barrage {
public:
    Barrage() {
        World::Scope scope(world);
        Log::PrintFrom(LogKind::Exception);
        Files::SetRoot(std::filesystem::temp_directory_path() / "kelvary-benchmark");
        SetUpCollisionLayers();
        // A grid of 40 columns and 50 rows, 25 apart: house 41 is in column 1 of row 1, at x =
        // -475 and z = 25.
        for (int i = 0; i < 2000; ++i) {
            GameObject& house = GameObject::Create("House");
            house.GetTransform().SetPosition({float(i % 40) * 25 - 500, 5, float(i / 40) * 25});
            house.AddComponent<BoxCollider>().SetSize({10, 10, 10});
        }
        // Ten guns of each kind in one row, from x = -450 to x = 420.
        for (int i = 0; i < 30; ++i) {
            GameObject& gun = GameObject::Create("Gun");
            gun.GetTransform().SetPosition({float(i) * 30 - 450, 13, -10});
            constexpr const char* shots[] = {"Shell", "Bolt", "Missile"};
            barrels.push_back(&AddBarrel(gun, shots[i % 3]));
        }
        // Must come after the guns are made, as Step takes a remainder by the number of barrels.
        for (int i = 0; i < 120; ++i) Step();
    }

    // Median microseconds of a frame, and the average number of shots in flight.
    std::pair<double, double> Run() {
        std::vector<double> frames;
        double shots = 0;
        for (int i = 0; i < 600; ++i) {
            frames.push_back(1e6 * Step());
            shots += double(flying) / 600;
        }
        std::ranges::nth_element(frames, frames.begin() + 300);
        return {frames[300], shots};
    }

private:
    double Step() {
        World::Scope scope(world);
        // Taken before firing, so shots fired in this frame are first counted in the next one.
        flying = size_t(std::ranges::count_if(FindComponents<Projectile>(),
                                              [](const Projectile* shot) { return shot->gameObject.ActiveSelf(); }));
        // With 280 in flight 20 guns fire, and with 300 or more none. The index carries on from
        // frame to frame, so that the guns take turns.
        for (size_t i = flying; i < wanted; ++i) barrels[next++ % barrels.size()]->Fire();
        return MeasureWork([&] { world.Step(1.0 / 60); });
    }

    World world;
    std::vector<ProjectileWeaponUnit*> barrels;
    size_t next = 0, flying = 0;
};

}  // namespace

// A frame with 300 shots in flight, against the 2 ms that they may take.
void BenchmarkShots() {
    const auto [frame, shots] = Barrage().Run();
    // An average of 270 shots, for example, gives a limit of 1,800 microseconds.
    const double allowed = 2000 * shots / wanted;
    std::printf("shots_300 %.2f %.2f %.2f\n", frame, allowed, frame / allowed);
}
