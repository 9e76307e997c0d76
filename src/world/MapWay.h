#pragma once

#include <optional>
#include <vector>

#include "engine/math/Spline.h"
#include "engine/render/Terrain.h"
#include "world/MapData.h"

namespace game {

// A road or railway of a map. It finds out where it needs bridges and tunnels, shapes the land, and builds itself. For
// railways the line is the middle between the tops of the rails.
class MapWay {
public:
    explicit MapWay(const MapData::Way& data);

    // Shapes the land, which must have its own heights and its place in the world before. Call the land's Changed
    // afterwards.
    void Lay(Terrain& land);
    void Build(Transform& map) const;

    // Height of its surface at this place, also on bridges; nothing beside the way and above its tunnels.
    std::optional<float> SurfaceAt(Vector3 place, float around = 0) const;

private:
    enum class Kind : char { Land, Bridge, Tunnel };
    struct Stretch {
        Kind kind;
        float from, to;  // metres along the line
    };
    // A line of a cross-section; x to the right of the way's middle, y up. Its surface is visible from the side that is
    // to the left when looking from one end to the other.
    struct Edge {
        Vector2 from, to;
        Color color;
        bool patterned = false;
    };
    class Mesher;

    Kind KindAt(float distance) const;
    float PortalHalf() const;  // half of a portal's width
    void FindStretches(const Terrain& land);
    void MouldLand(Terrain& land);
    void OpenMouths(Terrain& land) const;

    std::vector<Edge> Section(Kind kind) const;
    void AddRails(Mesher& mesher, float from, float to) const;
    void AddLaneMarks(Mesher& mesher, float from, float to) const;
    void AddPiers(Mesher& mesher, float from, float to) const;
    void AddBank(Mesher& mesher, float distance, bool facesBack) const;
    void AddPortal(Mesher& mesher, const Stretch& tunnel, bool atEnd) const;
    void AddLamps(const Stretch& tunnel, Transform& parent) const;

    MapData::Way data;
    Spline line;
    bool rails;
    float half;  // half of the width that is built on
    Color color, trim;
    std::vector<Stretch> stretches;
    std::vector<float> ground;  // height of the lowest land below each metre of the way
    std::vector<bool> near;     // whether each corner of the land lies close to the way
    float cell = 1;             // size of the land's cells in metres
    Vector3 corner;             // where the land begins
    int corners = 0;            // number of the land's corners on each side
};

}  // namespace game
