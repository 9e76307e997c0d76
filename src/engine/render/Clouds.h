#pragma once

#include <cstdint>
#include <vector>

namespace engine {

// A picture of clouds all round the horizon, four bytes a pixel, that fits together at its sides. Red is how much light
// a place gets, green how much of the sky it covers, blue how cloudy the day must be for this cloud to be there.
std::vector<uint8_t> MakeClouds(int width, int height);

}  // namespace engine
