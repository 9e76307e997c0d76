#pragma once

#include <cstdint>
#include <vector>

namespace engine {

// Returns a picture of clouds all round the horizon, four bytes a pixel, whose left and right sides fit together. Red
// is how much light a place gets, green how much of the sky it covers, blue how cloudy the day must be for this cloud
// to show.
std::vector<uint8_t> MakeClouds(int width, int height);

}  // namespace engine
