// Makes the space ships. Their models say where the pilot sits, where guns and missiles are, and where engines burn.

#include "core/Layers.h"
#include "core/SoundManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/TrailRenderer.h"
#include "online/play/SpawnWallsDetector.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/space/ShipGuns.h"
#include "online/space/StartShip_Vehicle.h"
#include "online/vehicles/OrbitCamera.h"
#include "online/vehicles/RoomVehicles.h"
#include "online/vehicles/effects/TrailRendererScroller.h"
#include "vehicles/VehicleParts.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"

namespace game::TarnwickOnline {

namespace {

struct ShipKind {
    const char* name;
    const char* model;
    float mass;
    float trail;  // width of the engines' trails, metres
    bool nitro;
    bool heavilyArmed;
};

constexpr ShipKind kinds[] = {
    {"SpaceShip_1", "space/dart", 900, 0.5f, true, false},
    {"SpaceShip_2", "space/ferry", 3000, 0.8f, false, false},
    {"SpaceShip_3", "space/lion", 6000, 1.2f, true, true},
};

// Adds the points that must be free of walls where a ship is placed: the corners, and the points halfway between them.
void AddOutline(GameObject& root, const Bounds& bounds) {
    GameObject& outline = root.AddChild("Outline");
    outline.AddComponent<SpawnWallsDetector>();
    for (const float x : {-1.0f, 0.0f, 1.0f})
        for (const float y : {-1.0f, 1.0f})
            for (const float z : {-1.0f, 0.0f, 1.0f})
                outline.AddChild(
                    "Point", bounds.center + Vector3(x * bounds.extents.x, y * bounds.extents.y, z * bounds.extents.z));
}

// Adds the pilot's view: the frame of his cockpit, and space before it.
void AddCockpit(StartShip_Vehicle& ship) {
    Transform& seat = *ship.transform.Find("Seat");
    GameObject& view = ship.gameObject.AddChild("Cockpit", seat.LocalPosition() + Vector3(0, 0.95f, 0.4f));
    GameObject& inside = view.AddChild("Inside");
    BuildModel("space/cockpit", inside, {.colors = {}, .colliders = false});
    inside.SetActive(false);
    ship._objectsToActive = {inside};
    GameObject& eyes = view.AddChild("Camera");
    eyes.SetActive(false);
    auto& camera = eyes.AddComponent<Camera>();
    camera.depth = 50;
    camera.nearDistance = 0.12f;
    camera.farDistance = 1600;
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    ship.MyCamera = camera;
    ship._playerRoot = seat;
}

void AddEngines(StartShip_Vehicle& ship, const ShipKind& kind) {
    GameObject& exhausts = ship.gameObject.AddChild("Exhausts");
    AddPlacedSound(exhausts, {.clip = MakeSound("engine.jet", 2),
                              .loop = true,
                              .volume = 0.7f,
                              .minDistance = 8,
                              .maxDistance = 160,
                              .group = SoundManager::MainMixer});
    const auto light = std::make_shared<Material>("Exhaust");
    light->unlit = light->additive = true;
    for (Transform* engine : ship.transform.Children()) {
        if (!engine->Name().starts_with("Exhaust") || engine == &exhausts.GetTransform()) continue;
        GameObject& trail = exhausts.AddChild("Trail", engine->LocalPosition());
        auto& band = trail.AddComponent<TrailRenderer>();
        band.time = 0.7f;
        band.startWidth = kind.trail;
        band.minDistance = 0.5f;
        band.startColor = PaletteColor("teal+")->WithAlpha(0.7f);
        band.endColor = PaletteColor("blue")->WithAlpha(0);
        band.materials = {light};
        band.castsShadows = false;
        trail.AddComponent<TrailRendererScroller>().m_Rigidbody = ship.GetComponent<Body>();
        if (!kind.nitro) continue;
        GameObject& flame = ship.gameObject.AddChild("NitroFlame", engine->LocalPosition());
        flame.GetTransform().SetLocalEulerAngles({0, 180, 0});
        BuildEffect("jet-flame", flame);
        flame.SetActive(false);
        ship._nitroEffects.emplace_back(flame);
    }
    exhausts.SetActive(false);
    ship._exhausts = exhausts;
}

GameObject* MakeShip(const std::string& name) {
    for (const ShipKind& kind : kinds) {
        if (name != kind.name) continue;
        GameObject& root = GameObject::CreateTemplate(kind.name);
        const auto model = Model::Load(kind.model);
        BuildModel(*model, root);
        root.SetLayerInTree(Layer::Ship);
        for (Collider* solid : root.GetComponentsInChildren<Collider>(true)) solid->gameObject.SetTag("Ship");
        root.SetTag("Ship");
        const Bounds bounds = model->GetBounds();
        auto& body = root.AddComponent<Body>();
        body.SetMass(kind.mass);
        body.SetUsesGravity(false);
        body.SetDrag(3.5f);
        body.SetAngularDrag(3);
        body.SetInterpolated(true);
        auto& ship = root.AddComponent<StartShip_Vehicle>();
        ship._canUseNitro = kind.nitro;
        root.AddComponent<bl_NamePlateDrawer>().height = bounds.Max().y + 0.6f;
        root.AddComponent<FocusPoint>();
        AddCockpit(ship);
        AddEngines(ship, kind);
        AddShipGuns(ship, kind.heavilyArmed);
        AddOutline(root, bounds);
        ship.playerModel = Ref<GameObject>(AddRider(root));
        AddDoor(root, bounds);
        root.AddComponent<VehicleRemoteTransformInterpolator>();
        root.AddComponent<NetworkView>().observed = {ship};
        return &root;
    }
    return nullptr;
}

std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (const ShipKind& kind : kinds) names.emplace_back(kind.name);
    return names;
}

const ResourceMaker<GameObject> ships("Network/Prefabs/Items/Ships/", MakeShip, Names);
const RoomVehicle dart("SpaceShip_1", "Dart", "Prefabs/Items/Ships/"),
    ferry("SpaceShip_2", "Ferry", "Prefabs/Items/Ships/"), lion("SpaceShip_3", "Star Lion", "Prefabs/Items/Ships/");

}  // namespace

}  // namespace game::TarnwickOnline
