// The pitch of the soccer map: floor, ramps and walls round it, two goals, the spawn points of both teams, and the
// ball. It is closed on all sides, so that the ball can't get lost.
#include <algorithm>
#include <cmath>
#include <vector>

#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/PicturePatterns.h"
#include "modes/arena/SoccerMatchManager.h"
#include "modes/arena/SoccerPlacementBlockZone.h"
#include "modes/arena/SoccerPlayerSpawnPoint.h"

namespace game {

namespace {

using SurfaceType = SoccerSurface::SurfaceType;

// In metres. The first team has the southern half.
constexpr float level = 0.15f;                    // height of the floor
constexpr float halfWidth = 19, halfLength = 30;  // from the middle to where the ramps begin
constexpr float corner = 7;                       // radius
constexpr float rampWidth = 3, rampHeight = 2.7f;
constexpr float boards = 3.4f, ceiling = 9;  // heights of the boards and the ceiling; glass fills the wall between them
constexpr float goalHalfWidth = 4.5f, goalHeight = 4.2f, goalDepth = 4;
constexpr float thick = 2;  // of the walls
// Cross-section of a ramp: distance and height. It is so steep that nothing comes to rest on it.
constexpr Vector2 rampProfile[] = {{0, 0}, {1.2f, 0.76f}, {2.2f, 1.6f}, {rampWidth, rampHeight}};

// A point on the line where floor and ramp meet, with the horizontal direction out of the pitch.
struct Edge {
    Vector3 place, out;

    Vector3 At(float distance, float height) const { return place + out * distance + Vector3::Up * height; }
    bool IsInGoal() const { return std::abs(place.x) < goalHalfWidth + 0.01f && std::abs(out.x) < 0.01f; }
};

// The line round the floor, clockwise seen from above. The last point equals the first.
std::vector<Edge> Outline() {
    std::vector<Edge> outline;
    for (int quarter = 0; quarter < 4; ++quarter) {
        const Quaternion turn = Quaternion::Euler(0, 90.0f * float(quarter), 0);
        const bool isEnd = quarter % 2 == 0;
        const float side = (isEnd ? halfWidth : halfLength) - corner, far = isEnd ? halfLength : halfWidth;
        // Divides the ends beside the goals, and the long sides at the halfway line.
        const std::vector<float> along =
            isEnd ? std::vector{-side, -goalHalfWidth, goalHalfWidth, side} : std::vector{-side, 0.0f, side};
        for (const float x : along) outline.push_back({turn * Vector3(x, 0, far), turn * Vector3::Forward});
        constexpr int steps = 8;
        for (int i = 1; i < steps; ++i) {
            const Vector3 out = turn * Quaternion::Euler(0, 90.0f * float(i) / steps, 0) * Vector3::Forward;
            outline.push_back({turn * Vector3(side, 0, far - corner) + out * corner, out});
        }
    }
    outline.push_back(outline.front());
    return outline;
}

// A mesh of flat pieces, each with a colour of its own.
class Surface {
public:
    // Corners clockwise, seen from the front.
    void Add(std::initializer_list<Vector3> corners, Color color) {
        const auto first = uint32_t(mesh->vertices.size());
        const Vector3* at = corners.begin();
        const Vector3 normal = Vector3::Cross(at[1] - at[0], at[2] - at[0]).Normalized();
        for (const Vector3& point : corners) {
            mesh->vertices.push_back(point);
            mesh->normals.push_back(normal);
            mesh->colors.push_back(color);
        }
        for (uint32_t i = 2; i < corners.size(); ++i)
            mesh->triangles.insert(mesh->triangles.end(), {first, first + i - 1, first + i});
    }
    GameObject& Show(const char* name, Transform& parent, bool glass = false) {
        GameObject& object = GameObject::Create(name, &parent);
        auto material = std::make_shared<Material>(name);
        material->transparent = glass;
        auto& shown = object.AddComponent<MeshRenderer>();
        shown.mesh = mesh;
        shown.materials = {material};
        shown.castsShadows = false;
        return object;
    }
    MeshRef mesh = std::make_shared<Mesh>();
};

Color ColorOfHalf(float z, int shade) { return Shade(*PaletteColor(z < 0 ? "blue" : "red"), shade); }

void Tag(GameObject& object, SurfaceType type) {
    object.AddComponent<SoccerSurface>([type](SoccerSurface& surface) { surface.ApplyPresetDefaults(type); });
}

class PitchBuilder {
public:
    PitchBuilder() : root(GameObject::Create("Pitch").GetTransform()) { root.SetPosition({0, level, 0}); }

    void Build() {
        BuildFloor();
        BuildRamps();
        BuildWalls();
        for (float side : {-1.0f, 1.0f}) BuildGoal(side);
        BuildBlockZone();
        AddStarts();
        AddBall();
    }

private:
    GameObject& AddBox(const char* name, Vector3 center, Vector3 size, SurfaceType type, Quaternion turn = {}) {
        GameObject& object = GameObject::Create(name, &root);
        object.GetTransform().SetLocalPosition(center);
        object.GetTransform().SetLocalRotation(turn);
        object.AddComponent<BoxCollider>().SetSize(size);
        Tag(object, type);
        return object;
    }

    void BuildFloor() {
        constexpr float width = halfWidth + rampWidth, length = halfLength + rampWidth + goalDepth;
        AddBox("Floor", {0, -0.5f, 0}, {2 * width, 1, 2 * length}, SurfaceType::Floor).SetTag("Dirt");
        Surface lawn;
        const auto mow = [&](float x, float from, float to, int shade) {
            lawn.Add({{-x, 0, from}, {-x, 0, to}, {x, 0, to}, {x, 0, from}}, Shade(*PaletteColor("grass"), shade));
        };
        constexpr int stripes = 14;
        constexpr float stripe = 2 * halfLength / stripes;
        for (int i = 0; i < stripes; ++i)
            mow(halfWidth, -halfLength + stripe * float(i), -halfLength + stripe * float(i + 1), i % 2 - 1);
        mow(goalHalfWidth, halfLength, halfLength + rampWidth, -1);
        mow(goalHalfWidth, -halfLength - rampWidth, -halfLength, 0);
        for (const Vector3& point : lawn.mesh->vertices) lawn.mesh->uv.emplace_back(point.x / 2, point.z / 2);
        lawn.Show("Lawn", root).GetComponent<MeshRenderer>()->materials[0]->texture = DrawPattern("grass", 1, 512);
    }

    void BuildRamps() {
        const auto outline = Outline();
        Surface ramps;
        for (size_t i = 0; i + 1 < outline.size(); ++i) {
            const Edge &from = outline[i], &to = outline[i + 1];
            const float middle = (from.place.z + to.place.z) / 2;
            if (from.IsInGoal() && to.IsInGoal()) continue;
            for (size_t k = 0; k + 1 < std::size(rampProfile); ++k) {
                const Vector2 low = rampProfile[k], high = rampProfile[k + 1];
                ramps.Add({from.At(low.x, low.y), from.At(high.x, high.y), to.At(high.x, high.y), to.At(low.x, low.y)},
                          ColorOfHalf(middle, k % 2 ? 1 : 2));
            }
            // Closes the ramp beside the goal with a flat side.
            if (to.IsInGoal()) AddCheek(ramps, to, false);
            if (from.IsInGoal()) AddCheek(ramps, from, true);
        }
        GameObject& object = ramps.Show("Ramps", root);
        object.AddComponent<MeshCollider>().SetMesh(ramps.mesh);
        Tag(object, SurfaceType::Ramp);
    }

    static void AddCheek(Surface& ramps, const Edge& edge, bool isStart) {
        for (size_t k = 0; k + 1 < std::size(rampProfile); ++k) {
            const Vector3 foot = edge.At(rampWidth, 0), a = edge.At(rampProfile[k].x, rampProfile[k].y),
                          b = edge.At(rampProfile[k + 1].x, rampProfile[k + 1].y);
            isStart ? ramps.Add({foot, b, a}, Color::White) : ramps.Add({foot, a, b}, Color::White);
        }
    }

    void BuildWalls() {
        const auto outline = Outline();
        Surface board, glass;
        const Color pane = PaletteColor("glass")->WithAlpha(0.16f);
        for (size_t i = 0; i + 1 < outline.size(); ++i) {
            const Edge &from = outline[i], &to = outline[i + 1];
            const bool overGoal = from.IsInGoal() && to.IsInGoal();
            const float foot = overGoal ? goalHeight : 0;
            const auto show = [&](Surface& surface, float low, float high, Color color) {
                surface.Add(
                    {from.At(rampWidth, low), from.At(rampWidth, high), to.At(rampWidth, high), to.At(rampWidth, low)},
                    color);
            };
            if (!overGoal) show(board, rampHeight, boards, Color::White);
            show(glass, std::max(foot, boards), ceiling, pane);

            // Makes walls longer at a corner, where their outer side is longer than the inner one.
            const bool bends = Vector3::Dot(from.out, to.out) < 0.9999f;
            const Vector3 a = from.At(rampWidth, 0), b = to.At(rampWidth, 0);
            const Vector3 out = Vector3::Cross(b - a, Vector3::Up).Normalized();
            const Vector3 middle = (a + b) / 2 + out * (thick / 2) + Vector3::Up * ((foot + ceiling) / 2);
            AddBox("Wall", middle, {Vector3::Distance(a, b) + (bends ? thick : 0), ceiling - foot, thick},
                   SurfaceType::Wall, Quaternion::LookRotation(out));
        }
        board.Show("Boards", root);
        glass.Show("Glass", root, true);
        AddBox("Ceiling", {0, ceiling + thick / 2, 0},
               {2 * (halfWidth + rampWidth + thick), thick, 2 * (halfLength + rampWidth + thick)}, SurfaceType::Wall);
    }

    // The floor of a goal rises towards the back, so that the ball rolls out again.
    void BuildGoal(float side) {
        const float line = side * (halfLength + rampWidth), middle = line + side * goalDepth / 2;
        for (float post : {-1.0f, 1.0f})
            AddBox("Goal Side", {post * (goalHalfWidth + thick / 2), goalHeight / 2, middle},
                   {thick, goalHeight, goalDepth}, SurfaceType::Wall);
        AddBox("Goal Back", {0, goalHeight / 2, line + side * (goalDepth + thick / 2)},
               {2 * (goalHalfWidth + thick), goalHeight, thick}, SurfaceType::Wall);
        AddBox("Goal Roof", {0, goalHeight + thick / 2, middle}, {2 * (goalHalfWidth + thick), thick, goalDepth},
               SurfaceType::Wall);

        constexpr float rise = 1.4f;
        Surface slope;
        const Vector3 front{goalHalfWidth * side, 0.01f, line},
            back{goalHalfWidth * side, rise, line + side * goalDepth};
        const auto across = [](Vector3 v) { return Vector3(-v.x, v.y, v.z); };
        slope.Add({across(front), across(back), back, front}, ColorOfHalf(side, 1));
        GameObject& ground = slope.Show("Goal Floor", root);
        ground.AddComponent<MeshCollider>().SetMesh(slope.mesh);
        Tag(ground, SurfaceType::Floor);

        constexpr float behindLine = 0.9f;
        GameObject& mouth = GameObject::Create(side < 0 ? "Goal A" : "Goal B", &root);
        mouth.SetLayer(Layer::IgnoreRaycast);
        mouth.GetTransform().SetLocalPosition(
            {0, goalHeight / 2, line + side * (behindLine + (goalDepth - behindLine) / 2)});
        mouth.AddComponent<BoxCollider>().SetSize({2 * goalHalfWidth, goalHeight, goalDepth - behindLine});
        mouth.AddComponent<SoccerGoal>()._scoringTeam =
            side < 0 ? SoccerGoal::SoccerTeam::TeamB : SoccerGoal::SoccerTeam::TeamA;
    }

    // Makes the zone in which nobody may build. It includes the walls, as parts set at their glass reach into the
    // pitch.
    void BuildBlockZone() {
        GameObject& zone = GameObject::Create("Block Zone", &root);
        zone.SetLayer(Layer::IgnoreRaycast);
        zone.AddComponent<BoxCollider>([](BoxCollider& box) {
            box.SetTrigger(true);
            box.SetCenter({0, ceiling / 2 - 0.5f, 0});
            box.SetSize({2 * (halfWidth + rampWidth + thick), ceiling + 1 + 2 * thick,
                         2 * (halfLength + rampWidth + goalDepth + thick)});
        });
        zone.AddComponent<SoccerPlacementBlockZone>();
    }

    void AddStarts() {
        constexpr Vector2 starts[] = {{0, 14}, {-6, 17}, {6, 17}, {-11, 22}, {11, 22}};
        for (const auto team : {SoccerGoal::SoccerTeam::TeamA, SoccerGoal::SoccerTeam::TeamB})
            for (int i = 0; i < int(std::size(starts)); ++i) {
                const float side = team == SoccerGoal::SoccerTeam::TeamA ? -1.0f : 1.0f;
                GameObject& point = GameObject::Create(side < 0 ? "Start A" : "Start B", &root);
                point.GetTransform().SetLocalPosition({starts[i].x * -side, 0, starts[i].y * side});
                point.GetTransform().SetLocalRotation(Quaternion::Euler(0, side < 0 ? 0 : 180, 0));
                auto& start = point.AddComponent<SoccerPlayerSpawnPoint>();
                start._team = team;
                start._order = i;
            }
    }

    void AddBall() {
        constexpr float radius = 0.7f;
        GameObject& object = GameObject::Create("Ball");
        object.SetLayer(Layer::GravyGunObject);
        object.GetTransform().SetPosition({0, level + radius, 0});
        BuildModel("soccer/ball", object);
        object.AddComponent<SphereCollider>().SetRadius(radius);
        object.AddComponent<Body>();
        object.AddComponent<NetworkView>();
        object.AddComponent<SoccerBall>([](SoccerBall& ball) {
            ball._useRampAssist = true;
            // A kick below its middle lifts the ball a little; a player who jumps into it lifts it much.
            ball._useContactHop = true;
            ball._contactHopVelocityChange = 0.5f;
            ball._contactHopSpeedMultiplier = 0.22f;
            ball._maxContactHopVelocityChange = 4;
            ball._groundContactHopMultiplier = 0.7f;
            ball._maxGroundContactHopVelocityChange = 3;
            ball._useJumpContactHop = true;
            ball._jumpContactHopVelocityChange = 3;
            ball._jumpContactHopSpeedMultiplier = 0.5f;
            ball._jumpContactHorizontalSpeedMultiplier = 0.15f;
            ball._aerialContactLiftVelocityChange = 1;
            ball._maxJumpContactHopVelocityChange = 8;
            ball._jumpContactHopCooldownSeconds = 0.5f;  // one jump lifts the ball once
            // Players of other devices stop the ball as softly as the local player does.
            ball._networkContactBounceMultiplier = 0.3f;
            ball._networkContactSeparationVelocity = 0.2f;
        });
        GameObject::Create("Soccer Match").AddComponent<SoccerMatchManager>()._ball = object.GetComponent<SoccerBall>();
    }

    Transform& root;
};

const SceneBuilder pitch("SoccerPlay", 700, "Pitch", [](Scene&) { PitchBuilder().Build(); });

}  // namespace

}  // namespace game
