// Makes the building parts and blocks of the catalogue fit each other.
#include <algorithm>
#include <string_view>

#include "catalogue/Catalogue.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Collider.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "world/BuildingBlock.h"

namespace game {

namespace {

using enum BuildingComponentType;
using Side = SnapPoints::Side;

// Returns Block for whole rooms: they don't snap to other parts like walls and floors.
BuildingComponentType TypeOf(const CatalogueRow& row) {
    const auto is = [&](std::initializer_list<std::string_view> words) {
        return std::ranges::any_of(words, [&](auto word) { return row.model.find(word) != std::string::npos; });
    };
    if (row.archetype == "block" || !row.model.starts_with("parts/") || is({"school", "classroom", "cell-", "track"}))
        return Block;
    if (is({"stairs"})) return Stairs;
    if (is({"floor", "roof"})) return Floor;
    return is({"door"}) ? Door : Wall;
}

std::vector<BuildingComponentType> PartnersOf(BuildingComponentType type) {
    switch (type) {
        case Floor: return {Floor, Wall, Door, Stairs, Block};
        case Stairs: return {Floor, Stairs};
        case Block: return {};
        default: return {Floor, Wall, Door};
    }
}

SnapPoints EdgesOf(BuildingComponentType type, const Bounds& bounds, float height) {
    const bool wall = type == Wall || type == Door;
    // Walls meet in the middle of their thickness, so that corners close.
    const float x = bounds.extents.x, z = wall ? 0.01f : bounds.extents.z;
    SnapPoints set;
    set.origin = {0, height, 0};
    // Stairs climb one storey, backwards: the next part stands at their last step. Their rails are higher.
    constexpr float storey = 3;
    const float behind = type == Stairs ? std::min(bounds.Max().y, storey) : height;
    set.points = {{Side::North, {0, height, z}, {}, {}, {}, {}},
                  {Side::East, {x, height, 0}, {}, {}, {}, {}},
                  {Side::South, {0, behind, -z}, {}, {}, {}, {}},
                  {Side::West, {-x, height, 0}, {}, {}, {}, {}}};
    return set;
}

// Rounds to the nearest half metre, as trimmings stick out of parts.
Bounds Rounded(Bounds bounds) {
    for (int i = 0; i < 3; ++i) {
        const float half = std::round(bounds.extents[i] * 4) / 4;
        if (half > 0 && std::abs(half - bounds.extents[i]) < 0.1f) bounds.extents[i] = half;
    }
    return bounds;
}

// Height of the surface that players walk on. Roofs count from their lower end.
float TopOf(const CatalogueRow& row, const Bounds& bounds) {
    return row.model.find("roof") == std::string::npos ? bounds.Max().y : 0;
}

// Adds a lath over each joint, in the colour of the part's frame. Each of two neighbours covers its own side.
void AddStubs(const CatalogueRow& row, const Model& model, BuildingComponent& part) {
    const bool wall = part.type == Wall || part.type == Door;
    const float width = 2 * part.downSnapPoints.GetPointBySide(Side::East).place.x;
    if ((!wall && part.type != Floor) || width < 2 || row.model.find("roof") != std::string::npos) return;
    ModelOptions looks{.colors = {}, .scale = 1, .colliders = false};
    for (const auto& [name, text] : row.colors)
        if (const auto color = PaletteColor(text)) looks.colors[name] = *color;
    const char* frame = "main-";
    for (const char* name : {"joint", "rail", "trim", "beam", "frame"})
        if (model.colors.contains(name)) frame = name;
    looks.colors = {{"main", model.ColorOf(frame, looks)}};
    for (SnapPoints::Point& point : part.downSnapPoints.points) {
        const bool atEnd = point.side == Side::East || point.side == Side::West;
        if (wall && !atEnd) continue;
        GameObject& lath = GameObject::Create("Joint", &part.transform);
        lath.SetLayer(part.gameObject.Layer());
        const float turn = point.side == Side::East    ? 90
                           : point.side == Side::South ? 180
                           : point.side == Side::West  ? 270
                                                       : 0;
        lath.GetTransform().SetLocalPose(point.place, Quaternion::Euler(0, wall ? turn - 90 : turn, 0));
        lath.GetTransform().SetLocalScale(wall ? Vector3(1, part.upperSnapPoints->origin.y / 3, 1)
                                               : Vector3(width / 4, 1, 1));
        BuildModel(wall ? "parts/joint-wall" : "parts/joint-floor", lath, looks);
        lath.SetActive(false);
        point.stub = lath;
    }
}

BuildingComponent& AddBlock(GameObjectType type, GameObject& root) {
    auto& block = root.AddComponent<BuildingBlock>();
    block.gameObjectType = type;
    block.blockMesh = Ref<MeshRenderer>(root.GetComponent<MeshRenderer>());
    // Details that stick out, such as the cube's eyes, leave the place beside the block free. Steps and corners have
    // several colliders, and keep them.
    const BlocksConfig::Block* shape = block.Shape();
    const auto boxes = root.GetComponents<BoxCollider>();
    if (boxes.size() == 1 && shape) {
        boxes.front()->SetSize(shape->sizeInGrid);
        boxes.front()->SetCenter(Vector3::Up * (shape->sizeInGrid.y / 2));
    }
    return block;
}

void MakeSnapping(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    auto& part = row.archetype == "block" ? AddBlock(type, root) : root.AddComponent<BuildingComponent>();
    part.type = TypeOf(row);
    part.ableToSnapTo = PartnersOf(part.type);
    part.snapParallelWallsWithoutGap = part.snapFloorTilesWithoutGap = true;
    const auto model = Model::Load(row.model);
    Bounds bounds;
    if (model) bounds = Rounded(model->GetBounds());
    bounds.extents *= row.scale;
    bounds.center *= row.scale;
    // Walls stand on floors, and the floor above begins where they end: a storey is as high as a wall.
    part.downSnapPoints = EdgesOf(part.type, bounds, part.type == Floor ? TopOf(row, bounds) : 0);
    // Turning stairs come back: their upper end lies above their foot.
    if (row.model == "parts/stairs-turning") part.downSnapPoints.points[2].place.z *= -1;
    if (part.type == Wall || part.type == Door) {
        const float height = std::round(bounds.Max().y * 4) / 4;
        part.upperSnapPoints = EdgesOf(part.type, bounds, height);
    }
    if (model) AddStubs(row, *model, part);
    if (part.type != Door) return;
    for (Transform* child : root.GetTransform().Children()) {
        if (!child->Name().starts_with("Door")) continue;
        auto& leaf = child->gameObject.AddComponent<Body>();
        leaf.SetMass(8);
        leaf.SetKinematic(true);
        leaf.SetAngularDrag(1);
        const auto* solid = child->GetComponentInChildren<Collider>();
        const float middle = solid ? child->InverseTransformPoint(solid->GetBounds().center).x : 0;
        part.doors.push_back({leaf, 0, middle < 0 ? -1.0f : 1.0f});
    }
}

const ArchetypePart parts[] = {{"building part", 245, MakeSnapping}, {"block", 245, MakeSnapping}};

}  // namespace

}  // namespace game
