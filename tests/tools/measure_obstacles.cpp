// Lets all vehicles drive against posts, doorways and steps, and counts where they get stuck:
//     measure_obstacles [TYPE...]
// A vehicle slips past a post that it only clips, climbs low steps, and gets back out of every doorway that it rams.
#include "Drive.h"
#include "engine/base/Log.h"

using namespace game;

namespace {

bool IsInGround(const Drive& drive) { return drive.Place().y < -0.1f; }

void ClipPost(GameObjectType type, float overlap, float speed, FaultTable& table) {
    Drive drive(type);
    const float side = SolidBounds(drive.vehicle).Max().x, post = drive.Front() + 4;
    drive.AddBox({side - overlap + 0.15f, 2, post}, {0.3f, 4, 0.3f});
    drive.Go(speed, 3);
    table.Count(type, {drive.Place().z < post, IsInGround(drive)});
}

// The driver is off the middle by `aside`. After the crash he tries to back off.
void RamDoorway(GameObjectType type, float width, float aside, float speed, FaultTable& table) {
    Drive drive(type);
    for (const float side : {-1.0f, 1.0f}) drive.AddBox({side * (width / 2 + 0.7f) + aside, 1.5f, 14}, {1.4f, 3, 0.2f});
    drive.Go(speed, 3);
    drive.driver.Acceleration = 0;
    drive.RunSeconds(1);
    const bool inGround = IsInGround(drive);
    const float reached = drive.Place().z;
    drive.driver.BrakeReverse = 1;
    drive.RunSeconds(5);
    table.Count(type, {reached < 17 && drive.Place().z > reached - 1.5f, inGround});
}

void ClimbStep(GameObjectType type, float height, float speed, FaultTable& table) {
    Drive drive(type);
    const float step = drive.Front() + 3;
    drive.AddBox({0, height / 2, step + 100}, {40, height, 200});
    drive.Go(speed, 2.5);
    table.Count(type, {drive.Place().z < step + 2, IsInGround(drive)});
}

}  // namespace

int main(int count, char** arguments) {
    Log::PrintFrom(LogKind::Exception);
    const auto types = Drive::FindVehicles({arguments + 1, arguments + count});
    FaultTable table({"stuck", "in the ground"});
    for (const int centimetres : {2, 5, 10, 20}) {
        for (const GameObjectType type : types)
            for (const float speed : {8.0f, 14.0f, 20.0f, 30.0f})
                ClipPost(type, float(centimetres) / 100, speed, table);
        table.EndLine("post, clipped by " + std::to_string(centimetres) + " cm");
    }
    for (const int centimetres : {120, 160, 200}) {
        for (const GameObjectType type : types)
            for (const float speed : {13.0f, 17.0f, 21.0f, 25.0f})
                for (const float aside : {-0.2f, 0.0f, 0.2f})
                    RamDoorway(type, float(centimetres) / 100, aside, speed, table);
        table.EndLine("doorway of " + std::to_string(centimetres) + " cm");
    }
    for (const int centimetres : {10, 20, 30, 40}) {
        for (const GameObjectType type : types)
            for (const float speed : {5.0f, 10.0f, 20.0f, 30.0f})
                ClimbStep(type, float(centimetres) / 100, speed, table);
        table.EndLine("step of " + std::to_string(centimetres) + " cm");
    }
    table.PrintSum();
}
