// The tornado that the player gets into.

#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/physics/Body.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/render/Model.h"
#include "engine/render/ParticleEffect.h"
#include "vehicles/CarController.h"
#include "vehicles/TornadoController.h"
#include "vehicles/VehicleParts.h"
#include "vehicles/tornado/TornadoActivator.h"
#include "vehicles/tornado/TornadoVehicleLogic.h"
#include "world/HellicopterProp.h"

namespace game {

namespace {

// The seat of the player in the tornado, with his camera and his health. The tornado's object above moves them.
class TornadoSeat : public Trundor::CarController {
public:
    void Wake() override {
        CarController::Wake();
        RB = Ref<Body>(GetComponentInParent<Body>(true));
    }
    void VehiclePhysicsUpdate() override {}
};

void MakeTornado(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    auto* body = root.GetComponent<Body>();
    const auto model = Model::Load(row.model);
    if (type != GameObjectType::TornadoVehicle || !body || !model) return;
    body->SetKinematic(true);
    body->SetFrozenAxes(Freeze::Rotation);
    Bounds bounds = model->GetBounds();
    bounds.center = bounds.center * row.scale;
    bounds.extents = bounds.extents * row.scale;

    // One round collider replaces those of the model, so that the tornado glides over the ground.
    for (Collider* solid : root.GetComponents<Collider>()) DestroyNow(*solid);
    auto& trunk = root.AddComponent<CapsuleCollider>();
    trunk.SetRadius(bounds.extents.x * 0.4f);
    trunk.SetHeight(bounds.Size().y);
    trunk.SetCenter({0, bounds.Size().y / 2, 0});

    HellicopterProp::SpinLooks(root, 260);
    TornadoVehicleLogic& pull = AddPull<TornadoVehicleLogic>(root);
    TornadoActivator& activator = *pull._tornadoActivator;
    BuildEffect("tornado-dust", root.AddChild("Dust"));
    GameObject& noise = root.AddChild("Noise");
    noise.SetActive(false);
    activator._audioSources = {Ref(AddPlacedSound(
        noise,
        {.clip = MakeSound("wind", 3), .playOnWake = false, .loop = true, .minDistance = 12, .maxDistance = 160}))};
    root.AddComponent<TornadoController>();

    GameObject& seat = root.AddChild("Eye");
    auto& car = seat.AddComponent<TornadoSeat>();
    car.VehicleName = row.type;
    car.isCharacter = true;
    car._useCustomSize = true;
    car._customSize = bounds.extents.y * 2.6f;
    car._customBounds = bounds;
    car.Gearbox.MainRatio = car.Gearbox.ReversGearRatio = 1;
    car.Gearbox.GearsRatio = {1};
    seat.AddComponent<TarnwickOnline::VehicleSeats>()._seats.resize(1);
    AddDoor(seat, bounds);
}

const ArchetypePart tornadoes("vehicle", 402, MakeTornado);

}  // namespace

}  // namespace game
