#pragma once

#include <memory>

#include "engine/render/Sky.h"
#include "world/MapData.h"

namespace game {

constexpr float nightHour = 24;

// Sets the sky of the open map to this hour, from 0 to 24. Lamps and windows shine while it is dark.
void SetHour(float hour);
// The hour of the open map's own day.
float DayHour();
// Sets it to midnight, or back to the hour of the map's own day. The player has his flashlight at night.
void SetNight(bool night);

std::shared_ptr<const SkyProfile> MakeWeather(const MapData::Sky& data);

}  // namespace game
