#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

// A vehicle that only rooms have. It is not from the catalogue, but has a network template named "Prefabs/Vehicles/"
// and its name. A static object beside its class registers it, and the spawn panel offers it on maps that list it among
// their own items:
//
//     const RoomVehicle tank("OnlineTank", "Moon Tank");
struct RoomVehicle {
    RoomVehicle(std::string name, std::string title, std::string folder = "Prefabs/Vehicles/");

    std::string name, title, folder;

    std::string Template() const { return folder + name; }
    static const std::vector<RoomVehicle>& All();  // sorted by name
    static const RoomVehicle* Find(std::string_view name);
};

}  // namespace game
