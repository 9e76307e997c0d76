#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Task.h"
#include "engine/base/World.h"
#include "engine/math/Geometry.h"

namespace engine {

namespace detail {
struct NavGround;
struct NavRegion;
struct NavTile;
}  // namespace detail

// Navigation areas as bits. Area 0 is all ground that no NavArea marks.
inline constexpr uint32_t AllNavAreas = ~0u;

class NavAgent;
class NavObstacle;

enum class PathStatus {
    Complete,
    Partial,  // the target can't be reached: the path leads as near to it as possible
    Invalid,  // there is no mesh at one of the ends
};

struct NavPath {
    PathStatus status = PathStatus::Invalid;
    std::vector<Vector3> corners;  // including both ends

    float Length() const;
};

// The ground on which characters can walk, as one mesh for the whole map. It is built from the colliders of the loaded
// scenes that have no body and are no triggers; obstacles cut holes into it.
class NavMesh : public WorldModule {
public:
    NavMesh();
    ~NavMesh() override;

    // Measures of the characters that walk on the mesh, in metres; `slope` is the steepest ground in degrees. They walk
    // over anything lower than `step`. Changes count from the next build on.
    struct Walker {
        float radius = 0.35f, height = 1.8f, step = 0.45f, slope = 45;
    };
    Walker walker;

    // Reads the ground at once, forgets the old mesh, and builds the new one in the background, piece by piece: near
    // `from` first, and wherever somebody asks for it.
    Task<> Build(Vector3 from = Vector3::Zero);
    // Builds the whole mesh within the call.
    void BuildNow();
    // Builds the mesh within the call from plain triangles, clockwise seen from above.
    void BuildFrom(std::vector<Vector3> vertices, const std::vector<uint32_t>& triangles);
    bool IsBuilt() const;
    bool IsBegun() const;  // some pieces are built, perhaps not all
    // Sets the folder that keeps the built ground of maps for the next start of the game. It counts for all worlds.
    static void KeepGroundIn(const std::filesystem::path& folder);

    // The nearest point of the mesh within a distance.
    std::optional<Vector3> Nearest(Vector3 point, float within, uint32_t areas = AllNavAreas) const;
    // Finds a path. The ends may lie a little beside or above the mesh.
    NavPath FindPath(Vector3 from, Vector3 to, uint32_t areas = AllNavAreas) const;
    // Whether FindPath leads all the way, over any areas. The answer for hundreds of places costs no more than one
    // path.
    bool CanReach(Vector3 from, Vector3 to) const;
    // Whether FindPath leads anywhere, complete or partial. Quick enough for every frame.
    bool HasPath(Vector3 from, Vector3 to, uint32_t areas = AllNavAreas) const;

    // Areas 0 to 15 have names; 0 is "Walkable".
    void NameArea(int area, std::string name);
    int AreaByName(std::string_view name) const;  // -1: unknown

    void AfterPhysics() override;

private:
    friend class NavAgent;
    friend class NavObstacle;
    struct Native;
    // A point of the mesh with its polygon, which reads as gone when its part of the mesh was built anew.
    struct Spot {
        uint32_t polygon = 0;
        Vector3 position;
    };

    void Add(NavAgent& agent);
    void Remove(NavAgent& agent);
    void Add(NavObstacle& obstacle);
    void Remove(NavObstacle& obstacle);

    std::shared_ptr<detail::NavGround> ReadGround() const;
    Task<> BuildFromHere(std::shared_ptr<const detail::NavGround> ground, Vector3 center);
    void BuildAtOnce(std::shared_ptr<const detail::NavGround> ground);
    std::vector<detail::NavRegion> TakeObstacles();
    void Install(std::shared_ptr<const detail::NavGround> ground, std::vector<detail::NavTile> tiles);
    void CutObstacles();

    Spot FindSpot(Vector3 point, Vector3 reach, uint32_t areas) const;
    bool Holds(const Spot& spot, uint32_t areas) const;
    // Moves straight towards a point, and along the edges that are in the way.
    Spot Slide(const Spot& from, Vector3 to, uint32_t areas) const;
    // Counts how many times any part of the mesh was built. Paths found before may lead over polygons that are gone.
    int Changes() const;

    std::unique_ptr<Native> native;
    std::vector<std::string> areaNames{"Walkable"};
};

// The navigation mesh of the current world.
NavMesh& Navigation();

}  // namespace engine
