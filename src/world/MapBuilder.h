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

// Builds a map from its data into the scene that is being built.
class MapBuilder {
public:
    MapBuilder();
    ~MapBuilder();
    MapBuilder(const MapBuilder&) = delete;

    // What stands still is below the object "Map"; the places where players begin are the children of its child
    // "SpawnPoints". What can be moved stands free.
    void Build(const MapData& data);
    // A house by itself, as a template that can be copied anywhere while the game runs. Its furniture stands still, and
    // its lamps are below the child "Furnishing", which is off. Null: there is no such house.
    GameObject* MakeHouse(const std::string& name);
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
    // The highest thing to stand on that was laid out as ground.
    float SurfaceAt(Vector3 place) const;
    float WaterAt(Vector3 place) const;  // of water; as high as the map's level where there is none
    bool IsBuiltOver(Vector3 place, float around) const;

    // --- MapBuilder.Things.cpp ---
    struct Placed {
        MapData::Thing thing;
        Pose place;
    };
    // Rows become single things. They stand on the ground, or in the coordinates of a pose.
    std::vector<Placed> Place(const Things& things, const Pose* on);
    // Where a thing stands that has its place on the ground. On a slope it sinks or leans until no side hangs.
    Pose Stand(const MapData::Thing& thing, Vector3 point);
    const std::vector<Vector3>& FootOf(const GameObject& sample);
    // Null for houses and groups, which are several objects.
    GameObject* BuildThing(const MapData::Thing& thing, const Pose& place, Transform* parent, Named& named);
    GameObject& BuildSign(const MapData::Thing& thing, const Pose& place, Transform* parent);
    void AddBoard(GameObject& sign, const Bounds& letters, float lineHeight, const std::string& color);
    GameObject& AddPlace(const std::string& name, const Pose& place, Transform* parent, Named& named);
    void BuildGroup(const std::string& name, const Pose& place, Transform* parent);
    void BuildRopes(const std::vector<MapData::Rope>& ropes, const Pose* on, const Named& named);
    void BuildChain(const MapData::Chain& chain);
    void BuildScatter(const MapData::Scatter& scatter, const Pose* on = nullptr);
    static Vector3 PointWithin(const MapData::Scatter& scatter, RandomSource& random);
    // A model, made once for each choice of colours and size.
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
    std::vector<Bounds> occupied;                        // where no grass grows and no tree is scattered
    std::vector<Bounds> floors;                          // where not even a blade of grass looks through
    std::map<std::string, MaterialRef> groundMaterials;  // by pattern
    std::map<std::string, MeshRef> plateMeshes;          // by measures and colours
    std::map<std::string, GameObject*> samples;
    std::map<const GameObject*, std::vector<Vector3>> feet;  // of samples
    std::map<const Mesh*, MeshRef> shownMeshes;              // by that of the sample, which is also built with
    std::map<std::string, std::shared_ptr<House>> houses;
    int houseCount = 0;  // number of houses that have been built
    std::map<std::string, MovingPart> movingParts;
    std::map<std::string, NightLamp> nightLamps;
    std::vector<std::string> burningThings, flatThings;  // models
    NightLights* night = nullptr;
    MaterialRef panes;         // of all windows
    bool standsStill = false;  // what could be moved
    Environment* environment = nullptr;
};

// Builds the map of this name into the scene that is being built.
void BuildMap(const std::string& name);

}  // namespace game
