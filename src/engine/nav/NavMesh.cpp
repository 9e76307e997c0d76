#include "engine/nav/NavMesh.h"

#include <malloc.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <future>
#include <map>
#include <numeric>
#include <thread>
#include <utility>

#include "engine/base/Memory.h"
#include "engine/nav/NavAgent.h"
#include "engine/nav/NavObstacle.h"
#include "engine/nav/NavTileStore.h"
#include "engine/nav/NavTiles.h"

namespace engine {

using detail::NavGround;
using detail::NavRegion;
using detail::NavTile;

NavMesh& Navigation() { return World::Current().Module<NavMesh>(); }

namespace {

constexpr int MostPolygons = 2048, MostCorners = 512;  // limits of one path
constexpr float RestTime = 0.25f;                      // seconds until an obstacle counts as standing
constexpr float LookTime = 0.1f;                       // seconds from one look at all obstacles to the next
constexpr size_t MostKnownWays = 4096;

struct FreeDetour {
    void operator()(dtNavMesh* mesh) const { dtFreeNavMesh(mesh); }
    void operator()(dtNavMeshQuery* query) const { dtFreeNavMeshQuery(query); }
};

dtQueryFilter FilterFor(uint32_t areas) {
    dtQueryFilter filter;
    filter.setIncludeFlags(static_cast<unsigned short>(areas));
    filter.setAreaCost(NavRegion::Avoided, 10);
    return filter;
}

NavRegion RegionOf(const NavObstacle& obstacle) {
    constexpr float thinnest = 0.2f;  // metres; thinner bars would fall between the cells of the mesh
    const Vector3 size = Vector3::Max(obstacle.size, {thinnest, 0, thinnest});
    return {obstacle.transform.LocalToWorld(), obstacle.center, size,
            obstacle.giving ? NavRegion::Avoided : NavRegion::Closed};
}

Vector3 ToVector(const float* point) { return {point[0], point[1], point[2]}; }

// Finds the nearest point of all polygons in a box.
class NearestPoint : public dtPolyQuery {
public:
    NearestPoint(const dtNavMeshQuery& query, Vector3 center) : query(query), center(center) {}

    void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override {
        for (int i = 0; i < count; ++i) {
            float point[3];
            if (dtStatusFailed(query.closestPointOnPoly(polygons[i], &center.x, point, nullptr))) continue;
            const float square = (ToVector(point) - center).SqrLength();
            if (square >= nearest) continue;
            nearest = square;
            position = ToVector(point);
            polygon = polygons[i];
        }
    }

    float nearest = INFINITY;
    Vector3 position;
    dtPolyRef polygon = 0;

private:
    const dtNavMeshQuery& query;
    Vector3 center;
};

}  // namespace

struct NavMesh::Native {
    struct Obstacle {
        NavObstacle* component;
        Pose pose;                        // pose of the obstacle when the mesh last checked it
        float resting = 0;                // seconds since it last moved
        std::optional<NavRegion> region;  // the hole that it has in the mesh
        uint32_t version = 0;             // version of the transform when the mesh last checked it
    };

    std::shared_ptr<const NavGround> ground;
    std::unique_ptr<dtNavMesh, FreeDetour> mesh;
    std::unique_ptr<dtNavMeshQuery, FreeDetour> query;
    int changes = 0;

    // The polygons of paths that were found lately. Actors ask for the same paths many times a second, and a search
    // that finds none takes longest.
    using Way = std::vector<dtPolyRef>;
    std::map<std::tuple<dtPolyRef, dtPolyRef, uint32_t>, Way> ways;

    // A number for each polygon, by tile. Polygons between which one can walk have the same number. Worked out when it
    // is first asked for.
    std::vector<std::vector<int>> islands;
    int IslandOf(dtPolyRef polygon);
    void FindIslands();

    std::vector<NavAgent*> agents;  // null: disabled since the last frame
    std::vector<Obstacle> obstacles;
    float sinceLook = 0;           // seconds since LookAtObstacles
    std::vector<int> outdated;     // tiles whose obstacles have changed
    std::vector<Bounds> reopened;  // places where obstacles have changed since a build began
    int buildsBegun = 0, buildsDone = 0;

    // The first mesh of a map comes piece by piece.
    std::vector<char> missing;  // by tile: 1 until it is built
    size_t missingCount = 0;
    mutable std::vector<int> wanted;  // missing tiles that somebody asked for: they are built next

    bool IsMissing(int tile) const { return missingCount > 0 && missing[size_t(tile)]; }
    void Want(Vector3 point) const {
        if (missingCount == 0 || wanted.size() >= 64) return;
        const int tile = ground->TileAt(point);
        if (tile >= 0 && missing[size_t(tile)]) wanted.push_back(tile);
    }
    std::vector<int> TakeMissing(Vector3 center);
    void AddTile(NavTile& tile);

    void Changed() {
        ++changes;
        ways.clear();
        islands.clear();
    }
    const Way& FindWay(const Spot& start, const Spot& end, uint32_t areas) {
        if (ways.size() >= MostKnownWays) ways.clear();
        const auto [entry, isNew] = ways.try_emplace({start.polygon, end.polygon, areas});
        if (!isNew) return entry->second;
        const dtQueryFilter filter = FilterFor(areas);
        dtPolyRef polygons[MostPolygons];
        int count = 0;
        query->findPath(start.polygon, end.polygon, &start.position.x, &end.position.x, &filter, polygons, &count,
                        MostPolygons);
        return entry->second = Way(polygons, polygons + count);
    }

    Vector3 MiddleOf(dtPolyRef polygon) const {
        const dtMeshTile* tile = nullptr;
        const dtPoly* shape = nullptr;
        mesh->getTileAndPolyByRefUnsafe(polygon, &tile, &shape);
        Vector3 sum;
        for (int i = 0; i < shape->vertCount; ++i) sum += ToVector(tile->verts + 3 * shape->verts[i]);
        return sum / shape->vertCount;
    }

    void LookAtObstacles(float seconds);
    void Outdate(const NavRegion& region) {
        if (buildsBegun != buildsDone) reopened.push_back(region.GetBounds());
        if (ground) Outdate(region.GetBounds());
    }
    void Outdate(const Bounds& bounds) {
        for (const int tile : ground->TilesAround(bounds))
            if (std::find(outdated.begin(), outdated.end(), tile) == outdated.end()) outdated.push_back(tile);
    }
    std::vector<NavRegion> Holes() const {
        std::vector<NavRegion> holes;
        for (const Obstacle& obstacle : obstacles)
            if (obstacle.region) holes.push_back(*obstacle.region);
        return holes;
    }
    std::vector<NavRegion> HolesIn(int tile) const {
        std::vector<NavRegion> holes;
        for (const Obstacle& obstacle : obstacles)
            if (obstacle.region && ground->Around(tile).Intersects(obstacle.region->GetBounds()))
                holes.push_back(*obstacle.region);
        return holes;
    }
};

NavMesh::NavMesh() : native(std::make_unique<Native>()) {}
NavMesh::~NavMesh() = default;

float NavPath::Length() const {
    float length = 0;
    for (size_t i = 1; i < corners.size(); ++i) length += Vector3::Distance(corners[i - 1], corners[i]);
    return length;
}

// --- Building ---

// Builds the tiles with these numbers, and returns them in the same order.
static std::vector<NavTile> BuildTiles(const NavGround& ground, const std::vector<NavRegion>& holes,
                                       const std::vector<int>& numbers) {
    std::vector<NavTile> tiles(numbers.size());
    std::atomic<size_t> next = 0;
    const auto work = [&] {
        for (size_t i; (i = next++) < tiles.size();) tiles[i] = BuildNavTile(ground, holes, numbers[i]);
    };
    std::vector<std::future<void>> helpers;
    // Half of the processors are left to the game, which goes on meanwhile.
    const size_t most = std::min<size_t>(tiles.size() / 8, std::max(1u, std::thread::hardware_concurrency() / 2) - 1);
    for (size_t i = 0; i < most; ++i)
        helpers.push_back(std::async(std::launch::async, [&work] {
            work();
            GiveBackScratch();
        }));
    work();
    for (auto& helper : helpers) helper.get();
    return tiles;
}

static std::vector<NavTile> BuildAllTiles(const NavGround& ground, const std::vector<NavRegion>& holes) {
    std::vector<int> all(ground.tiles.size());
    std::iota(all.begin(), all.end(), 0);
    return BuildTiles(ground, holes, all);
}

std::vector<NavRegion> NavMesh::TakeObstacles() {
    for (Native::Obstacle& obstacle : native->obstacles) {
        obstacle.pose = obstacle.component->transform.GetPose();
        obstacle.region = RegionOf(*obstacle.component);
        obstacle.resting = RestTime;  // the build includes it already
    }
    return native->Holes();
}

// The tiles to build next, as many as a fraction of a second allows: first those that were asked for, then the nearest.
std::vector<int> NavMesh::Native::TakeMissing(Vector3 center) {
    constexpr size_t work = 60000;  // triangles
    std::vector<std::pair<float, int>> order;
    for (int tile = 0; tile < int(missing.size()); ++tile)
        if (missing[size_t(tile)]) order.push_back({(ground->MiddleOf(tile) - center).WithY(0).Length(), tile});
    for (auto& [distance, tile] : order)
        if (std::find(wanted.begin(), wanted.end(), tile) != wanted.end()) distance = -1;
    wanted.clear();
    std::sort(order.begin(), order.end());
    std::vector<int> taken;
    size_t sum = 0;
    for (const auto& [distance, tile] : order) {
        if (sum >= work) break;
        taken.push_back(tile);
        sum += 200 + size_t(ground->tiles[size_t(tile)].work);
    }
    return taken;
}

void NavMesh::Native::AddTile(NavTile& tile) {
    if (tile.data && dtStatusSucceed(mesh->addTile(tile.data.get(), tile.size, DT_TILE_FREE_DATA, 0, nullptr)))
        tile.data.release();
}

Task<> NavMesh::BuildFromHere(std::shared_ptr<const NavGround> ground, Vector3 center) {
    TakeObstacles();
    const int number = ++native->buildsBegun;
    Install(ground, std::vector<NavTile>(ground->tiles.size()));
    native->missing.assign(ground->tiles.size(), 1);
    native->missingCount = ground->tiles.size();
    while (native->missingCount > 0) {
        const auto numbers = native->TakeMissing(center);
        const auto holes = native->Holes();
        native->reopened.clear();
        // The wait is a statement of its own: g++ 12 would destroy the function object twice otherwise (see
        // mayBeAwaited).
        const auto building =
            InBackground([=] { return std::make_shared<std::vector<NavTile>>(BuildTiles(*ground, holes, numbers)); });
        const auto tiles = co_await building;
        if (number != native->buildsBegun) co_return;  // another build has replaced this one
        for (NavTile& tile : *tiles) native->AddTile(tile);
        for (const int tile : numbers) native->missing[size_t(tile)] = 0;
        native->missingCount -= numbers.size();
        native->Changed();
        for (const Bounds& bounds : native->reopened) native->Outdate(bounds);
    }
    native->buildsDone = number;
    native->reopened.clear();
    malloc_trim(0);  // building took much more memory than the mesh
}

void NavMesh::BuildAtOnce(std::shared_ptr<const NavGround> ground) {
    native->buildsDone = ++native->buildsBegun;
    auto tiles = BuildAllTiles(*ground, TakeObstacles());
    Install(std::move(ground), std::move(tiles));
}

void NavMesh::BuildFrom(std::vector<Vector3> vertices, const std::vector<uint32_t>& triangles) {
    auto ground = std::make_shared<NavGround>();
    ground->vertices = std::move(vertices);
    ground->triangles.assign(triangles.begin(), triangles.end());
    ground->walker = walker;
    ground->SortIntoTiles();
    BuildAtOnce(std::move(ground));
}

void NavMesh::Install(std::shared_ptr<const NavGround> ground, std::vector<NavTile> tiles) {
    native->Changed();
    native->ground = std::move(ground);
    native->query.reset();
    native->mesh.reset();
    native->outdated.clear();
    native->missing.clear();
    native->missingCount = 0;
    native->wanted.clear();
    const NavGround& built = *native->ground;
    if (tiles.empty()) return;

    dtNavMeshParams params{};
    params.orig[0] = built.corner.x;
    params.orig[1] = built.corner.y;
    params.orig[2] = built.corner.z;
    params.tileWidth = params.tileHeight = built.TileSize();
    int bits = 1;
    while (1 << bits < int(tiles.size())) ++bits;
    params.maxTiles = 1 << bits;
    params.maxPolys = 1 << (22 - bits);
    native->mesh.reset(dtAllocNavMesh());
    native->query.reset(dtAllocNavMeshQuery());
    if (dtStatusFailed(native->mesh->init(&params)) || dtStatusFailed(native->query->init(native->mesh.get(), 16384)))
        throw std::runtime_error("no memory for the navigation mesh");
    for (NavTile& tile : tiles) native->AddTile(tile);
    for (const Bounds& bounds : native->reopened) native->Outdate(bounds);
    native->reopened.clear();
}

bool NavMesh::IsBuilt() const { return native->mesh && native->missingCount == 0; }
bool NavMesh::IsBegun() const { return native->mesh != nullptr; }
void NavMesh::KeepGroundIn(const std::filesystem::path& folder) { detail::NavTileStore::Shared().KeepIn(folder); }
int NavMesh::Changes() const { return native->changes; }

void NavMesh::NameArea(int area, std::string name) {
    if (area < 0 || area > 15) throw std::out_of_range("navigation areas have numbers from 0 to 15");
    areaNames.resize(std::max(areaNames.size(), size_t(area) + 1));
    areaNames[area] = std::move(name);
}

int NavMesh::AreaByName(std::string_view name) const {
    const auto found = std::find(areaNames.begin(), areaNames.end(), name);
    return found == areaNames.end() || name.empty() ? -1 : int(found - areaNames.begin());
}

// --- Questions ---

NavMesh::Spot NavMesh::FindSpot(Vector3 point, Vector3 reach, uint32_t areas) const {
    if (!native->query || !point.IsFinite()) return {};
    native->Want(point);
    const dtQueryFilter filter = FilterFor(areas);
    NearestPoint nearest(*native->query, point);
    native->query->queryPolygons(&point.x, &reach.x, &filter, &nearest);
    return {nearest.polygon, nearest.position};
}

bool NavMesh::Holds(const Spot& spot, uint32_t areas) const {
    const dtQueryFilter filter = FilterFor(areas);
    return native->query && spot.polygon != 0 && native->query->isValidPolyRef(spot.polygon, &filter);
}

NavMesh::Spot NavMesh::Slide(const Spot& from, Vector3 to, uint32_t areas) const {
    if (!Holds(from, areas)) return from;
    const dtQueryFilter filter = FilterFor(areas);
    const auto slide = [&](Vector3 goal) {
        float end[3];
        dtPolyRef visited[64];
        int count = 0;
        if (dtStatusFailed(native->query->moveAlongSurface(from.polygon, &from.position.x, &goal.x, &filter, end,
                                                           visited, &count, 64)) ||
            count == 0)
            return from;
        Spot reached{visited[count - 1], ToVector(end)};
        native->query->getPolyHeight(reached.polygon, end, &reached.position.y);
        return reached;
    };
    const Spot reached = slide(to);
    const auto isFrom = [&](Vector3 place) { return (place - from.position).WithY(0).SqrLength() < 1e-8f; };
    if (!isFrom(reached.position) || isFrom(to)) return reached;
    // For Detour, a point right on the edge between two polygons lies in neither. Agents could not walk along the edge.
    constexpr float aside = 0.001f;  // metres
    return slide(to + (native->MiddleOf(from.polygon) - to).WithY(0).Normalized() * aside);
}

std::optional<Vector3> NavMesh::Nearest(Vector3 point, float within, uint32_t areas) const {
    const Spot spot = FindSpot(point, Vector3::One * within, areas);
    if (spot.polygon == 0 || Vector3::Distance(spot.position, point) > within) return {};
    return spot.position;
}

// The ends of a path may lie this far off the mesh.
constexpr Vector3 PathEndReach{2.5f, 2.5f, 2.5f};

bool NavMesh::HasPath(Vector3 from, Vector3 to, uint32_t areas) const {
    return FindSpot(from, PathEndReach, areas).polygon != 0 && FindSpot(to, PathEndReach, areas).polygon != 0;
}

NavPath NavMesh::FindPath(Vector3 from, Vector3 to, uint32_t areas) const {
    const Spot start = FindSpot(from, PathEndReach, areas), end = FindSpot(to, PathEndReach, areas);
    if (start.polygon == 0 || end.polygon == 0) return {};
    const auto& way = native->FindWay(start, end, areas);
    if (way.empty()) return {};

    NavPath path;
    path.status = way.back() == end.polygon ? PathStatus::Complete : PathStatus::Partial;
    Vector3 goal = end.position;
    if (path.status == PathStatus::Partial)
        native->query->closestPointOnPoly(way.back(), &end.position.x, &goal.x, nullptr);
    float corners[MostCorners * 3];
    int found = 0;
    native->query->findStraightPath(&start.position.x, &goal.x, way.data(), int(way.size()), corners, nullptr, nullptr,
                                    &found, MostCorners);
    for (int i = 0; i < found; ++i) path.corners.push_back(ToVector(corners + 3 * i));
    return path;
}

void NavMesh::Native::FindIslands() {
    const dtNavMesh& whole = *mesh;
    islands.resize(size_t(whole.getMaxTiles()));
    for (int i = 0; i < whole.getMaxTiles(); ++i)
        if (const dtMeshTile* tile = whole.getTile(i); tile->header)
            islands[size_t(i)].resize(size_t(tile->header->polyCount));
    int island = 0;
    std::vector<std::pair<unsigned, unsigned>> open;  // tile, polygon
    const auto visit = [&](unsigned tile, unsigned polygon) {
        int& known = islands[tile][polygon];
        if (known != 0) return;
        known = island;
        open.emplace_back(tile, polygon);
    };
    for (unsigned i = 0; i < islands.size(); ++i) {
        for (unsigned k = 0; k < islands[i].size(); ++k) {
            if (islands[i][k] != 0) continue;
            ++island;
            visit(i, k);
            while (!open.empty()) {
                const auto [at, polygon] = open.back();
                open.pop_back();
                const dtMeshTile* tile = whole.getTile(int(at));
                for (unsigned link = tile->polys[polygon].firstLink; link != DT_NULL_LINK;
                     link = tile->links[link].next) {
                    unsigned salt, otherTile, other;
                    whole.decodePolyId(tile->links[link].ref, salt, otherTile, other);
                    visit(otherTile, other);
                }
            }
        }
    }
}

int NavMesh::Native::IslandOf(dtPolyRef polygon) {
    if (islands.empty()) FindIslands();
    unsigned salt, tile, index;
    mesh->decodePolyId(polygon, salt, tile, index);
    return islands[tile][index];
}

bool NavMesh::CanReach(Vector3 from, Vector3 to) const {
    const Spot start = FindSpot(from, PathEndReach, AllNavAreas), end = FindSpot(to, PathEndReach, AllNavAreas);
    return start.polygon != 0 && end.polygon != 0 && native->IslandOf(start.polygon) == native->IslandOf(end.polygon);
}

// --- Frames ---

void NavMesh::Add(NavAgent& agent) { native->agents.push_back(&agent); }
void NavMesh::Remove(NavAgent& agent) {
    std::replace(native->agents.begin(), native->agents.end(), &agent, static_cast<NavAgent*>(nullptr));
}

void NavMesh::Add(NavObstacle& obstacle) {
    native->obstacles.push_back({&obstacle, obstacle.transform.GetPose(), 0, {}});
}
void NavMesh::Remove(NavObstacle& obstacle) {
    auto& obstacles = native->obstacles;
    const auto found =
        std::find_if(obstacles.begin(), obstacles.end(), [&](auto& each) { return each.component == &obstacle; });
    if (found == obstacles.end()) return;
    if (found->region) native->Outdate(*found->region);
    obstacles.erase(found);
}

// Cuts a hole where an obstacle has come to rest, and closes the hole of one that moves.
void NavMesh::Native::LookAtObstacles(float seconds) {
    for (Native::Obstacle& obstacle : obstacles) {
        const Transform& place = obstacle.component->transform;
        if (obstacle.resting >= RestTime && obstacle.version == place.Version()) continue;
        const Pose pose = place.GetPose();
        obstacle.version = place.Version();
        const float shift = obstacle.component->giving ? 0.3f : 0.05f;  // metres that are too few to matter
        if (Vector3::Distance(pose.position, obstacle.pose.position) > shift ||
            Quaternion::Angle(pose.rotation, obstacle.pose.rotation) > 3) {
            obstacle.pose = pose;
            obstacle.resting = 0;
            if (obstacle.region) Outdate(*obstacle.region);
            obstacle.region.reset();
            continue;
        }
        if (obstacle.resting >= RestTime) continue;
        obstacle.resting += seconds;
        if (obstacle.resting < RestTime) continue;
        if (obstacle.region) Outdate(*obstacle.region);
        obstacle.region = RegionOf(*obstacle.component);
        Outdate(*obstacle.region);
    }
}

void NavMesh::CutObstacles() {
    if (!native->ground) return;
    if ((native->sinceLook += Time().Delta()) >= LookTime)
        native->LookAtObstacles(std::exchange(native->sinceLook, 0.0f));

    if (native->outdated.empty() || !native->mesh) return;
    // Builds one tile a frame, as that takes some milliseconds.
    const int tile = native->outdated.front(), columns = native->ground->columns;
    native->outdated.erase(native->outdated.begin());
    if (native->IsMissing(tile)) return;  // the first build of the tile will include the obstacles
    NavTile built = BuildNavTile(*native->ground, native->HolesIn(tile), tile);
    native->mesh->removeTile(native->mesh->getTileRefAt(tile % columns, tile / columns, 0), nullptr, nullptr);
    native->AddTile(built);
    native->Changed();
}

void NavMesh::AfterPhysics() {
    CutObstacles();
    const size_t count = native->agents.size();
    for (size_t i = 0; i < count; ++i)
        if (NavAgent* agent = native->agents[i]) agent->Walk(Time().Delta());
    std::erase(native->agents, nullptr);
}

}  // namespace engine
