#pragma once

#include "engine/base/GameObject.h"
#include "modes/roleplay/houses/PropertyConfig.h"

// The role-play city. Its streets, houses and places are in assets/maps/Rp_City.json. Each function below adds what one
// part of life in the city needs at those places. `city` is the parent of all places; GetPlace finds one by its name.
namespace game::RpCity {

// Finds one of the places below. Each faces the direction of its front. Names after a slash are children of the place.
//   Plot_0 … Plot_9              middle of a square to build on, PlotSide long; /Buyer in front of its gate, /Sign at
//                                the foot of the board beside it
//   HousePlot_0 … HousePlot_24   middle of the ground for a house; /Buyer on the pavement in front of it
//   PoliceStation, FireStation   with the parking places PoliceCar_0 … 2 and FireTruck_0 … 1
//   Prison                       with /Cell_0 … 2 and /Exit, which is outside
//   Restaurant_0 … 3             in front of the door; tagged "RestaurantPoint"
//   BusRoute_0 … 2               tagged "BusRoute", with /Stop_0 and so on, at the kerb and facing the road
//   BusPoint_0 … 2               parking places of buses
//   Atm_0 … 5                    a cash machine, with its screen in front
Transform& GetPlace(GameObject& city, std::string_view name);

inline constexpr int PlotCount = 10, HousePlotCount = 25;
inline constexpr float PlotSide = 16;  // metres

// The size of house that fits on a plot.
constexpr PropertyConfig::PropertySize SizeOfHousePlot(int plot) {
    using enum PropertyConfig::PropertySize;
    return plot < 10 ? Small : plot < 19 ? Medium : Large;
}
// The ground that a house of this size may cover, including steps and roof, in metres. x runs along the street.
constexpr Vector3 HouseGround(PropertyConfig::PropertySize size) {
    using enum PropertyConfig::PropertySize;
    return size == Small ? Vector3(8, 0, 8) : size == Medium ? Vector3(10, 0, 10) : Vector3(14, 0, 12);
}

void AddPlots(GameObject& city);
void AddHouses(GameObject& city);
void AddQuestPoints(GameObject& city);
void AddPolice(GameObject& city);
void AddCashMachines(GameObject& city);

}  // namespace game::RpCity
