#pragma once

#include <map>
#include <string>

#include "engine/data/Json.h"
#include "engine/data/Word.h"

namespace game {

// How a type of vehicle drives, in words that a designer can measure while he plays. assets/vehicles/handling.json has
// one for each; what the engine, the gearbox and the springs need follows from it.
struct Handling {
    // A car with two wheels is a motorbike.
    OneOf<"car", "bicycle", "tracks", "craft"> kind = "car";
    float topSpeed = 30;  // metres a second
    float pull = 6;       // metres a second squared in first gear
    int gears = 5;        // at least 2
    OneOf<"front", "rear", "all"> drive = "rear";
    float grip = 1.2f;     // grip of the tyres, as a part of the load
    float brakes = 10;     // metres a second squared
    float steer = 32;      // degrees; of a craft for a drag over a tenth of the screen's width
    float travel = 0.24f;  // metres that the wheels spring
    float softness = 1;    // 1: a saloon, less is harder
    bool turbo = false, boost = false;
    bool siren = false;            // siren and flashing lights of the police
    std::string sound = "engine";  // see SoundMaker; "none" without an engine

    bool HasEngine() const { return sound != "none"; }
    bool BurnsFuel() const { return HasEngine() && sound != "engine.electric"; }

    RECORD_FIELDS(kind, topSpeed, pull, gears, drive, grip, brakes, steer, travel, softness, turbo, boost, siren, sound)
};

// Keys are the names of object types. Types that the file leaves out get the values above.
using HandlingTable = std::map<std::string, Handling>;

}  // namespace game
