// In a room of two, a player drives a car into things that stand on a meadow, fall onto it or fly over it. Counts how
// often they stop the car or throw it up:
//     measure_crashes [TYPE...]
// Things of a friend should give way as easily as the driver's own. Only a helicopter is too heavy for the car.
#include "Measure.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "game/online/MapRoom.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"

using namespace game;

namespace {

constexpr int driver = 0, friendOfDriver = 1;
constexpr Vector3 start(-6, 0.2f, 38);  // of the car, which drives north over level grass where nothing else stands

// A way in which a thing moves once the car is near. Until then it stands 30 m ahead of the car.
struct Motion {
    std::string name;
    std::optional<Vector3> from;  // where it starts, in metres from its place; none: it goes on standing there
    Vector3 velocity;
};
const Motion motions[] = {{"stands", {}, {}},
                          {"falls", Vector3(0, 1.7f, -2), {}},
                          {"flies across", Vector3(-5, 1.2f, -2), {7, 2.5f, 0}},
                          {"flies at the car", Vector3(0, 1, 6), {0, 2.5f, -9}}};

class Road : public MapRoom {
public:
    Road() : MapRoom("Flatgrass", 2) {
        for (const int player : {driver, friendOfDriver}) {
            (*this)[player].SetRepeatable(true);
            SetLine(player, 0.03, 0.005);
        }
    }

    // Returns the view of the new thing.
    int Put(int owner, GameObjectType type, Vector3 place) {
        auto as = As(owner);
        const auto* shell =
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, place, {}, true, false, "");
        return ViewOf(shell->gameObject)->Id();
    }
    // The thing as it is on the device of this player; null if it is gone.
    InteractableGravyObject* Thing(int player, int view) {
        auto as = As(player);
        const NetworkView* shell = Realtime().FindView(view);
        return shell ? shell->GetComponentInChildren<InteractableGravyObject>(true) : nullptr;
    }
    void Clear(int view) {
        for (const int player : {driver, friendOfDriver}) {
            auto as = As(player);
            if (auto* thing = Thing(player, view)) Remove(thing->gameObject);
        }
        RunSeconds(0.3);
    }

    // The thing stands beside the middle of the car's way by `aside`, in metres.
    void Crash(GameObjectType type, int owner, const Motion& motion, float aside, FaultTable& table) {
        const int car = Put(driver, GameObjectType::WhiteCar, start);
        const int thing = Put(owner, type, start + Vector3(aside, 0, 30));
        RunSeconds(2);
        {
            auto as = As(driver);
            ViewController::Instance()->ActivateCar(*Thing(driver, car)->GetComponent<IVehicle>());
            Input().Press(Key::W);
        }
        float before = 0, slowest = 1000, highest = 0;  // metres a second, and metres
        bool isNear = false;
        for (int frame = 0; frame < 360; ++frame) {
            Step();
            const auto* driven = Thing(driver, car);
            if (!driven) break;
            const Vector3 place = driven->transform.Position();
            const float speed = driven->rb->Velocity().z;
            if (!isNear && place.z > start.z + 18) {
                isNear = true;
                before = speed;
                if (motion.from) Throw(owner, thing, motion);
            }
            if (isNear && place.z < start.z + 50) slowest = std::min(slowest, speed);
            highest = std::max(highest, place.y - start.y);
        }
        {
            auto as = As(driver);
            Input().Release(Key::W);
            ViewController::Instance()->ActivateCharacter(false);
        }
        const bool isStopped = slowest < before * 0.4f;
        const bool isThrownUp = highest > 1;
        table.Count(type, {isStopped, isThrownUp});
        Clear(car);
        Clear(thing);
    }

private:
    void Throw(int owner, int view, const Motion& motion) {
        auto as = As(owner);
        InteractableGravyObject& thing = *Thing(owner, view);
        thing.SetRbKinematic(false);
        thing.transform.SetPosition(thing.transform.Position() + *motion.from);
        thing.SetRbVelocity(motion.velocity);
    }
};

}  // namespace

int main(int count, char** arguments) {
    Log::PrintFrom(LogKind::Exception);
    std::vector<std::string> names(arguments + 1, arguments + count);
    if (names.empty()) names = {"Chair", "Barrel", "Fridge", "Table", "Sofa", "Bike", "VehicleHellicopter", "AirBoard"};
    const auto types =
        FindTypes(names, [](const CatalogueRow&, const GameObject& original) { return original.GetComponent<Body>(); });
    FaultTable table({"stopped", "thrown up"});
    for (const Motion& motion : motions)
        for (const int owner : {driver, friendOfDriver}) {
            Road road;
            for (const GameObjectType type : types)
                for (const float aside : {-0.5f, 0.3f}) road.Crash(type, owner, motion, aside, table);
            table.EndLine((owner == driver ? "own thing " : "friend's thing ") + motion.name);
        }
    table.PrintSum();
}
