#include "world/MapWay.h"

#include <algorithm>
#include <cmath>

#include "engine/math/MathHelpers.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/PicturePatterns.h"
#include "engine/render/Solids.h"
#include "scene/SplinePath.h"

namespace game {

namespace {

constexpr float pieceLength = 40;  // metres of the way that become one mesh
// Half of the width and the height of a tunnel: room for a train, or for two cars.
constexpr float tunnelHalf = 4.7f, tunnelHigh = 8;
constexpr float tunnelWall = 4;  // metres up to where a tunnel's ceiling begins
constexpr float cover = 1.5f;    // metres of earth above a tunnel, at least
constexpr float portalHigh = tunnelHigh + cover + 0.8f;
constexpr float deepestFill = 2.6f;  // metres; where the land lies deeper a bridge is built

constexpr float footing = 2;  // metres that piers and portals reach into the ground

// Outline of a tunnel, from the right foot over the top to the left one, so that it is visible from inside.
std::vector<Vector2> Arch(float wider) {
    constexpr int steps = 10;
    const float radius = tunnelHalf + wider;
    std::vector<Vector2> points{{radius, -footing}};
    for (int i = 0; i <= steps; ++i) {
        const float angle = Pi * float(i) / steps;
        points.push_back({std::cos(angle) * radius, tunnelWall + std::sin(angle) * (tunnelHigh - tunnelWall + wider)});
    }
    points.push_back({-radius, -footing});
    return points;
}

}  // namespace

// Makes meshes out of cross-sections along a line.
class MapWay::Mesher {
public:
    explicit Mesher(const Spline& line) : line(line) {}

    void Sweep(const std::vector<Edge>& section, float from, float to) {
        const int steps = std::max(1, int(std::ceil((to - from) / 2.5f)));
        for (const Edge& edge : section) {
            Mesh& mesh = edge.patterned ? patterned : plain;
            const Vector2 way = edge.to - edge.from;
            const Vector2 up = Vector2(-way.y, way.x).Normalized();
            for (int i = 0; i <= steps; ++i) {
                const float distance = Math::Lerp(from, to, float(i) / steps);
                const Frame frame(line, distance);
                for (Vector2 point : {edge.from, edge.to}) {
                    const auto count = uint32_t(mesh.vertices.size());
                    Add(mesh, frame.Place(point), frame.right * up.x + Vector3::Up * up.y, edge.color,
                        Vector2(point.x + point.y, distance) * 0.5f);
                    if (i == 0 || point != edge.to) continue;
                    // Joins the last two points with these two.
                    const uint32_t a = count - 3, b = count - 2, c = count - 1, d = count;
                    mesh.triangles.insert(mesh.triangles.end(), {a, c, b, b, c, d});
                }
            }
        }
    }

    // Adds an upright surface across the line, between a lower and an upper outline with the same number of points,
    // from left to right.
    void Front(const std::vector<Vector2>& low, const std::vector<Vector2>& high, float distance, bool facesBack,
               Color color) {
        const Frame frame(line, distance);
        const Vector3 normal = frame.forward * (facesBack ? -1.0f : 1.0f);
        for (size_t i = 0; i < low.size(); ++i) {
            const auto count = uint32_t(plain.vertices.size());
            Add(plain, frame.Place(low[i]), normal, color, low[i]);
            Add(plain, frame.Place(high[i]), normal, color, high[i]);
            if (i == 0) continue;
            uint32_t a = count - 2, b = count - 1, c = count, d = count + 1;
            if (!facesBack) {
                std::swap(a, c);
                std::swap(b, d);
            }
            plain.triangles.insert(plain.triangles.end(), {a, b, d, a, d, c});
        }
    }

    // Adds a beam between two points of cross-sections.
    void Beam(float fromDistance, Vector2 from, float toDistance, Vector2 to, Vector2 thickness, Color color) {
        const Frame first(line, fromDistance);
        const Vector3 start = first.Place(from), end = Frame(line, toDistance).Place(to), way = end - start;
        Mesh beam = Solids::Box({thickness.x, thickness.y, way.Length()}, 0);
        beam.colors.assign(beam.vertices.size(), color);
        const Vector3 up = std::abs(way.Normalized().y) > 0.7f ? first.forward : Vector3::Up;
        plain.Append(beam, {(start + end) / 2, Quaternion::LookRotation(way, up)});
    }

    // Makes an object out of all surfaces since the last call.
    void Finish(Transform& parent, const char* name, const std::vector<MaterialRef>& materials, bool solid) {
        if (plain.vertices.empty() && patterned.vertices.empty()) return;
        auto mesh = std::make_shared<Mesh>(std::move(patterned));
        const auto first = uint32_t(mesh->triangles.size());
        mesh->Append(plain);
        mesh->partStarts = {first};
        patterned = plain = {};
        auto& object = GameObject::Create(name, &parent);
        object.SetTag("Concrete");
        object.AddComponent<MeshRenderer>([&](MeshRenderer& renderer) {
            renderer.mesh = mesh;
            renderer.materials = materials;
        });
        if (solid) object.AddComponent<MeshCollider>().SetMesh(mesh);
    }

private:
    // A cross-section. It stands upright, however steep the line is.
    struct Frame {
        Vector3 middle, forward, right;

        Frame(const Spline& line, float distance) {
            const Pose pose = line.At(distance);
            middle = pose.position;
            forward = (pose.rotation * Vector3::Forward).WithY(0).Normalized();
            right = Vector3::Cross(Vector3::Up, forward);
        }
        Vector3 Place(Vector2 point) const { return middle + right * point.x + Vector3::Up * point.y; }
    };
    static void Add(Mesh& mesh, Vector3 place, Vector3 normal, Color color, Vector2 uv) {
        mesh.vertices.push_back(place);
        mesh.normals.push_back(normal);
        mesh.colors.push_back(color);
        mesh.uv.push_back(uv);
    }

    const Spline& line;
    Mesh patterned, plain;
};

MapWay::MapWay(const MapData::Way& data) : data(data), rails(data.kind == "rails") {
    std::vector<Vector3> points;
    for (auto& point : data.points)
        if (point.size() >= 3) points.emplace_back(point[0], point[1], point[2]);
    line = Spline(std::move(points), data.closed);
    half = rails ? 2.9f : data.width / 2 + data.pavement + 0.3f;
    color = PaletteColor(data.color).value_or(*PaletteColor(rails ? "wood--" : "#84878A"));
    trim = PaletteColor(data.trim).value_or(*PaletteColor(rails ? "grey" : "white-"));
}

// --- Shaping the land ---

void MapWay::Lay(Terrain& land) {
    cell = land.Size().x / land.Cells();
    corner = land.transform.Position();
    corners = land.Cells() + 1;
    FindStretches(land);
    MouldLand(land);
    OpenMouths(land);
    for (size_t i = 0; i < ground.size(); ++i) {
        const Pose pose = line.At(float(i));
        for (float side : {-3.5f, 0.0f, 3.5f})
            ground[i] = std::min(ground[i], land.HeightAt(pose.position + pose.rotation * Vector3::Right * side));
    }
}

void MapWay::FindStretches(const Terrain& land) {
    const int metres = std::max(int(line.Length()), 1);
    std::vector<Kind> kinds;
    for (int i = 0; i < metres; ++i) {
        const Vector3 place = line.At(float(i)).position;
        ground.push_back(land.HeightAt(place));
        kinds.push_back(ground.back() > place.y + tunnelHigh + cover ? Kind::Tunnel
                        : ground.back() < place.y - deepestFill      ? Kind::Bridge
                                                                     : Kind::Land);
    }
    // Stretches that are too short to build get the kind of the stretch before them.
    const auto join = [&](Kind kind, int shortest) {
        for (int i = 0; i < metres;) {
            int end = i;
            while (end < metres && kinds[end] == kinds[i]) ++end;
            if (kinds[i] == kind && end - i < shortest && i > 0 && end < metres)
                std::fill(kinds.begin() + i, kinds.begin() + end, kinds[i - 1]);
            i = end;
        }
    };
    join(Kind::Land, 10);
    join(Kind::Tunnel, 16);
    join(Kind::Bridge, 8);
    for (int i = 0; i < metres; ++i)
        if (stretches.empty() || stretches.back().kind != kinds[i])
            stretches.push_back({kinds[i], float(i), float(i + 1)});
        else
            stretches.back().to = float(i + 1);
    if (!stretches.empty()) stretches.back().to = line.Length();
}

MapWay::Kind MapWay::KindAt(float distance) const {
    for (const Stretch& stretch : stretches)
        if (distance < stretch.to) return stretch.kind;
    return Kind::Land;
}

float MapWay::PortalHalf() const { return tunnelHalf + 2.2f * cell; }

void MapWay::MouldLand(Terrain& land) {
    constexpr float widest = 16;  // metres over which a slope beside the way may reach the height of the land around
    near.assign(land.heights.size(), false);
    std::vector<float> distances(land.heights.size(), INFINITY);
    std::vector<int> metre(land.heights.size());
    const float reach = half + cell + widest;
    for (int i = 0; i < int(ground.size()); ++i) {
        const Vector3 place = line.At(float(i)).position - corner;
        const auto range = [&](float middle) {
            return std::pair(std::max(int((middle - reach) / cell), 0),
                             std::min(int((middle + reach) / cell) + 1, corners - 1));
        };
        const auto [left, right] = range(place.x);
        const auto [front, back] = range(place.z);
        for (int z = front; z <= back; ++z)
            for (int x = left; x <= right; ++x) {
                const float distance = std::hypot(float(x) * cell - place.x, float(z) * cell - place.z);
                const size_t point = size_t(z) * corners + x;
                if (distance >= distances[point]) continue;
                distances[point] = distance;
                metre[point] = i;
            }
    }
    // The land opens a little behind the face of a portal, which hides the ragged edge of the hole.
    const float mouth = 1.5f * cell;
    for (size_t point = 0; point < land.heights.size(); ++point) {
        if (distances[point] > reach) continue;
        float& height = land.heights[point];
        const float level = line.At(float(metre[point])).position.y, beside = distances[point] - half - cell * 0.8f;
        near[point] = distances[point] < half + 2 * cell;
        const auto at = float(metre[point]);
        const auto stretch =
            std::ranges::find_if(stretches, [&](const Stretch& each) { return at >= each.from && at < each.to; });
        if (stretch == stretches.end()) continue;
        if (stretch->kind == Kind::Bridge) {
            if (beside < 0) height = std::min(height, level - 1.4f);
        } else if (stretch->kind == Kind::Tunnel) {
            const float behind = std::min(at - stretch->from, stretch->to - at) - mouth;
            const float aside = std::max(distances[point] - PortalHalf(), 0.0f);
            if (behind < 0 && aside == 0)
                height = level - 0.5f;
            else if (behind >= 0)  // the land rises from the top of the portal
                height = std::min(std::max(height, beside < 0 ? level + tunnelHigh + 0.6f : height),
                                  level + portalHigh - 0.1f + 1.2f * std::max(behind + aside - 2 * cell, 0.0f));
        } else {
            const float below = level - (rails ? 0.75f : 0.25f);
            const float edge = std::clamp(std::abs(height - below) * 1.5f, 2.0f, widest);
            height = Math::SmoothStep(below, height, beside / edge);
        }
    }
}

void MapWay::OpenMouths(Terrain& land) const {
    for (const Stretch& stretch : stretches) {
        if (stretch.kind != Kind::Tunnel) continue;
        land.holes.resize(size_t(land.Cells()) * land.Cells());
        for (float distance = stretch.from; distance < stretch.to; distance += cell / 2) {
            const Pose pose = line.At(distance);
            for (float side = -tunnelHalf - cell * 0.4f; side <= tunnelHalf + cell * 0.4f; side += cell / 4) {
                const Vector3 place = pose.position + pose.rotation * Vector3::Right * side - corner;
                const int x = int(place.x / cell), z = int(place.z / cell);
                if (x < 0 || z < 0 || x >= land.Cells() || z >= land.Cells()) continue;
                float low = INFINITY, high = -INFINITY;
                for (int point : {0, 1, corners, corners + 1}) {
                    const float height = land.heights[size_t(z) * corners + x + point];
                    low = std::min(low, height);
                    high = std::max(high, height);
                }
                if (low < pose.position.y + tunnelHigh && high > pose.position.y + 0.1f)
                    land.holes[size_t(z) * land.Cells() + x] = true;
            }
        }
    }
}

std::optional<float> MapWay::SurfaceAt(Vector3 place, float around) const {
    const int x = int((place.x - corner.x) / cell + 0.5f), z = int((place.z - corner.z) / cell + 0.5f);
    if (x < 0 || z < 0 || x >= corners || z >= corners || !near[size_t(z) * corners + x]) return {};
    const float distance = line.DistanceNear(place);
    const Vector3 middle = line.At(distance).position;
    if (KindAt(distance) == Kind::Tunnel || Vector3::Distance(middle.WithY(0), place.WithY(0)) > half + around)
        return {};
    return middle.y - (rails ? 0.25f : 0);
}

// --- Building ---

std::vector<MapWay::Edge> MapWay::Section(Kind kind) const {
    std::vector<Edge> edges;
    const auto outline = [&](std::vector<Vector2> points, Color shade, bool patterned = false) {
        for (size_t i = 1; i < points.size(); ++i) edges.push_back({points[i - 1], points[i], shade, patterned});
    };
    const auto bothSides = [&](std::vector<Vector2> left, Color shade) {
        outline(left, shade);
        for (Vector2& point : left) point.x = -point.x;
        std::ranges::reverse(left);
        outline(left, shade);
    };
    const Color stone = Shade(trim, -1);
    if (rails) {
        const Color gravel = *PaletteColor("#A79A8B");
        if (kind == Kind::Land) {
            outline({{-2.9f, -1}, {-1.9f, -0.25f}, {1.9f, -0.25f}, {2.9f, -1}}, gravel, true);
        } else if (kind == Kind::Tunnel) {
            outline({{-tunnelHalf, -0.25f}, {tunnelHalf, -0.25f}}, gravel, true);
        } else {
            outline({{-2.3f, -1.1f}, {-2.3f, -0.25f}, {2.3f, -0.25f}, {2.3f, -1.1f}, {-2.3f, -1.1f}}, color);
            bothSides({{-2.3f, 0.7f}, {-2.3f, 0.85f}, {-2.15f, 0.85f}, {-2.15f, 0.7f}, {-2.3f, 0.7f}}, color);
        }
    } else {
        const float road = data.width / 2, kerb = 0.25f, step = data.pavement > 0 ? 0.15f : 0.02f;
        const float out = road + kerb + data.pavement;
        outline({{-road, 0}, {road, 0}}, color, true);
        bothSides({{-road - kerb, step}, {-road, step}, {-road, 0}}, trim);
        if (data.pavement > 0) {
            outline({{-out, step}, {-road - kerb, step}}, Shade(*PaletteColor("grey"), 1), true);
            outline({{road + kerb, step}, {out, step}}, Shade(*PaletteColor("grey"), 1), true);
        }
        if (kind == Kind::Land) {
            bothSides({{-out - 1.3f, -0.9f}, {-out, step}}, stone);  // a bank that players can walk up
        } else if (kind == Kind::Bridge) {
            bothSides({{-out - 0.35f, -1}, {-out - 0.35f, 1}, {-out, 1}, {-out, step}}, trim);
            outline({{out + 0.35f, -1}, {-out - 0.35f, -1}}, stone);
        } else if (out < tunnelHalf) {
            outline({{-tunnelHalf, step}, {-out, step}}, stone);
            outline({{out, step}, {tunnelHalf, step}}, stone);
        }
    }
    if (kind == Kind::Tunnel) {
        const auto arch = Arch(0);
        outline(arch, Shade(*PaletteColor("grey"), -1));
    }
    return edges;
}

void MapWay::AddRails(Mesher& mesher, float from, float to) const {
    for (float side : {-1.1f, 1.1f}) {
        const float left = side - 0.07f, right = side + 0.07f;
        std::vector<Edge> rail;
        const Vector2 points[] = {{left, -0.14f}, {left, 0}, {right, 0}, {right, -0.14f}};
        for (int i = 0; i < 3; ++i) rail.push_back({points[i], points[i + 1], *PaletteColor("grey")});
        mesher.Sweep(rail, from, to);
    }
    for (float distance = std::ceil(from / 0.9f) * 0.9f; distance < to; distance += 0.9f)
        mesher.Beam(distance, {-1.6f, -0.2f}, distance, {1.6f, -0.2f}, {0.32f, 0.14f}, color);
}

void MapWay::AddLaneMarks(Mesher& mesher, float from, float to) const {
    const Color white = *PaletteColor("white-");
    for (float distance = std::ceil(from / 6) * 6; distance + 2.6f < to; distance += 6)
        mesher.Sweep({{{-0.07f, 0.015f}, {0.07f, 0.015f}, white}}, distance, distance + 2.6f);
}

// Adds what a bridge stands on: trestles for rails, pillars for roads.
void MapWay::AddPiers(Mesher& mesher, float from, float to) const {
    const float apart = rails ? 6 : 14;
    const int count = std::max(int((to - from) / apart), 1);
    for (int i = 0; i <= count; ++i) {
        const float distance = Math::Lerp(from, to, float(i) / count);
        const float top = rails ? -1.1f : -1;
        const float level = line.At(distance).position.y;
        const float foot = ground[std::min(size_t(distance), ground.size() - 1)] - level - 0.6f;
        if (foot > top - 0.6f) continue;
        if (!rails) {
            const float wide = data.width * 0.3f;
            mesher.Beam(distance, {0, foot}, distance, {0, top - 0.8f}, {wide * 1.4f, 1.5f}, Shade(trim, -1));
            mesher.Beam(distance, {-half + 0.4f, top - 0.4f}, distance, {half - 0.4f, top - 0.4f}, {1.7f, 0.8f},
                        Shade(trim, -1));
            continue;
        }
        const float lean = (top - foot) * 0.16f;
        for (float side : {-1.0f, 1.0f}) {
            mesher.Beam(distance, {side * (1.9f + lean), foot}, distance, {side * 1.9f, top}, {0.42f, 0.42f}, color);
            mesher.Beam(distance, {side * 0.7f, foot}, distance, {side * 0.7f, top}, {0.36f, 0.36f}, color);
        }
        const int floors = std::max(int((top - foot) / 4.5f + 0.5f), 1);
        for (int floor = 0; floor < floors; ++floor) {
            const float low = Math::Lerp(foot + 0.6f, top, float(floor) / floors),
                        high = Math::Lerp(foot + 0.6f, top, float(floor + 1) / floors);
            const auto out = [&](float height) { return 1.9f + lean * (top - height) / (top - foot); };
            mesher.Beam(distance, {-out(high) - 0.3f, high}, distance, {out(high) + 0.3f, high}, {0.3f, 0.36f}, color);
            const float side = floor % 2 ? 1.0f : -1.0f;
            mesher.Beam(distance + 0.25f, {side * out(low), low}, distance + 0.25f, {-side * out(high), high},
                        {0.14f, 0.28f}, Shade(color, 1));
        }
        // Posts of the railing.
        for (float side : {-2.22f, 2.22f})
            for (float along = distance; along < std::min(distance + apart, to); along += 3)
                mesher.Beam(along, {side, -0.3f}, along, {side, 0.75f}, {0.14f, 0.14f}, color);
    }
}

// Closes the end of the earth below the way, where a bridge begins or ends.
void MapWay::AddBank(Mesher& mesher, float distance, bool facesBack) const {
    const float top = rails ? -0.25f : 0, edge = rails ? 1.9f : half - 0.2f;
    const Color earth = rails ? *PaletteColor("#A79A8B") : Shade(trim, -1);
    mesher.Front({{-half, -footing}, {-edge, -footing}, {edge, -footing}, {half, -footing}},
                 {{-half, -1}, {-edge, top}, {edge, top}, {half, -1}}, distance, facesBack, earth);
}

// Adds the face of a tunnel. It is deep enough to hide the ragged edge of the land behind it.
void MapWay::AddPortal(Mesher& mesher, const Stretch& tunnel, bool atEnd) const {
    const float deep = std::min(3.5f * cell, (tunnel.to - tunnel.from) / 2);
    const float out = PortalHalf(), high = portalHigh;
    const float face = atEnd ? tunnel.to : tunnel.from;
    const float start = atEnd ? tunnel.to - deep : tunnel.from, end = atEnd ? tunnel.to : tunnel.from + deep;
    const Color wall = Shade(trim, -1);
    mesher.Sweep({{{-out, -footing}, {-out, high}, wall},
                  {{-out, high}, {out, high}, wall},
                  {{out, high}, {out, -footing}, wall}},
                 start, end);
    std::vector<Vector2> arch = Arch(0), top;
    std::ranges::reverse(arch);
    for (Vector2 point : arch) top.push_back({point.x, high});
    mesher.Front({{-out, -footing}, {-tunnelHalf, -footing}}, {{-out, high}, {-tunnelHalf, high}}, face, !atEnd, wall);
    mesher.Front(arch, top, face, !atEnd, wall);
    mesher.Front({{tunnelHalf, -footing}, {out, -footing}}, {{tunnelHalf, high}, {out, high}}, face, !atEnd, wall);

    // Adds a rim of lighter stones, and a ledge on top.
    const float before = atEnd ? face : face - 0.35f, behind = atEnd ? face + 0.35f : face;
    std::vector<Vector2> rim = Arch(0.9f);
    std::ranges::reverse(rim);
    mesher.Front(arch, rim, atEnd ? behind : before, !atEnd, trim);
    std::vector<Edge> sides;
    for (size_t i = 1; i < rim.size(); ++i) {
        sides.push_back({rim[i - 1], rim[i], trim});
        sides.push_back({arch[i], arch[i - 1], trim});
    }
    const float ledge = high + 0.5f;
    const Vector2 beam[] = {
        {-out - 0.3f, high - 0.1f}, {-out - 0.3f, ledge}, {out + 0.3f, ledge}, {out + 0.3f, high - 0.1f}};
    for (int i = 0; i < 4; ++i) sides.push_back({beam[i], beam[(i + 1) % 4], trim});
    mesher.Sweep(sides, before, behind);
    mesher.Front({beam[0], beam[3]}, {beam[1], beam[2]}, atEnd ? behind : before, !atEnd, trim);
    mesher.Front({beam[0], beam[3]}, {beam[1], beam[2]}, atEnd ? before : behind, atEnd, trim);
}

void MapWay::AddLamps(const Stretch& tunnel, Transform& parent) const {
    const int count = std::max(int((tunnel.to - tunnel.from) / 14), 1);
    for (int i = 0; i < count; ++i) {
        const Pose place = line.At(Math::Lerp(tunnel.from, tunnel.to, (float(i) + 0.5f) / float(count)));
        auto& lamp = GameObject::Create("Lamp", &parent);
        lamp.GetTransform().SetPose(place.position + Vector3::Up * (tunnelHigh - 0.05f), place.rotation);
        BuildModel("tunnel-lamp", lamp);
        auto& bulb = lamp.AddChild("Bulb");
        bulb.GetTransform().SetLocalPose(Vector3::Down * 1.2f, {});
        bulb.AddComponent<Light>([&](Light& light) {
            light.color = *PaletteColor("yellow++");
            light.intensity = 1.3f;
            light.range = 13;
        });
    }
}

void MapWay::Build(Transform& map) const {
    auto& object = GameObject::Create(data.name.empty() ? data.kind : data.name, &map);
    object.AddComponent<SplinePath>().line = line;
    Transform& parent = object.GetTransform();
    const auto surface = std::make_shared<Material>("Way"), plain = std::make_shared<Material>("Way");
    surface->texture = DrawPattern(rails ? "gravel" : "concrete", 1, 512);
    const std::vector<MaterialRef> materials{surface, plain};
    Mesher mesher(line);
    for (const Stretch& stretch : stretches) {
        const int pieces = std::max(int((stretch.to - stretch.from) / pieceLength + 0.5f), 1);
        for (int i = 0; i < pieces; ++i) {
            const float from = Math::Lerp(stretch.from, stretch.to, float(i) / pieces),
                        to = Math::Lerp(stretch.from, stretch.to, float(i + 1) / pieces);
            mesher.Sweep(Section(stretch.kind), from, to);
            if (stretch.kind == Kind::Bridge) AddPiers(mesher, from, to);
            if (stretch.kind == Kind::Bridge && i == 0) AddBank(mesher, from, false);
            if (stretch.kind == Kind::Bridge && i + 1 == pieces) AddBank(mesher, to, true);
            if (stretch.kind == Kind::Tunnel && i == 0) AddPortal(mesher, stretch, false);
            if (stretch.kind == Kind::Tunnel && i + 1 == pieces) AddPortal(mesher, stretch, true);
            mesher.Finish(parent, "Bed", materials, true);
            rails ? AddRails(mesher, from, to) : AddLaneMarks(mesher, from, to);
            mesher.Finish(parent, "Trim", materials, false);
        }
        if (stretch.kind == Kind::Tunnel) AddLamps(stretch, parent);
    }
}

}  // namespace game
