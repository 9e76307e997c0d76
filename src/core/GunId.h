#pragma once

// Ids of the guns of rooms that the code names. They are sent to other devices, so they never change. All guns with
// their ids stand in Firearms.h, and the tools in play/Gadgets.cpp.
namespace game::TarnwickOnline::GunId {

inline constexpr int Rifle = 0, Crowbar = 5, GravityGun = 8, ToolGun = 9;

// Ids for hits by something else: no gun at all, the gun of a vehicle, and the map.
inline constexpr int None = -2, OfVehicle = -1, OfWorld = 103;

}  // namespace game::TarnwickOnline::GunId
