#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/GameObject.h"
#include "engine/math/Geometry.h"
#include "engine/render/Environment.h"
#include "engine/render/Material.h"
#include "engine/render/Model.h"
#include "engine/render/Terrain.h"
#include "world/MapData.h"
#include "world/MapWay.h"

namespace game {

class NightLights;

// Builds a map from its data into the current scene.
class MapBuilder {
public:
    MapBuilder();
    ~MapBuilder();
    MapBuilder(const MapBuilder&) = delete;

    // Fixed things are placed below the object "Map"; the places where players begin are below its child "SpawnPoints".
    // Movable things have no parent.
    void Build(const MapData& data);
    // Makes a single house as a template that can be copied anywhere while the game runs. Its furniture is fixed, and
    // its lamps are below the child "Furnishing", which is inactive. Returns null if there is no such house.
    GameObject* MakeHouse(const std::string& name);
    // Returns the metres by which this floor is seen higher than it is solid: the boards of houses bear nothing.
    static float BoardsOn(const Component& floor);
    GameObject& Root() const { return *root; }

private:
    using Colors = std::map<std::string, ColorName>;
    using Things = std::vector<MapData::Thing>;
    using Named = std::map<std::string, GameObject*, std::less<>>;

    // --- MapBuilder.Ground.cpp ---
    void BuildGround(const MapData::Ground& data, const std::vector<MapData::Way>& wayData);
    void BuildPlate(MapData::Plate plate);
    void BuildBorder(const MapData::Ground& data);
    void AddBattlePlaces(const MapData::Battle& data);
    void CoverGround(const MapData::Scatter& scatter);
    // Height of the highest surface at a place that was built as ground.
    float SurfaceAt(Vector3 place) const;
    float WaterAt(Vector3 place) const;  // surface of the water there; 0, the map's level, if there is none
    bool IsBuiltOver(Vector3 place, float around) const;

    // --- MapBuilder.Things.cpp ---
    struct Placed {
        MapData::Thing thing;
        Pose place;
    };
    // Turns rows into single things. They stand on the ground, or in the coordinates of `on`.
    std::vector<Placed> Place(const Things& things, const Pose* on);
    // Pose of a thing that stands on the ground. On a slope it sinks or leans until no side hangs in the air.
    Pose Stand(const MapData::Thing& thing, Vector3 point);
    const std::vector<Vector3>& FootOf(const GameObject& sample);
    // Returns null for houses and groups, which are several objects.
    GameObject* BuildThing(const MapData::Thing& thing, const Pose& place, Transform* parent, Named& named);
    GameObject& BuildSign(const MapData::Thing& thing, const Pose& place, Transform* parent);
    void AddBoard(GameObject& sign, const Bounds& letters, float lineHeight, const std::string& color);
    GameObject& AddPlace(const std::string& name, const Pose& place, Transform* parent, Named& named);
    void BuildGroup(const std::string& name, const Pose& place, Transform* parent);
    void BuildRopes(const std::vector<MapData::Rope>& ropes, const Pose* on, const Named& named);
    void BuildChain(const MapData::Chain& chain);
    void BuildScatter(const MapData::Scatter& scatter, const Pose* on = nullptr);
    static Vector3 PointWithin(const MapData::Scatter& scatter, RandomSource& random);
    // Returns a model that is made only once for each choice of colours and size.
    GameObject& Sample(const std::string& model, const Colors& colors, float scale = 1);
    GameObject& Sample(const Model& model, const ModelOptions& options);
    GameObject& Copy(const GameObject& sample, Transform* parent, const Pose* place = nullptr);
    void MakePartsMovable(GameObject& object);

    // --- MapBuilder.Houses.cpp ---
    struct House;
    class HouseBuilder;
    const House& GetHouse(const MapData::Thing& thing);
    void BuildHouse(const MapData::Thing& thing, const Pose& place, Transform* parent);
    void AddBase(GameObject& object, const House& house);

    GameObject* root = nullptr;
    Terrain* ground = nullptr;  // null where there is no land
    std::vector<MapWay> ways;
    std::vector<MapData::Plate> plates;
    std::vector<MapData::Plate> waters;
    std::vector<Bounds> occupied;                        // areas without grass and scattered trees
    std::vector<Bounds> floors;                          // areas where not even a blade of grass may show
    std::map<std::string, MaterialRef> groundMaterials;  // keys are patterns
    std::map<std::string, MeshRef> plateMeshes;          // keys are made of sizes and colours
    std::map<std::string, GameObject*> samples;
    std::map<const GameObject*, std::vector<Vector3>> feet;  // keys are samples
    // Keys are the samples' meshes, which other things are still built with.
    std::map<const Mesh*, MeshRef> shownMeshes;
    std::map<std::string, std::shared_ptr<House>> houses;
    int houseCount = 0;  // number of houses that have been built
    std::map<std::string, MovingPart> movingParts;
    std::map<std::string, NightLamp> nightLamps;
    std::vector<std::string> burningThings, flatThings;  // models
    NightLights* night = nullptr;
    MaterialRef panes;         // material of all windows
    bool standsStill = false;  // things that could be moved are fixed
    Environment* environment = nullptr;
};

// Builds the map of this name into the scene that is being built.
void BuildMap(const std::string& name);

}  // namespace game
