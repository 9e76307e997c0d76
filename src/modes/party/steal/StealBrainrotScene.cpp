// Adds to the map of the steal mode, besides its ground: the bases with their spots, pads and gates, both ends of the
// road, the shop and the boards.
#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "modes/party/steal/BaseFixtures.h"
#include "modes/party/steal/IncomeDisplay.h"
#include "modes/party/steal/SAB_CageController.h"
#include "modes/party/steal/SAB_Leaderboard.h"
#include "modes/party/steal/SAB_RectBoundsChecker.h"
#include "modes/party/steal/StealLabels.h"
#include "modes/party/steal/StealModeHandler.h"
#include "modes/party/steal/StealMode_SpotsHandler.h"
#include "scene/Map.h"

namespace game::Logic::StealMode {

namespace {

// In metres. The road runs from south to north, with the fronts of four bases on either side.
constexpr float front = 9.2f, width = 15, depth = 15, roadEnd = 44;
constexpr float gateWidth = 5.4f, gateHeight = 3.7f;

struct BasePlace {
    float side, z;
    const char* color;
};
// The first base is the player's. Bots get the others in this order.
constexpr BasePlace places[] = {{-1, -9, "blue"},    {1, -9, "red"},   {-1, 9, "green"}, {1, 9, "purple"},
                                {-1, -27, "orange"}, {1, -27, "teal"}, {-1, 27, "pink"}, {1, 27, "yellow-"}};
// Spots in a base, seen from its gate: x, z, and the direction in degrees in which the figure looks.
constexpr Vector3 spots[] = {{-5.4f, -3.4f, 90}, {5.4f, -3.4f, 270}, {-5.4f, -6.2f, 90},  {5.4f, -6.2f, 270},
                             {-5.4f, -9, 90},    {5.4f, -9, 270},    {-5.4f, -11.8f, 90}, {5.4f, -11.8f, 270},
                             {-1.7f, -12.9f, 0}, {1.7f, -12.9f, 0}};

GameObject& Below(Transform& parent, const char* name, Vector3 place = {}, float yaw = 0) {
    GameObject& object = GameObject::Create(name, &parent);
    object.GetTransform().SetLocalPose(place, Quaternion::Euler(0, yaw, 0));
    return object;
}

GameObject& AddModel(const char* model, Transform& parent, Vector3 place, float yaw, const char* color) {
    GameObject& object = Below(parent, model, place, yaw);
    BuildModel(model, object, {.colors = {{"main", *PaletteColor(color)}}});
    return object;
}

// Adds an invisible box that notices who is inside it.
GameObject& AddZone(Transform& parent, const char* name, Vector3 place, Vector3 size) {
    GameObject& zone = Below(parent, name, place);
    zone.SetLayer(Layer::IgnoreRaycast);
    auto& box = zone.AddComponent<BoxCollider>();
    box.SetTrigger(true);
    box.SetSize(size);
    return zone;
}

WorldText& Write(Transform& parent, const char* name, Vector3 place, float lineHeight, Color color,
                 WorldText::Align align = WorldText::Align::Center) {
    return Below(parent, name, place, 180).AddComponent<WorldText>([&](WorldText& text) {
        text.lineHeight = lineHeight;
        text.color = color;
        text.bold = true;
        text.align = align;
    });
}

// --- A base ---

StealMode_Spot& AddSpot(Transform& base, int id, const char* color, bool isPlayers) {
    const Vector3 at = spots[id];
    GameObject& object = Below(base, "Spot", {at.x, 0.1f, at.y}, at.z);
    AddModel("steal/spot", object.GetTransform(), {}, 0, color);
    object.SetLayer(Layer::IgnoreRaycast);
    auto& zone = object.AddComponent<BoxCollider>();
    zone.SetTrigger(true);
    zone.SetCenter({0, 1, 0.6f});
    zone.SetSize({1.8f, 2, 2.6f});
    auto& spot = object.AddComponent<StealMode_Spot>();
    spot.Id = id;
    if (!isPlayers) return spot;  // bots get their money without collecting it
    Text& text = AddLabel(object.GetTransform(), "Income", {0, 0.75f, 1.5f}, {2, 0.8f}, 0.26f);
    GameObject& label = *text.gameObject.Parent();
    label.SetActive(false);
    object.AddComponent<IncomeDisplay>([&](IncomeDisplay& income) {
        income._display = label;
        income._text = text;
        income._spot = spot;
    });
    return spot;
}

SAB_CageController& AddCage(Transform& base, bool isPlayers) {
    // The bars have a body of their own, which keeps them out of the navigation mesh: bots must find a way through the
    // gate.
    GameObject& bars = Below(base, "Bars", {0, 0, -0.2f});
    BuildModel("steal/bars", bars);
    auto& box = bars.AddComponent<BoxCollider>();
    box.SetCenter({0, gateHeight / 2, 0});
    box.SetSize({gateWidth, gateHeight, 0.3f});
    bars.AddComponent<Body>().SetKinematic(true);
    bars.SetActive(false);

    GameObject& pad = AddZone(base, "Lock Pad", {1.9f, 1, -2.9f}, {1.8f, 2, 1.8f});
    BuildModel("steal/pad", Below(pad.GetTransform(), "Pad", {0, -1, 0}));
    Text& text = AddLabel(pad.GetTransform(), "Lock", {0, 0.7f, 0}, {2.4f, 0.9f}, 0.34f);
    return pad.AddComponent<SAB_CageController>([&](SAB_CageController& cage) {
        cage._isPlayerBase = isPlayers;
        cage._cage = bars;
        cage._buttonText = text;
        cage.TargetPoint = pad.GetTransform();
    });
}

StealMode_SpotsGroup& AddBase(const BasePlace& place, bool isPlayers) {
    GameObject& root = GameObject::Create(isPlayers ? "Player's Base" : "Base");
    Transform& base = root.GetTransform();
    base.SetPose({place.side * front, 0, place.z}, Quaternion::Euler(0, place.side < 0 ? 90 : 270, 0));
    AddModel("steal/base", base, {}, 0, place.color);
    AddZone(base, "Inside", {0, 2, -depth / 2 + 0.3f}, {width - 1, 4, depth}).AddComponent<GateEnterTrigger>();
    GameObject& unlock = AddZone(base, "Unlock Zone", {0, 1.5f, 1.6f}, {gateWidth, 3, 2});
    unlock.AddComponent<Body>().SetKinematic(true);
    unlock.AddComponent<SAB_UnlockGateTrigger>();
    SAB_CageController& cage = AddCage(base, isPlayers);
    return Below(base, "Spots").AddComponent<StealMode_SpotsGroup>([&](StealMode_SpotsGroup& group) {
        for (int i = 0; i < int(std::size(spots)); ++i)
            group.Spots.emplace_back(AddSpot(base, i, place.color, isPlayers));
        group.BaseCenter = Below(base, "Center", {0, 0.1f, -7.5f}).GetTransform();
        group.Gate = cage;
        group._ownerNameLabel = Write(base, "Owner", {0, 4.4f, 0.13f}, 0.62f, *PaletteColor("navy"));
        group._ownerNameLabel->text = "Free Base";
    });
}

// --- Boards ---

SAB_Leaderboard::ItemsPreset AddBoard(Transform& parent, Vector3 place, float yaw) {
    Transform& board = Below(parent, "Board", place, yaw).GetTransform();
    BuildModel("steal/board", board.gameObject);
    Write(board, "Title", {0, 5.9f, 0.19f}, 0.56f, *PaletteColor("navy")).text = "TOP EARNERS";
    SAB_Leaderboard::ItemsPreset rows;
    for (int i = 0; i < int(std::size(places)); ++i) {
        const float height = 5.25f - 0.5f * float(i);
        const Color color = i == 0 ? *PaletteColor("yellow") : Color::White;
        rows.Items.push_back(
            {Write(board, "Name", {2.55f, height, 0.17f}, 0.42f, color, WorldText::Align::Left),
             Write(board, "Income", {-2.55f, height, 0.17f}, 0.42f, *PaletteColor("green+"), WorldText::Align::Right)});
    }
    return rows;
}

void Build(Scene& scene) {
    if (auto* map = FindComponent<Map>(scene)) map->_mapType = Map::MapType::RobloxSteal;
    auto& bases = GameObject::Create("Bases").AddComponent<StealMode_SpotsHandler>();
    for (const BasePlace& place : places) bases.SpotsGroups.emplace_back(AddBase(place, bases.SpotsGroups.empty()));

    GameObject& boards = GameObject::Create("Leaderboard");
    boards.AddComponent<SAB_Leaderboard>([&](SAB_Leaderboard& board) {
        board._items = {AddBoard(boards.GetTransform(), {16, 0, 50}, 200),
                        AddBoard(boards.GetTransform(), {16, 0, -50}, 340)};
    });

    GameObject& root = GameObject::Create("Steal Mode");
    const auto point = [&](const char* name, Vector3 place, float yaw = 0) {
        return Ref<Transform>(Below(root.GetTransform(), name, place, yaw).GetTransform());
    };
    AddZone(root.GetTransform(), "Shop", {-14.2f, 1.2f, 45.5f}, {3, 2.4f, 5}).AddComponent<SAB_Shop>();

    GameObject& area = Below(root.GetTransform(), "Walking Area");
    area.AddComponent<TarnwickOnline::SpawnArea>().bounds = {{0, 0, 0}, {8, 0, roadEnd - 4}};
    GameObject& home = Below(root.GetTransform(), "Player's Home");
    auto& bounds = home.AddComponent<SAB_RectBoundsChecker>([&](SAB_RectBoundsChecker& checker) {
        checker._plane = SAB_RectBoundsChecker::PlaneMode::XZ;
        checker.SetBounds({places[0].side * (front + depth / 2), 0, places[0].z}, {depth, width});
        checker._playerGate = bases.SpotsGroups.front()->Gate;
    });
    root.AddComponent<StealModeHandler>([&](StealModeHandler& handler) {
        handler._spawnArea = area.GetComponent<TarnwickOnline::SpawnArea>();
        handler._roadStartPoint = point("Road Start", {0, 0.14f, -roadEnd});
        handler._roadEndPoint = point("Road End", {0, 0.14f, roadEnd});
        handler.ShopInteractionPoint = point("Selling", {-14.2f, 0.1f, 45.5f});
        for (size_t i = 1; i < std::size(places); ++i)
            handler._spawnPoints.emplace_back(
                point("Bot Start", {places[i].side * 6, 0.1f, places[i].z}, places[i].side < 0 ? 90 : 270));
        handler.PlayerBaseBounds = bounds;
    });
}

const SceneBuilder builder("StealBrainrot", 700, "Steal Mode", Build);

}  // namespace

}  // namespace game::Logic::StealMode
