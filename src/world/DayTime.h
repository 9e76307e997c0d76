#pragma once

#include <memory>

#include "engine/render/Sky.h"
#include "world/MapData.h"

namespace game {

constexpr float nightHour = 24;

// Sets the sky of the open map to this hour, from 0 to 24. Lamps and windows shine while it is dark.
void SetHour(float hour);
// The hour that the open map has by itself.
float DayHour();
// Sets the sky to midnight, or back to the map's own hour. At night the player has his flashlight.
void SetNight(bool night);

std::shared_ptr<const SkyProfile> MakeWeather(const MapData::Sky& data);

}  // namespace game
