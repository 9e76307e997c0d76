// Templates of the parts that players of a room build houses of, in squares of four metres and storeys of three, and
// the objects in the scene that manage and save them.
#include <string_view>

#include "core/Layers.h"
#include "core/PlayLayer.h"
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/render/Model.h"
#include "modes/party/redlight/SquidGameRoomHelper.h"
#include "online/building/BuildingConditions.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/building/BuildingSaver.h"
#include "online/building/BuildingSocket.h"
#include "online/building/KitMath.h"
#include "online/play/NetGGItemCore.h"

namespace game::BrevaltCOnline {

namespace {

struct Construction {
    const char *name, *type, *model;
};

// Do not change names: identifiers are made of them, and saved buildings contain these.
// The stairs are higher than a wall, as the next floor lies on top of it.
constexpr Construction constructions[] = {
    {"Floor", "Floor", "parts/floor"},         {"Wall", "Wall", "parts/wall"},
    {"Doorway", "Wall", "parts/wall-doorway"}, {"Window", "Wall", "parts/wall-window"},
    {"Stairs", "Stairs", "parts/stairs-high"}, {"Roof", "Roof", "parts/wood-roof"},
    {"Fence", "Fence", "parts/fence-wood"},
};

constexpr float side = 4, storey = 3, floorTop = 0.2f;  // metres

using Point = BuildingSocket::SnappingPointSettings;

Point Takes(const char* type, Vector3 position = {}, float turn = 0) {
    Point point;
    point.m_MatchBy = Point::MatchType::BUILDING_PART_TYPE;
    point.m_Type = type;
    point.m_Position = position;
    point.m_Rotation = {0, turn, 0};
    return point;
}

void AddSocket(GameObject& part, Vector3 place, float turn, std::vector<Point> points) {
    GameObject& object = part.AddChild("Socket", place, Quaternion::Euler(0, turn, 0));
    object.AddComponent<BuildingSocket>().m_SnappingPoints = std::move(points);
}

// Adds sockets for walls and fences on the edges, for further floors beyond them, and for stairs.
void AddFloorSockets(GameObject& floor) {
    for (const float turn : {0.0f, 90.0f, 180.0f, 270.0f})
        AddSocket(floor, Quaternion::Euler(0, turn, 0) * Vector3(0, floorTop, side / 2), turn,
                  {Takes("Wall"), Takes("Fence"), Takes("Floor", {0, -floorTop, side / 2})});
    AddSocket(floor, {0, floorTop, 0}, 0, {Takes("Stairs")});
}

// Adds sockets on top for the floors, roofs and walls of the next storey, and at the left and right for further walls.
void AddWallSockets(GameObject& wall) {
    for (const float turn : {0.0f, 180.0f}) {
        const Quaternion way = Quaternion::Euler(0, turn, 0);
        AddSocket(wall, way * Vector3(0, storey, 0.3f), turn,
                  {Takes("Floor", {0, 0, side / 2 - 0.3f}), Takes("Roof", {0, 0, side / 2 - 0.3f}, 180)});
        AddSocket(wall, way * Vector3(side / 2, storey / 2, 0), turn, {Takes("Wall", {side / 2, -storey / 2, 0})});
    }
    AddSocket(wall, {0, storey, 0}, 0, {Takes("Wall")});
}

GameObject* MakePart(const Construction& construction) {
    GameObject& object = GameObject::CreateTemplate(construction.name);
    BuildModel(construction.model, object);
    object.SetLayerInTree(Layer::Default);
    object.AddComponent<NetworkView>([](NetworkView& view) {
        view.isFixed = true;  // otherwise any player could become the owner and remove the part
        view.streaming = false;
    });
    object.AddComponent<TarnwickOnline::GGItem_NewConstruction>();
    auto& part = object.AddComponent<BuildingPart>();
    part.m_GeneralSettings.m_Name = construction.name;
    part.m_GeneralSettings.m_Type = construction.type;
    part.m_GeneralSettings.m_Identifier = std::string("construction.") + construction.name;
    if (const auto model = Model::Load(construction.model)) part.m_ModelSettings.m_ModelBounds = model->GetBounds();
    part.m_PreviewSettings.m_RotateAxis = {0, 90, 0};
    part.m_PreviewSettings.m_CanRotateOnSocket = std::string_view(construction.type) == "Stairs";
    object.AddComponent<BuildingBasicsCondition>();
    object.AddComponent<BuildingCollisionCondition>();
    auto& support = object.AddComponent<BuildingPhysicsCondition>();
    const Bounds& bounds = part.m_ModelSettings.m_ModelBounds;
    BuildingPhysicsCondition::StabilityRay below;
    below.m_LayerMask = Layer::Mask(Layer::Default, Layer::GravyGunObject);
    below.m_RequireAnyCollider = true;
    // The box below a floor or roof reaches the walls at its sides. Below a wall it must not reach those round the
    // corner.
    const float aside = bounds.extents.z > 1 ? 0.05f : 0.2f;
    below.m_Bounds = {{bounds.center.x, bounds.Min().y, bounds.center.z},
                      {bounds.extents.x - aside, 0.15f, std::max(bounds.extents.z, 0.15f)}};
    support.m_Points = {below};
    // After loading, unsaved things that the part stood on are missing, and it must not fall.
    support.m_CheckStabilityInterval = 0;
    if (part.m_GeneralSettings.m_Type == "Floor") AddFloorSockets(object);
    if (part.m_GeneralSettings.m_Type == "Wall") AddWallSockets(object);
    return &object;
}

GameObject* FindPart(const std::string& name) {
    for (const Construction& construction : constructions)
        if (construction.name == name) return MakePart(construction);
    return nullptr;
}

std::shared_ptr<Material> MakeGhostMaterial() {
    auto ghost = std::make_shared<Material>("Preview", Color(1, 1, 1, 0.3f));
    ghost->transparent = true;
    return ghost;
}

const std::string folder = std::string("Network/") + BuildingPart::TemplateFolder;
const ResourceMaker<GameObject> parts(folder, FindPart, ConstructionNames);
const ResourceMaker<Material> ghost("Materials/Default_Preview", MakeGhostMaterial);

void BuildKit(Scene&) {
    GameObject& object = GameObject::Create("Building Manager");
    auto& manager = object.AddComponent<BuildingManager>();
    // The renderer draws like parts in one call. Joined, they are no faster, and each change joins the house anew.
    manager.m_BuildingBatchingSettings.m_UseBuildingBatching = false;
    for (const std::string& name : ConstructionNames())
        manager.m_BuildingPartReferences.emplace_back(
            Resources().Load<GameObject>(folder + name)->GetComponent<BuildingPart>());
    if (SquidGameRoomHelper::IsSquidGameMode()) return;  // the field is cleared for each run, so nothing is saved
    auto& saver = object.AddComponent<BuildingSaver>();
    saver.m_UseAutoSaver = true;
    saver.m_AutoSaverInterval = 3;
}

const PlayLayer kit(300, "Construction Kit", BuildKit);

}  // namespace

std::vector<std::string> ConstructionNames() {
    std::vector<std::string> names;
    for (const Construction& construction : constructions) names.emplace_back(construction.name);
    return names;
}

}  // namespace game::BrevaltCOnline
