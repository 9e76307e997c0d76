#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

// A vehicle that there is only in rooms: no thing of the catalogue, but a network template "Prefabs/Vehicles/" and its
// name. Registered beside its class, it stands in the spawn panel of the maps that list it among their own items:
//
//     const RoomVehicle tank("OnlineTank", "Moon Tank");
struct RoomVehicle {
    RoomVehicle(std::string name, std::string title, std::string folder = "Prefabs/Vehicles/");

    std::string name, title, folder;

    std::string Template() const { return folder + name; }
    static const std::vector<RoomVehicle>& All();  // by name
    static const RoomVehicle* Find(std::string_view name);
};

}  // namespace game
