#pragma once

#include "engine/base/GameObject.h"
#include "modes/roleplay/houses/PropertyConfig.h"

// The role-play city. Its streets, houses and places stand in assets/maps/Rp_City.json; each function below puts on
// those places what belongs to one part of life there. `city` holds them all: GetPlace finds one by its name.
namespace game::RpCity {

// All of them look where their front is. Those with a slash are children of the place before it.
//   Plot_0 … Plot_9              middle of a square to build on, PlotSide a side; /Buyer before its gate, /Sign the
//   foot
//                                of the board beside it
//   HousePlot_0 … HousePlot_24   middle of the ground on which a house rises; /Buyer on the pavement before it
//   PoliceStation, FireStation   with the parking places PoliceCar_0 … 2 and FireTruck_0 … 1
//   Prison                       with /Cell_0 … 2 and /Exit, outside
//   Restaurant_0 … 3             before the door; tagged "RestaurantPoint"
//   BusRoute_0 … 2               tagged "BusRoute", with /Stop_0 and on, at the kerb and looking at the road
//   BusPoint_0 … 2               where buses are parked
//   Atm_0 … 5                    where a cash machine stands; its screen looks forward
Transform& GetPlace(GameObject& city, std::string_view name);

inline constexpr int PlotCount = 10, HousePlotCount = 25;
inline constexpr float PlotSide = 16;  // metres

// Which size of house a plot takes.
constexpr PropertyConfig::PropertySize SizeOfHousePlot(int plot) {
    using enum PropertyConfig::PropertySize;
    return plot < 10 ? Small : plot < 19 ? Medium : Large;
}
// The ground that houses of a size may cover, with steps and roof, in metres; x along the street.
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
