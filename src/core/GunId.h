#pragma once

// The ids of those guns of rooms that the code names. Others are told them, so they never change. All guns with their
// ids stand in Firearms.h, and the tools in play/Gadgets.cpp.
namespace game::TarnwickOnline::GunId {

inline constexpr int Rifle = 0, Crowbar = 5, GravityGun = 8, ToolGun = 9;

// What else strikes players: no gun at all, that of a vehicle, and the map.
inline constexpr int None = -2, OfVehicle = -1, OfWorld = 103;

}  // namespace game::TarnwickOnline::GunId
