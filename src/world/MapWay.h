#pragma once

#include <optional>
#include <vector>

#include "engine/math/Spline.h"
#include "engine/render/Terrain.h"
#include "world/MapData.h"

namespace game {

// A road or railway of a map. It finds out where it needs bridges and tunnels, makes the land follow, and builds
// itself. On rails the line is the middle of their tops.
class MapWay {
public:
    explicit MapWay(const MapData::Way& data);

    // The land must have its own heights and this way's place in the world. Call its Changed afterwards.
    void Lay(Terrain& land);
    void Build(Transform& map) const;

    // The height of its surface, on bridges too; nothing for places beside it and above its tunnels.
    std::optional<float> SurfaceAt(Vector3 place, float around = 0) const;

private:
    enum class Kind : char { Land, Bridge, Tunnel };
    struct Stretch {
        Kind kind;
        float from, to;  // metres along the line
    };
    // Part of a cross-section, seen from the side that is left of the way from one end to the other: x to the right of
    // the line, y up.
    struct Edge {
        Vector2 from, to;
        Color color;
        bool patterned = false;
    };
    class Mesher;

    Kind KindAt(float distance) const;
    float PortalHalf() const;  // its width, to each side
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
    float half;  // the width that is built on, to each side
    Color color, trim;
    std::vector<Stretch> stretches;
    std::vector<float> ground;  // the lowest land below each metre
    std::vector<bool> near;     // the corners of the land that lie close to it
    float cell = 1;             // of the land
    Vector3 corner;             // where the land begins
    int corners = 0;            // of the land, a side
};

}  // namespace game
