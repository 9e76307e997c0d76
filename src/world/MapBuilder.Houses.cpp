#include <algorithm>
#include <array>
#include <cmath>

#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavArea.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Frustum.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "engine/render/ViewBlocker.h"
#include "player/ClampUnitHeightTrigger.h"
#include "world/HouseFurnishing.h"
#include "world/MapBuilder.h"
#include "world/MergedModels.h"
#include "world/NightLights.h"

namespace game {

namespace {

constexpr float cell = 2, storeyHeight = 3.2f;  // metres
constexpr float slab = 0.2f;                    // thickness of a floor
constexpr float board = 0.04f;                  // thickness of its upper layer, which bears nothing
constexpr float plinth = 0.12f;                 // height of the ground floor
// Metres that walls end below the floor above them; each kind of wall has another multiple.
constexpr float sunk = 0.008f;
constexpr float indoorsDistance = 32;  // metres within which rooms are drawn
constexpr float detailsDistance = 60;  // metres within which the bars of windows are drawn

// Walls that a character of a plan stands for: models that are used in turns, and the posts that close the corners.
struct WallKind {
    std::vector<std::string> outside, inside;
    std::string post, innerPost;

    RECORD_FIELDS(outside, inside, post, innerPost)
};
using Style = std::map<std::string, WallKind>;

enum Room { Open, Terrace, Indoors };

// The plan of one storey, as it is drawn in the data. Its top line is the front. Cells are counted from there, and from
// the left.
struct Plan {
    const std::vector<std::string>& lines;
    int width = 0, depth = 0;

    explicit Plan(const std::vector<std::string>& lines) : lines(lines) {
        for (auto& line : lines) width = std::max(width, int(line.size()) / 4);
        depth = int(lines.size()) / 2;
    }
    char At(int column, int line) const {
        if (line < 0 || column < 0 || line >= int(lines.size()) || column >= int(lines[line].size())) return ' ';
        return lines[line][column];
    }
    char Cell(int x, int z) const { return At(4 * x + 2, 2 * z + 1); }
    char WallInFront(int x, int z) const { return At(4 * x + 2, 2 * z); }
    char WallToTheLeft(int x, int z) const { return At(4 * x, 2 * z + 1); }
    Room RoomAt(int x, int z) const {
        const char sign = Cell(x, z);
        return sign == ' ' ? Open : sign == ',' ? Terrace : Indoors;
    }
    bool HasStairs(int x, int z) const {
        const char sign = Cell(x, z);
        return sign == '^' || sign == 'v' || sign == '<' || sign == '>';
    }
    // The middle of a cell. Halves give the places of walls and corners.
    Vector3 Place(float x, float z, float height = 0) const {
        return {(x + 0.5f - width / 2.0f) * cell, height, (depth / 2.0f - z - 0.5f) * cell};
    }
};

// A rectangle of cells of the same kind.
struct Field {
    char kind;
    int x, z, endX, endZ;
};

// Divides cells into rectangles that are as large as possible. Blanks are left out.
std::vector<Field> FieldsOf(std::vector<std::string> cells) {
    std::vector<Field> fields;
    const int depth = int(cells.size()), width = depth > 0 ? int(cells[0].size()) : 0;
    for (int z = 0; z < depth; ++z)
        for (int x = 0; x < width; ++x) {
            const char kind = cells[z][x];
            if (kind == ' ') continue;
            const size_t end = std::min(cells[z].find_first_not_of(kind, x), size_t(width));
            const std::string row = cells[z].substr(x, end - x);
            int back = z;
            while (back < depth && cells[back].compare(x, row.size(), row) == 0)
                cells[back++].replace(x, row.size(), row.size(), ' ');
            fields.push_back({kind, x, z, int(end), back});
        }
    return fields;
}

// Whether a wall hides the things behind it, in spite of its windows. Arches, railings and walls of glass don't.
bool IsSolid(const GameObject& wall) {
    constexpr int columns = 10, rows = 16;
    constexpr float enough = 0.65f;
    const auto* shown = wall.GetComponent<MeshRenderer>();
    if (!shown || !shown->mesh) return false;
    const Mesh& mesh = *shown->mesh;
    std::array<bool, columns * rows> covered{};
    size_t part = 0;
    for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
        while (part < mesh.partStarts.size() && mesh.partStarts[part] <= i) ++part;
        if (shown->materials[part]->transparent) continue;
        for (int point = 0; point < columns * rows; ++point) {
            const float x = (float(point % columns) + 0.5f) * cell / columns - cell / 2;
            const float y = (float(point / columns) + 0.5f) * storeyHeight / rows;
            bool left = false, right = false;
            for (int k = 0; k < 3; ++k) {
                const Vector3 a = mesh.vertices[mesh.triangles[i + k]],
                              b = mesh.vertices[mesh.triangles[i + (k + 1) % 3]];
                ((b.x - a.x) * (y - a.y) - (b.y - a.y) * (x - a.x) > 0 ? left : right) = true;
            }
            if (left != right) covered[point] = true;
        }
    }
    return std::ranges::count(covered, true) >= enough * float(covered.size());
}

Model::Solid Slab(Vector3 size, Vector3 at, const std::string& color, const std::string& pattern = "") {
    Model::Solid solid;
    solid.size = size;
    solid.place.position = at;
    solid.color = color;
    solid.pattern = pattern;
    solid.edge = 0;
    return solid;
}

std::vector<Model::Solid> RoofSolids(const HouseData::Roof& roof, float width, float depth) {
    using Shape = Model::Shape;
    const float out = 2 * roof.overhang, high = roof.height;
    std::vector<Model::Solid> solids;
    auto add = [&](Shape shape, Vector3 size, Vector3 at, const char* color) -> Model::Solid& {
        Model::Solid solid;
        solid.shape = shape;
        solid.size = size;
        solid.place.position = at;
        solid.color = color;
        return solids.emplace_back(solid);
    };
    if (roof.shape == "gable") {
        Model::Solid& inner = add(Shape::Wedge, {width + 0.2f, high, depth}, {0, high / 2, 0}, "main");
        inner.ridge = 0;
        inner.edge = 0.02f;
        const float slope = std::atan2(high, depth / 2), length = std::hypot(high, depth / 2) + roof.overhang;
        for (float side : {-1.0f, 1.0f}) {
            // The roof's surface reaches from the ridge down over the eaves.
            const float z = std::cos(slope) * length / 2, y = high - std::sin(slope) * length / 2;
            add(Shape::Box, {width + out, 0.2f, length}, {0, y + 0.1f, side * z}, "roof").place.rotation =
                Quaternion::Euler(side * slope * RadiansToDegrees, 0, 0);
        }
        Model::Solid& ridge = add(Shape::Capsule, {0.32f, width + out + 0.1f, 0.32f}, {0, high + 0.14f, 0}, "roof-");
        ridge.place.rotation = Quaternion::Euler(0, 0, 90);
        ridge.collider = Model::ColliderKind::None;
        return solids;
    }
    add(Shape::Box, {width + out + 0.1f, 0.2f, depth + out + 0.1f}, {0, 0.1f, 0}, "trim");
    Model::Solid& body = add(Shape::Box, {width + out, high, depth + out}, {0, 0.2f + high / 2, 0}, "roof");
    const float shortest = std::min(width, depth) + out;
    if (roof.shape == "mansard") {
        const float in = std::min(1.1f, shortest / 4) * 2;
        body.top = {1 - in / (width + out), 1 - in / (depth + out)};
        add(Shape::Box, {width + out - in + 0.3f, 0.16f, depth + out - in + 0.3f}, {0, high + 0.24f, 0}, "trim");
    } else {
        const float in = shortest * 0.94f;
        body.top = {1 - in / (width + out), 1 - in / (depth + out)};
    }
    return solids;
}

}  // namespace

// A house in certain colours, to be copied to all its places.
struct MapBuilder::House {
    GameObject* whole = nullptr;  // template
    std::vector<Placed> loose;    // things that don't become a part of the house
    std::vector<Bounds> base;     // slabs that lie on the ground
    Vector3 size;
};

// Puts one house together: storey by storey from the ground, then the roofs.
class MapBuilder::HouseBuilder {
public:
    HouseBuilder(MapBuilder& map, const MapData::Thing& thing, const HouseData& data, const Style& style, House& house)
        : map(map),
          thing(thing),
          data(data),
          style(style),
          house(house),
          outside(house.whole->AddChild("Outside")),
          inside(house.whole->AddChild("Inside")) {}

    void Build();

private:
    // Sets the colours for the next pieces: those of the house, replaced by those of the storey and then of this one
    // house.
    void Paint(const Colors& storey);
    void AddFloors(const Plan& plan, const Plan& below, float height);
    void AddFloor(char kind, Vector3 middle, float width, float depth);
    void AddWalls(const Plan& plan, float height);
    void AddBlockers(const Plan& plan, float height);
    void AddStairs(const Plan& plan, float height);
    void AddRoofs();
    void CloseToWalkers();
    // Things that are heavy, shine or bear writing stay loose; all others become a part of the house.
    void AddThings(const std::vector<Placed>& things, MergedModels& into);
    void AddThings(const Things& things, float height, MergedModels& into);
    void AddModel(const std::string& name, Vector3 at, float yaw, MergedModels& into);
    void AddSolids(std::vector<Model::Solid> solids, const Pose& place, MergedModels& into);
    void Add(const GameObject& piece, const Pose& place, MergedModels& into);

    MapBuilder& map;
    const MapData::Thing& thing;
    const HouseData& data;
    const Style& style;
    House& house;
    GameObject &outside, &inside;
    MergedModels shell, rooms;  // everything of `outside` and `inside`, to be merged
    ModelOptions options;
    int walls = 0;  // number of walls so far, as the models of a kind take turns
    std::vector<Bounds> blockers;
};

void MapBuilder::HouseBuilder::Build() {
    std::vector<const HouseData::Storey*> storeys;
    for (auto& storey : data.storeys) storeys.insert(storeys.end(), size_t(std::max(storey.times, 1)), &storey);
    const HouseData::Storey sky;
    storeys.push_back(&sky);
    for (size_t level = 0; level < storeys.size(); ++level) {
        const HouseData::Storey& storey = *storeys[level];
        Paint(storey.colors);
        const Plan plan(storey.plan), below((level > 0 ? storeys[level - 1] : &sky)->plan);
        const Plan& widest = plan.width > 0 ? plan : below;
        const float height = plinth + float(level) * storeyHeight;
        house.size = Vector3::Max(house.size, {widest.width * cell, height, widest.depth * cell});
        AddFloors(plan, below, height);
        if (plan.width == 0) break;
        AddThings(storey.things, height, rooms);
        AddWalls(plan, height);
        AddBlockers(plan, height);
        AddStairs(plan, height);
    }
    Paint({});
    AddRoofs();
    AddThings(data.things, plinth, shell);

    outside.AddComponent<ViewBlocker>().boxes = std::move(blockers);
    outside.SetTag("Concrete");
    inside.SetTag("Wood");
    shell.Finish(outside, detailsDistance, true);
    rooms.Finish(inside, indoorsDistance, false);
    map.MakePartsMovable(outside);
    map.MakePartsMovable(inside);
    if (data.style == "closed") CloseToWalkers();
}

// Keeps actors from walking in a house that nobody can enter. Flat roofs stay open to those who fly there.
void MapBuilder::HouseBuilder::CloseToWalkers() {
    house.whole->AddComponent<NavArea>([&](NavArea& area) {
        area.size = house.size - Vector3(0, 1, 0);
        area.center.y = area.size.y / 2;
        area.closed = true;
    });
}

void MapBuilder::HouseBuilder::Paint(const Colors& storey) {
    Colors colors = data.colors;
    for (auto* over : {&storey, &thing.colors})
        for (auto& [name, color] : *over) colors[name] = color;
    for (auto& [name, color] : colors)
        if (auto found = PaletteColor(color)) options.colors[name] = *found;
}

// Adds the floors of a storey. Indoor cells with nothing above them get a flat roof.
void MapBuilder::HouseBuilder::AddFloors(const Plan& plan, const Plan& below, float height) {
    const Plan& widest = plan.width > 0 ? plan : below;
    std::vector<std::string> kinds(size_t(widest.depth), std::string(size_t(widest.width), ' '));
    for (int z = 0; z < widest.depth; ++z)
        for (int x = 0; x < widest.width; ++x) {
            if (below.HasStairs(x, z) || plan.Cell(x, z) == ':') continue;
            const Room room = plan.RoomAt(x, z);
            if (room == Indoors)
                kinds[z][x] = 'i';
            else if (room == Terrace || below.RoomAt(x, z) == Indoors)
                kinds[z][x] = 't';
        }
    for (const Field& field : FieldsOf(std::move(kinds)))
        AddFloor(field.kind, widest.Place((field.x + field.endX - 1) / 2.0f, (field.z + field.endZ - 1) / 2.0f, height),
                 (field.endX - field.x) * cell, (field.endZ - field.z) * cell);
}

// Adds boxes that hide the things behind the house. They stand where rooms have solid walls all round.
void MapBuilder::HouseBuilder::AddBlockers(const Plan& plan, float height) {
    const auto isOpen = [&](char sign, Room beyond) {
        if (beyond == Indoors) return false;
        const auto kind = style.find(std::string(1, sign == '|' ? '-' : sign));
        if (kind == style.end() || kind->second.outside.empty()) return true;
        return std::ranges::any_of(kind->second.outside, [&](const std::string& model) {
            static std::map<std::string, bool> solidWalls;  // shared by the houses of all worlds
            const auto [known, isNew] = solidWalls.try_emplace(model);
            if (isNew) known->second = IsSolid(map.Sample(model, {}));
            return !known->second;
        });
    };
    std::vector<std::string> closed(size_t(plan.depth), std::string(size_t(plan.width), ' '));
    for (int z = 0; z < plan.depth; ++z)
        for (int x = 0; x < plan.width; ++x)
            if (plan.RoomAt(x, z) == Indoors && !isOpen(plan.WallInFront(x, z), plan.RoomAt(x, z - 1)) &&
                !isOpen(plan.WallInFront(x, z + 1), plan.RoomAt(x, z + 1)) &&
                !isOpen(plan.WallToTheLeft(x, z), plan.RoomAt(x - 1, z)) &&
                !isOpen(plan.WallToTheLeft(x + 1, z), plan.RoomAt(x + 1, z)))
                closed[z][x] = 'i';
    for (const Field& field : FieldsOf(std::move(closed))) {
        const Vector3 middle =
            plan.Place((field.x + field.endX - 1) / 2.0f, (field.z + field.endZ - 1) / 2.0f, height + storeyHeight / 2);
        const Bounds box{middle,
                         Vector3((field.endX - field.x) * cell, storeyHeight, (field.endZ - field.z) * cell) / 2};
        const auto below = std::ranges::find_if(blockers, [&](const Bounds& other) {
            return Vector3::Distance(box.Min(), other.Min().WithY(other.Max().y)) < 0.01f &&
                   Vector3::Distance(box.Max().WithY(0), other.Max().WithY(0)) < 0.01f;
        });
        if (below != blockers.end())
            below->Encapsulate(box);
        else
            blockers.push_back(box);
    }
}

void MapBuilder::HouseBuilder::AddFloor(char kind, Vector3 middle, float width, float depth) {
    const bool ground = middle.y == plinth;  // nothing but earth is below
    const Vector3 size{width, slab, depth};
    std::vector<Model::Solid> solids{
        Slab(size.WithY(slab - board), {0, -(slab + board) / 2, 0}, ground ? "base" : "ceiling"),
        Slab(size.WithY(board), {0, -board / 2, 0}, kind == 'i' ? "floor" : "terrace",
             kind == 'i' ? "planks" : "tiles")};
    solids[0].collider = Model::ColliderKind::Box;
    solids[1].collider = Model::ColliderKind::None;
    if (ground) {
        solids.push_back(Slab(size + Vector3(0.5f, 0.3f, 0.5f), {0, -0.3f, 0}, "base"));
        house.base.push_back({middle + solids.back().place.position, solids.back().size / 2});
    }
    AddSolids(solids, {middle, {}}, shell);
}

void MapBuilder::HouseBuilder::AddWalls(const Plan& plan, float height) {
    // Where walls of both directions meet, their ends need a post: the one that both directions would have there.
    std::vector<std::array<std::string, 2>> posts(size_t(plan.width + 1) * (plan.depth + 1));
    const auto postsAt = [&](int x, int z) -> auto& { return posts[size_t(z) * (plan.width + 1) + x]; };
    // A wall faces its more open side.
    const auto add = [&](char sign, int x, int z, bool sideways) {
        if (sign == ' ') return;
        const auto kind = style.find(std::string(1, sign == '|' ? '-' : sign));
        if (kind == style.end())
            return LoggerHelper::LogError("MapBuilder", thing.house + ": there is no wall " + sign);
        const Room here = plan.RoomAt(x, z), there = sideways ? plan.RoomAt(x - 1, z) : plan.RoomAt(x, z - 1);
        const bool inner = here == Indoors && there == Indoors;
        const float yaw = (sideways ? 270.0f : 0.0f) + (there > here ? 180.0f : 0.0f);
        const auto& models = inner ? kind->second.inside : kind->second.outside;
        const Vector3 place =
            sideways ? plan.Place(x - 0.5f, float(z), height) : plan.Place(float(x), z - 0.5f, height);
        if (!models.empty())
            AddModel(models[size_t(++walls) % models.size()], place - Vector3(0, inner ? 2 * sunk : sunk, 0), yaw,
                     inner ? rooms : shell);
        for (int end : {0, 1}) {
            std::string& post = (sideways ? postsAt(x, z + end) : postsAt(x + end, z))[sideways];
            if (post.empty() || !inner) post = inner ? kind->second.innerPost : kind->second.post;
        }
    };
    for (int z = 0; z <= plan.depth; ++z)
        for (int x = 0; x <= plan.width; ++x) {
            add(plan.WallInFront(x, z), x, z, false);
            add(plan.WallToTheLeft(x, z), x, z, true);
        }
    for (int z = 0; z <= plan.depth; ++z)
        for (int x = 0; x <= plan.width; ++x)
            if (const auto& [along, across] = postsAt(x, z); !along.empty() && along == across)
                AddModel(along, plan.Place(x - 0.5f, z - 0.5f, height - 3 * sunk), 0, shell);
}

// A flight of stairs takes two cells.
void MapBuilder::HouseBuilder::AddStairs(const Plan& plan, float height) {
    for (int z = 0; z < plan.depth; ++z)
        for (int x = 0; x < plan.width; ++x) {
            if (!plan.HasStairs(x, z)) continue;
            const char sign = plan.Cell(x, z);
            const int toX = sign == '>' ? 1 : sign == '<' ? -1 : 0, toZ = sign == 'v' ? 1 : sign == '^' ? -1 : 0;
            if (plan.Cell(x - toX, z - toZ) == sign) continue;  // this is the upper half of a flight
            const float yaw = toZ < 0 ? 0 : toX > 0 ? 90 : toZ > 0 ? 180 : 270;
            AddModel("house/stairs", plan.Place(x + toX / 2.0f, z + toZ / 2.0f, height), yaw, rooms);
        }
}

void MapBuilder::HouseBuilder::AddRoofs() {
    for (auto& roof : data.roofs) {
        std::vector<float> area = roof.area;
        if (area.size() < 4) area = {-house.size.x / 2, -house.size.z / 2, house.size.x / 2, house.size.z / 2};
        float width = area[2] - area[0] + 0.2f, depth = area[3] - area[1] + 0.2f;
        if (roof.yaw == 90) std::swap(width, depth);
        const Vector3 at{(area[0] + area[2]) / 2, house.size.y + roof.base, (area[1] + area[3]) / 2};
        AddSolids(RoofSolids(roof, width, depth), {at, Quaternion::Euler(0, roof.yaw, 0)}, shell);
    }
}

void MapBuilder::HouseBuilder::AddThings(const Things& things, float height, MergedModels& into) {
    const Pose floor{{0, height, 0}, {}};
    AddThings(map.Place(things, &floor), into);
}

void MapBuilder::HouseBuilder::AddThings(const std::vector<Placed>& things, MergedModels& into) {
    for (const Placed& each : things) {
        const MapData::Thing& it = each.thing;
        const auto group = it.group.empty() ? nullptr : Resources().Load<MapData::Group>("maps/groups/" + it.group);
        if (group)
            AddThings(map.Place(group->things, &each.place), into);
        else if ((it.mass > 0 && !map.standsStill) || it.light > 0 || !it.sign.empty() || !it.effect.empty())
            house.loose.push_back(each);
        else
            Add(map.Sample(it.model, it.colors, it.scale), each.place, into);
    }
}

void MapBuilder::HouseBuilder::AddModel(const std::string& name, Vector3 at, float yaw, MergedModels& into) {
    if (name.empty()) return;
    ModelRef model = Model::Load(name);
    if (!data.pattern.empty()) {
        static std::map<std::string, ModelRef> patterned;  // shared by the houses of all worlds
        ModelRef& known = patterned[name + ' ' + data.pattern];
        if (!known) {
            auto changed = std::make_shared<Model>(*model);
            changed->name += ' ' + data.pattern;
            for (Model::Solid& solid : changed->parts[0].solids)
                if (solid.color == "main") solid.pattern = data.pattern;
            known = changed;
        }
        model = known;
    }
    Add(map.Sample(*model, options), {at, Quaternion::Euler(0, yaw, 0)}, into);
}

void MapBuilder::HouseBuilder::AddSolids(std::vector<Model::Solid> solids, const Pose& place, MergedModels& into) {
    Model model;
    // The name is made of the measures, so that slabs of the same size share a mesh.
    for (auto& solid : solids) {
        char text[96];
        std::snprintf(text, sizeof text, "%.2f,%.2f,%.2f,%.2f ", solid.size.x, solid.size.y, solid.size.z,
                      solid.place.position.y);
        model.name += text + solid.color + solid.pattern;
    }
    model.colors = {{"main", "cream"},  {"trim", "white"},   {"roof", "red"}, {"ceiling", "white"},
                    {"floor", "wood+"}, {"terrace", "grey"}, {"base", "grey"}};
    model.parts[0].solids = std::move(solids);
    Add(map.Sample(model, options), place, into);
}

// Adds a piece to the house. Parts that may move stay objects of their own.
void MapBuilder::HouseBuilder::Add(const GameObject& piece, const Pose& place, MergedModels& into) {
    if (&into == &shell)
        into.Add(piece, place, {map.panes, NightLights::PaneOf(walls)});
    else
        into.Add(piece, place);
    Transform& parent = (&into == &shell ? outside : inside).GetTransform();
    for (Transform* part : piece.GetTransform().Children()) {
        GameObject& copy = map.Copy(part->gameObject, &parent);
        copy.name = part->Name();
        copy.GetTransform().SetLocalPose(place.position + place.rotation * part->LocalPosition(),
                                         place.rotation * part->LocalRotation());
    }
}

const MapBuilder::House& MapBuilder::GetHouse(const MapData::Thing& thing) {
    std::string key = thing.house;
    for (auto& [name, color] : thing.colors) key += ' ' + name + '=' + color;
    auto& house = houses[key];
    if (house) return *house;
    house = std::make_shared<House>();
    const auto data = Resources().Load<HouseData>("maps/houses/" + thing.house);
    const auto style = data ? Resources().Load<Style>("maps/styles/" + data->style) : nullptr;
    if (!style) return *house;
    house->whole = samples[key] = &GameObject::CreateTemplate(thing.house);
    HouseBuilder(*this, thing, *data, *style, *house).Build();
    return *house;
}

// Keeps giants from following the player into a house. On its roof they can reach him.
static void AddCeilings(GameObject& house, Vector3 size) {
    constexpr float roof = 0.5f;  // metres below the top that no longer count as inside
    GameObject& inside = house.AddChild("Ceilings");
    inside.SetLayer(Layer::IgnoreRaycast);
    inside.GetTransform().SetLocalPosition({0, (size.y - roof) / 2, 0});
    auto& area = inside.AddComponent<BoxCollider>();
    area.SetSize(size - Vector3(0, roof, 0));
    area.SetTrigger(true);
    area.SetNoticed(Layer::Mask(Layer::Character));
    inside.AddComponent<ClampUnitHeightTrigger>().maxHeight = storeyHeight;
}

// The floors of a house belong to the same object as what blocks the view through it.
float MapBuilder::BoardsOn(const Component& floor) { return floor.GetComponent<ViewBlocker>() ? board : 0; }

GameObject* MapBuilder::MakeHouse(const std::string& name) {
    panes = NightLights::MakePanes();
    standsStill = true;
    movingParts.clear();
    nightLamps.clear();
    MapData::Thing thing;
    thing.house = name;
    const House& house = GetHouse(thing);
    if (!house.whole) return nullptr;
    // The template must outlive this builder.
    std::erase_if(samples, [&](auto& sample) { return sample.second == house.whole; });
    AddCeilings(*house.whole, house.size);
    GameObject& furnishing = house.whole->AddChild("Furnishing");
    Named named;
    for (const Placed& each : house.loose) BuildThing(each.thing, each.place, &furnishing.GetTransform(), named);
    furnishing.SetActive(false);
    return house.whole;
}

// Where a house stands on a slope, adds a wall of stone that reaches down to the ground.
void MapBuilder::AddBase(GameObject& object, const House& house) {
    constexpr float in = 0.04f;  // metres that the wall of stone stands back
    const Transform& place = object.GetTransform();
    Model model;
    model.colors = {{"main", "grey"}};
    for (const Bounds& slab : house.base) {
        float lowest = slab.Min().y;
        const int columns = int(std::ceil(slab.extents.x)), rows = int(std::ceil(slab.extents.z));
        for (int x = -columns; x <= columns; ++x)
            for (int z = -rows; z <= rows; z += std::abs(x) == columns ? 1 : 2 * rows) {
                const Vector3 below = slab.center + Vector3(slab.extents.x * float(x) / float(columns), 0,
                                                            slab.extents.z * float(z) / float(rows));
                lowest = std::min(lowest, SurfaceAt(place.TransformPoint(below)) - place.Position().y);
            }
        if (lowest == slab.Min().y) continue;
        const float high = slab.center.y - lowest + 0.2f;
        model.parts[0].solids.push_back(Slab({slab.Size().x - 2 * in, high, slab.Size().z - 2 * in},
                                             slab.center - Vector3(0, high / 2, 0), "main", "bricks"));
    }
    if (model.parts[0].solids.empty()) return;
    GameObject& base = object.AddChild("Base");
    base.SetTag("Concrete");
    BuildModel(model, base);
}

void MapBuilder::BuildHouse(const MapData::Thing& thing, const Pose& ground, Transform* parent) {
    const House& house = GetHouse(thing);
    // Houses side by side get slightly different heights, as their roofs would flicker where they meet.
    const Pose place{ground.position + Vector3(0, 0.004f * float(1 + houseCount++ % 5), 0), ground.rotation};
    if (!house.whole) return;
    GameObject& object = Instantiate(*house.whole, parent, &place);
    object.name = thing.name.empty() ? thing.house : thing.name;
    AddCeilings(object, house.size);
    AddBase(object, house);
    const Bounds bounds =
        Transformed({{}, house.size.WithY(house.size.y * 2) / 2}, object.GetTransform().LocalToWorld());
    occupied.push_back(bounds);
    floors.push_back(bounds);

    Named named;
    auto& furnishing = object.AddComponent<HouseFurnishing>();
    furnishing.house = bounds;
    for (const Placed& each : house.loose) {
        const bool stands = each.thing.mass > 0 && each.thing.at.size() == 2;  // on the floor
        Vector3 at = each.place.position;
        // The lowest point of the thing touches what bears it.
        if (stands) at.y -= board + Model::Load(each.thing.model)->GetBounds().Min().y * each.thing.scale;
        GameObject* thing = BuildThing(
            each.thing, {place.position + place.rotation * at, place.rotation * each.place.rotation}, parent, named);
        if (thing && (each.thing.sign.empty() || each.thing.scale < 2))  // large letters are read from afar
            furnishing.Add(*thing, stands);
    }
    for (Transform* part : object.GetTransform().Find("Inside")->Children()) furnishing.Add(part->gameObject);
}

}  // namespace game
