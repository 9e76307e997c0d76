// Templates of the loot, the cart and the loot station. assets/Configs/MazeLoot.json lists the kinds of loot.
#include <algorithm>

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/WorldText.h"
#include "modes/party/repo/Cart.h"
#include "modes/party/repo/Health.h"
#include "modes/party/repo/LootContainer.h"
#include "modes/party/repo/MazeItem.h"
#include "modes/party/repo/RepoLootStation.h"
#include "modes/party/repo/SkinRandomizer.h"
#include "scene/FX.h"

namespace game::Logic::RepoMazeMod {

namespace {

struct LootRow {
    std::string name, model;
    float height = 0.5f;            // metres
    float price = 100;              // $
    float mass = 5;                 // kilograms
    std::vector<ColorName> colors;  // colours that the copies take in turn; empty: those of the model

    RECORD_FIELDS(name, model, height, price, mass, colors)
};

std::vector<LootRow> Loot() {
    const auto rows = Resources().Load<std::vector<LootRow>>("Configs/MazeLoot");
    return rows ? *rows : std::vector<LootRow>();
}

InteractableGravyObject& MakeGrabbable(GameObject& root, float mass) {
    auto& body = root.AddComponent<Body>();
    body.SetMass(mass);
    body.SetInterpolated(true);
    auto& object = root.AddComponent<InteractableGravyObject>();
    object.levelOutOnKinematic = false;
    return object;
}

void AddColors(GameObject& looks, const std::vector<ColorName>& colors) {
    if (colors.empty()) return;
    auto& skin = looks.AddComponent<SkinRandomizer>();
    for (MeshRenderer* renderer : looks.GetComponentsInChildren<MeshRenderer>(true)) skin._skins.emplace_back(renderer);
    for (const std::string& color : colors) {
        const auto& materials = skin._skins.front()->materials;
        auto material = materials.empty() || !materials.front() ? std::make_shared<Material>()
                                                                : std::make_shared<Material>(*materials.front());
        material->color = PaletteColor(color).value_or(Color::White);
        skin._materials.push_back(std::move(material));
    }
}

GameObject* MakeLoot(const std::string& name) {
    const auto rows = Loot();
    const auto row = std::ranges::find(rows, name, &LootRow::name);
    const auto model = row == rows.end() ? nullptr : Model::Load(row->model);
    if (!model) return nullptr;
    GameObject& root = GameObject::CreateTemplate(name);
    GameObject& looks = root.AddChild("Looks");
    const Bounds bounds = model->GetBounds();
    ModelOptions options;
    options.scale = row->height / bounds.Size().y;
    options.colliders = false;
    BuildModel(*model, looks, options);
    AddColors(looks, row->colors);
    auto& box = root.AddComponent<BoxCollider>();
    box.SetCenter(bounds.center * options.scale);
    box.SetSize(bounds.Size() * options.scale);
    root.SetLayerInTree(Layer::GravyGunObject);
    MakeGrabbable(root, row->mass);

    GameObject& fragments = root.AddChild("Fragments", box.Center());
    BuildEffect("blast-dust", fragments);
    fragments.AddComponent<FX>();
    fragments.SetActive(false);
    auto& item = root.AddComponent<MazeItem>();
    item._health = root.AddComponent<Health>();
    item._startPrice = row->price;
    item._centerPoint = root.AddChild("Center", box.Center() + Vector3::Up * (row->height / 2 + 0.15f)).GetTransform();
    item._destroyedFx = fragments.GetComponent<ParticleSystem>();
    root.AddComponent<ItemCollisionDetector>();
    return &root;
}

std::vector<std::string> LootNames() {
    std::vector<std::string> names;
    for (const LootRow& row : Loot()) names.push_back(row.name);
    return names;
}

WorldText& Write(GameObject& parent, Vector3 place, float lineHeight, const std::string& text) {
    return parent.AddChild("Display", place).AddComponent<WorldText>([&](WorldText& display) {
        display.lineHeight = lineHeight;
        display.color = *PaletteColor("green+");
        display.bold = true;
        display.text = text;
    });
}

GameObject* MakeCart() {
    GameObject& root = GameObject::CreateTemplate("Cart");
    GameObject& model = root.AddChild("Model");
    BuildModel("maze/loot-cart", model);
    GameObject& rim = model.AddChild("Rim");
    BuildModel("maze/cart-rim", rim);
    GameObject& held = model.AddChild("Held");
    BuildModel("maze/cart-lamp", held);
    GameObject& free = model.AddChild("Free");
    BuildModel("maze/cart-lamp", free, {.colors = {{"main", *PaletteColor("red")}}});
    root.SetLayerInTree(Layer::GravyGunObject);

    // A solid part below the cart's floor, by which the station notices that the cart has come in.
    GameObject& load = model.AddChild("Load");
    load.SetLayer(Layer::IgnoreRaycast);
    auto& keel = load.AddComponent<BoxCollider>();
    keel.SetCenter({0, 0.2f, 0});
    keel.SetSize({0.8f, 0.1f, 1.2f});
    auto& inside = load.AddComponent<BoxCollider>();
    inside.SetTrigger(true);
    inside.SetCenter({0, 0.85f, 0});
    inside.SetSize({1.14f, 1, 1.64f});
    auto& container = load.AddComponent<LootContainer>();
    container._boxCollider = inside;

    // Monsters keep some distance from the cart where the way is wide enough.
    model.AddComponent<NavObstacle>([](NavObstacle& obstacle) {
        obstacle.center = {0, 0.5f, 0};
        obstacle.size = {2.6f, 1, 3.1f};
        obstacle.giving = true;
    });

    auto& grabbable = MakeGrabbable(root, 60);
    root.GetComponent<Body>()->SetFrozenAxes(Freeze::Rotation);
    auto& cart = root.AddComponent<Cart>();
    cart._lootContainer = container;
    cart._contentTotalCostDisplay = Write(model, {0, 1.12f, -0.98f}, 0.24f, "$0");
    cart._gravyObject = grabbable;
    cart._model = model.GetTransform();
    cart._cartMeshRenderer = rim.GetComponent<MeshRenderer>();
    cart._greenIndicator = held;
    cart._redIndicator = free;
    return &root;
}

GameObject* MakeStation() {
    GameObject& root = GameObject::CreateTemplate("REPOLootStation");
    BuildModel("maze/loot-station", root.AddChild("Looks"));
    root.SetLayer(Layer::IgnoreRaycast);
    auto& zone = root.AddComponent<BoxCollider>();
    zone.SetTrigger(true);
    zone.SetCenter({0, 1, 0});
    zone.SetSize({3.6f, 2, 3.6f});
    auto& station = root.AddComponent<RepoLootStation>();
    station._moneyText = Write(root, {0, 3.1f, 1.9f}, 0.8f, "$0");
    station._centerPoint = root.AddChild("Pad", {0, 0.8f, 0}).GetTransform();
    return &root;
}

const ResourceMaker<GameObject> loot("PrefabsForLoad/RepoItems/", MakeLoot, LootNames);
const ResourceMaker<GameObject> cart("Prefabs/MazeMap/Cart", MakeCart);
const ResourceMaker<GameObject> station("Prefabs/MazeMap/REPOLootStation", MakeStation);

}  // namespace

}  // namespace game::Logic::RepoMazeMod
