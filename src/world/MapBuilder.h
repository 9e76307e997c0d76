#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/math/Vector.h"

namespace game {

// A map as data, read from assets/maps. Places are metres from the middle of the map; the ground finds their height.
struct MapData {
    struct Ground {
        float size = 400;        // metres a side
        int cells = 100;         // a side
        float flatRadius = 130;  // hills begin beyond it
        float hillHeight = 30;
        int seed = 1;
        std::string color = "grass";

        RECORD_FIELDS(size, cells, flatRadius, hillHeight, seed, color)
    };
    // Something that stands in the map.
    struct Thing {
        std::string model;      // in assets/models
        std::string name;       // of the object; the model's without one
        std::vector<float> at;  // x and z, or x, y above the ground and z
        float yaw = 0;
        float scale = 1;
        float mass = 0;  // kilograms; 0 stands still
        std::map<std::string, std::string> colors;

        RECORD_FIELDS(model, name, at, yaw, scale, mass, colors)
    };
    // Many of a few models, at random places within a ring.
    struct Scatter {
        std::vector<std::string> models;
        int count = 0;
        float from = 0, to = 100;  // metres from the middle
        float smallest = 0.8f, largest = 1.3f;
        int seed = 1;
        bool covers = false;  // grass and the like: no objects of their own, and many a cell

        RECORD_FIELDS(models, count, from, to, smallest, largest, seed, covers)
    };

    Ground ground;
    std::vector<Thing> things;
    std::vector<Scatter> scatter;

    RECORD_FIELDS(ground, things, scatter)
};

// Builds the map of this name into the scene that is being built.
void BuildMap(const std::string& name);

}  // namespace game
