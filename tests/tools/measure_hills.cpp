// Lets all vehicles climb slopes, jump from ramps and stand on hills, and counts what goes wrong:
//     measure_hills [TYPE...]
// Everything climbs 10 degrees, and parked vehicles stay where they are up to 30 degrees. Heavy and weak vehicles may
// get stuck on steeper slopes.
#include "Drive.h"
#include "engine/base/Log.h"

using namespace game;

namespace {

// A slab whose upper side rises northwards from `foot`, on the ground.
void AddSlope(TestTrack& track, float foot, float degrees, float length) {
    const Quaternion slope = Quaternion::Euler(-degrees, 0, 0);
    track.AddBox(Vector3(0, 0, foot) + slope * Vector3(0, -0.3f, length / 2), {14, 0.6f, length})
        .GetTransform()
        .SetRotation(slope);
}

bool LiesOver(const GameObject& vehicle) { return vehicle.GetTransform().Up().y < 0.5f; }

// The vehicle comes to the slope with this speed, in metres a second.
void DriveUp(GameObjectType type, float degrees, float length, float speed, FaultTable& table) {
    Drive drive(type);
    AddSlope(drive, drive.Front() + 3, degrees, length);
    drive.Go(speed, 7);
    const bool isStuck = drive.Place().z < 25, isInGround = drive.Place().y < -0.1f;
    table.Count(type, {isStuck, LiesOver(drive.vehicle), isInGround, false});
}

void Park(GameObjectType type, float degrees, FaultTable& table) {
    TestTrack track;
    track.SetRepeatable(true);
    AddSlope(track, 0, degrees, 60);
    GameObject& vehicle = TestTrack::Spawn(type);
    const Quaternion slope = Quaternion::Euler(-degrees, 0, 0);
    vehicle.GetTransform().SetPose(slope * Vector3(0, 0.1f, 30), slope);
    track.RunSeconds(2);
    const Vector3 parked = vehicle.GetTransform().Position();
    track.RunSeconds(8);
    const float moved = Vector3::Distance(vehicle.GetTransform().Position(), parked);
    table.Count(type, {false, LiesOver(vehicle), false, moved > 0.5f});
}

}  // namespace

int main(int count, char** arguments) {
    Log::PrintFrom(LogKind::Exception);
    const auto types = Drive::FindVehicles({arguments + 1, arguments + count});
    FaultTable table({"stuck", "turned over", "in the ground", "rolled away"});
    for (const int degrees : {10, 20, 30, 40}) {
        for (const GameObjectType type : types) DriveUp(type, float(degrees), 120, 8, table);
        table.EndLine("up a slope of " + std::to_string(degrees) + " degrees");
    }
    for (const int degrees : {8, 15, 25, 35}) {
        for (const GameObjectType type : types)
            for (const float speed : {8.0f, 16.0f, 25.0f, 36.0f}) DriveUp(type, float(degrees), 8, speed, table);
        table.EndLine("over a ramp of " + std::to_string(degrees) + " degrees");
    }
    for (const int degrees : {10, 20, 30, 45}) {
        for (const GameObjectType type : types) Park(type, float(degrees), table);
        table.EndLine("parked at " + std::to_string(degrees) + " degrees");
    }
    table.PrintSum();
}
