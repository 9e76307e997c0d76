#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/data/Word.h"

namespace game {

// A closed way round a map and the computer drivers on it. assets/vehicles/traffic.json has them by the map's name.
// Metres, and metres a second.
struct TrafficRoute {
    std::string name;
    // "hunt": the cars chase the first car of the route before this one.
    OneOf<"race", "drift", "hunt"> style = "race";
    std::vector<std::vector<float>> corners;  // x and z, in the order in which they are passed
    std::string way;                          // in place of corners: a closed road of the map, by its name
    float aside = 0;                          // metres to the right of the middle of that road
    float turn = 6.5f;                        // radius of the way round a corner
    float speed = 11, cornerSpeed = 5;
    float left = 0, right = 0;  // metres that cars may leave their lane to pass obstacles
    float courage = 0.1f;       // 0 to 1: how closely drivers follow the car ahead
    // Areas in which the drivers may use their boost: west, south, east and north edge.
    std::vector<std::vector<float>> boost;
    float start = 0;                // where the first car stands, as a part of the way
    std::vector<std::string> cars;  // types of the catalogue, placed at even distances from `start` on

    RECORD_FIELDS(name, style, corners, way, aside, turn, speed, cornerSpeed, left, right, courage, boost, start, cars)
};

using TrafficTable = std::map<std::string, std::vector<TrafficRoute>>;

}  // namespace game
