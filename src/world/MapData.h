#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/data/Json.h"
#include "engine/render/Palette.h"
#include "engine/render/PicturePatterns.h"

namespace game {

// A map as data, read from assets/maps. README.md in that folder explains it to authors of maps.
struct MapData {
    struct Sky {
        float hour = 10;  // 0 to 24
        float clouds = 0.5f;
        float fog = 0.006f;  // density
        float sunlight = 1;
        float ambient = 1;
        std::vector<float> tint{1, 1, 1};  // colour of all light: red, green, blue
        ColorName horizon, top;            // colours of the sky by day; empty: blue
        float stars = 0;                   // stars that are visible by day
        bool below = false;                // sky is drawn below the horizon, too

        RECORD_FIELDS(hour, clouds, fog, sunlight, ambient, tint, horizon, top, stars, below)
    };
    // A place where the ground lies higher or lower than around it.
    struct Relief {
        std::vector<float> area;  // west, south, east and north edge
        float height = 0;
        float edge = 8;      // metres over which the place passes into the ground around
        float wobble = 0;    // metres that the outline strays from the straight line
        bool falls = false;  // ground that already lies lower stays as it is

        RECORD_FIELDS(area, height, edge, wobble, falls)
    };
    // A path that is painted on the ground from point to point.
    struct Path {
        std::vector<std::vector<float>> points;
        float width = 3;

        RECORD_FIELDS(points, width)
    };
    // A road or a railway. The land rises or falls to its height. Where the land lies too deep a bridge is built, where
    // it lies too high a tunnel.
    struct Way {
        std::string name;  // name of the object
        OneOf<"road", "rails"> kind = "road";
        std::vector<std::vector<float>> points;  // x, y above the level of the map, and z
        bool closed = false;                     // the end of the way is joined to its beginning
        float width = 7;                         // width of a road
        float pavement = 0;                      // width of the pavement on both sides of a road
        ColorName color, trim;                   // of the road or the sleepers, and of kerbs, bridges and tunnels

        RECORD_FIELDS(name, kind, points, closed, width, pavement, color, trim)
    };
    struct Ground {
        bool land = true;        // false: there is no land, and players who fall are lost
        float size = 400;        // metres a side
        int cells = 100;         // a side
        float flatRadius = 130;  // metres from the middle at which hills begin
        float hillHeight = 30;
        float border = 0;  // metres from the middle to the invisible walls; 0: at the edge of the ground
        // Metres down to the floor of space, on maps where ships also fly below the map's level; 0: an abyss.
        float depth = 0;
        int seed = 1;
        ColorName color = "grass", pathColor = "cream--";
        ColorName hillColor, cliffColor;  // colours of hills and of steep land; empty: made from `color`
        std::vector<Relief> relief;
        std::vector<Path> paths;

        RECORD_FIELDS(land, size, cells, flatRadius, hillHeight, border, depth, seed, color, pathColor, hillColor,
                      cliffColor, relief, paths)
    };
    // A flat slab with round corners: pavement, road, square, lawn, terrace, water.
    struct Plate {
        std::vector<float> area;  // west, south, east and north edge
        float top = 0.15f;        // above the level of the map
        float thickness = 0.4f;
        float corner = 2;                           // radius
        ColorName color = "grey+", rim = "white-";  // the rim is the kerb
        PatternName pattern;                        // a pattern, as models have it
        bool water = false;                         // the plate is water and has no collider
        float drowns = 0;                           // metres below the surface at which players drown; 0: nowhere

        RECORD_FIELDS(area, top, thickness, corner, color, rim, pattern, water, drowns)
    };
    // Something that stands in the map: a model, a house, or a group of things. With nothing but a name it is a place
    // that code can find.
    struct Thing {
        std::string model;  // in assets/models
        NameIn<GameObjectType> type;
        std::string prefab;  // a template below "Prefabs", or anywhere if its path has a "/"
        FileIn<"maps/houses"> house;
        FileIn<"maps/groups"> group;
        std::string name;       // name of the object; empty: that of the model
        std::string sign;       // letters at this place
        float fades = 0;        // seconds in which the sign fades for good, after a player went through it
        ColorName board;        // colour of a board on posts behind the sign; empty: no board
        std::string effect;     // name of an effect in assets/effects
        std::vector<float> at;  // x and z, or x, y above the ground and z
        std::vector<float> to;  // with this there is a row of them, from `at` to here
        float every = 0;        // metres between two things of a row
        float yaw = 0;
        float scale = 1;
        float mass = 0;   // kilograms; 0: the thing can't be moved
        float light = 0;  // brightness of a lamp: about 1 in a room, 2 in a hall
        bool shadow = true;
        bool afloat = false;  // the height counts from the water instead of the ground
        std::map<std::string, ColorName> colors;
        std::vector<ColorName> mains;  // colours "main" of the things in a row, in turn

        RECORD_FIELDS(model, type, prefab, house, group, name, sign, fades, board, effect, at, to, every, yaw, scale,
                      mass, light, shadow, afloat, colors, mains)
    };
    // A rope between two things of the same list. An end without a thing is fixed to the map.
    struct Rope {
        std::string from, to;             // names of the things
        std::vector<float> fromAt, toAt;  // x, y, z in the thing's own coordinates
        float length = 0;                 // metres; 0: the distance between the ends

        RECORD_FIELDS(from, to, fromAt, toAt, length)
    };
    // Movable things in a row, each hinged to the next and the ends to the map: a rope bridge.
    struct Chain {
        std::string model;
        std::vector<float> from, to;  // x, y, z
        int count = 10;
        float sag = 0.5f;  // metres that the middle hangs down
        float mass = 15;   // kilograms of each

        RECORD_FIELDS(model, from, to, count, sag, mass)
    };
    // Places where teams and bosses come into the map when it is played in their modes.
    struct Battle {
        std::vector<float> alpha, delta;         // areas as of plates
        std::vector<std::vector<float>> bosses;  // areas as of plates
        // Place and direction of the camera for players who have not chosen a team yet: x, y above the ground, z, yaw,
        // pitch.
        std::vector<float> view;

        RECORD_FIELDS(alpha, delta, bosses, view)
    };
    // Many copies of a few models, at random places within a ring.
    struct Scatter {
        std::vector<std::string> models;
        int count = 0;
        std::vector<float> at{0, 0};  // the middle of the ring
        float from = 0, to = 100;     // metres from the middle
        float smallest = 0.8f, largest = 1.3f;
        int seed = 1;
        bool covers = false;  // grass and the like: details of the ground instead of objects, many in each cell

        RECORD_FIELDS(models, count, at, from, to, smallest, largest, seed, covers)
    };
    // Things that belong together and are used in several places.
    struct Group {
        std::vector<Thing> things;
        std::vector<Rope> ropes;
        std::vector<Scatter> scatter;  // choose the ring so that it leaves out the things

        RECORD_FIELDS(things, ropes, scatter)
    };

    Sky sky;
    Ground ground;
    std::vector<Way> ways;
    std::vector<Plate> plates;
    std::vector<Thing> things;
    std::vector<Rope> ropes;
    std::vector<Chain> chains;
    std::vector<Scatter> scatter;
    std::vector<std::vector<float>> spawnPoints;  // x, z and yaw, or x, y, z and yaw
    std::vector<std::vector<float>> loot;         // areas as of plates
    Battle battle;

    RECORD_FIELDS(sky, ground, ways, plates, things, ropes, chains, scatter, spawnPoints, loot, battle)
};

// A lamp of a model that shines at night. assets/maps/night-lamps.json lists them by the names of the models.
struct NightLamp {
    std::vector<float> at{0, 0, 0};  // place relative to the model
    float range = 12;                // metres
    float intensity = 1.4f;
    ColorName color = "#FFCB96";  // warm, and pale enough to leave grass its green
    float angle = 0;              // width of the beam in degrees; 0: the lamp shines all round
    float tilt = 0;               // degrees that the beam points upwards

    RECORD_FIELDS(at, range, intensity, color, angle, tilt)
};

// How a part of a model moves: doors, wheels, seats of a swing. assets/maps/moving-parts.json lists them by the first
// letters of the parts' names.
struct MovingPart {
    float mass = 10;                  // kilograms
    OneOf<"x", "y", "z"> axis = "y";  // the axis about which the part turns
    float min = -180, max = 180;      // degrees
    float drag = 0.5f;                // drag of the part's rotation
    float speed = 0;                  // degrees a second at which a motor turns it
    float breakForce = 0;             // newtons that tear the part off; 0: it can't be torn off
    bool carries = false;             // players ride on it, and don't stop it

    RECORD_FIELDS(mass, axis, min, max, drag, speed, breakForce, carries)
};

// A house whose storeys are drawn with characters. README.md in assets/maps explains it.
struct HouseData {
    struct Storey {
        std::vector<std::string> plan;
        int times = 1;                            // number of equal storeys on top of each other
        std::map<std::string, ColorName> colors;  // colours that replace those of the house
        std::vector<MapData::Thing> things;

        RECORD_FIELDS(plan, times, colors, things)
    };
    struct Roof {
        OneOf<"gable", "hip", "mansard"> shape;  // empty: flat
        float height = 2.4f;
        float overhang = 0.4f;
        float yaw = 0;            // 90: the ridge runs from front to back
        std::vector<float> area;  // in metres from the middle, as for plates; empty: the whole house
        float base = 0;           // metres above the top storey

        RECORD_FIELDS(shape, height, overhang, yaw, area, base)
    };
    FileIn<"maps/styles"> style = "town";
    PatternName pattern;  // pattern of the outer walls, as models have them
    std::map<std::string, ColorName> colors;
    std::vector<Storey> storeys;
    std::vector<Roof> roofs;
    std::vector<MapData::Thing> things;  // on the outside

    RECORD_FIELDS(style, pattern, colors, storeys, roofs, things)
};

}  // namespace game
