// Drives vehicles of the catalogue on a level road and prints what they can do:
//     measure_vehicles [--fps 30] [TYPE...]
#include <cstdio>
#include <cstring>

#include "engine/base/Log.h"
#include "game/vehicles/TestTrack.h"

int main(int count, char** arguments) {
    using namespace game;
    Log::PrintFrom(LogKind::Error);
    int framesPerSecond = 60;
    std::vector<std::string> wanted;
    for (int i = 1; i < count; ++i)
        if (!std::strcmp(arguments[i], "--fps") && i + 1 < count)
            framesPerSecond = std::max(1, std::atoi(arguments[++i]));
        else
            wanted.emplace_back(arguments[i]);

    std::vector<GameObjectType> types;
    for (const auto& [type, handling] : TestTrack::FindAll("vehicle"))
        if (wanted.empty() || std::ranges::count(wanted, std::string(NameOf(type)))) types.push_back(type);
    std::printf("%-22s %8s %8s %8s %8s %8s %8s %8s\n", "", "top m/s", "half s", "stop m", "circle m", "upright",
                "drift m", "back m/s");
    for (const GameObjectType type : types) {
        const DriveFigures f = DriveFigures::Measure(type, framesPerSecond);
        std::printf("%-22s %8.1f %8.1f %8.1f %8.1f %8.2f %8.1f %8.1f\n", std::string(NameOf(type)).c_str(), f.topSpeed,
                    f.halfTime, f.stopping, f.circle, f.uprightest, f.drift, f.reverse);
    }
}
