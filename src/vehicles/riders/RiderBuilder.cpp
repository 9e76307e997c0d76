// Adds the moving parts of bikes, the wheelchair and the shopping cart, and seats their riders.

#include "catalogue/Catalogue.h"
#include "core/SoundManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "vehicles/Bike.h"
#include "vehicles/VehicleParts.h"
#include "vehicles/VehicleSeats.h"
#include "vehicles/riders/CartStabilizer.h"
#include "vehicles/riders/PedalTargetUpdater.h"
#include "vehicles/riders/SeatedRider.h"
#include "vehicles/riders/WheelchairAnimation.h"

namespace game {

namespace {

AudioSource& AddRollingSound(GameObject& root, const char* sound) {
    return AddPlacedSound(root.GetTransform().AddChild(sound).gameObject, {.clip = MakeSound(sound),
                                                                           .playOnWake = false,
                                                                           .loop = true,
                                                                           .volume = 0,
                                                                           .minDistance = 3,
                                                                           .group = SoundManager::MainMixer});
}

// Adds the pedals. They lie opposite each other on the crank, `pedalAngle` degrees from its top.
void AddPedals(Trundor::Bike& bike, SeatedRider& rider) {
    constexpr float pedalAngle = 40, length = 0.13f;
    Transform& crank = bike._pedal->AddChild("Crank");
    crank.SetLocalEulerAngles({pedalAngle + 90, 0, 0});
    auto& pedals = crank.gameObject.AddComponent<PedalTargetUpdater>();
    pedals._pedalRoot = crank;
    pedals._center = bike.transform.AddChild("CrankCenter", bike._pedal->LocalPosition());
    pedals._leftPedal = crank.AddChild("PedalLeft", {0, 0, length});
    pedals._rightPedal = crank.AddChild("PedalRight", {0, 0, -length});
    pedals._targetOffset = 0.01f;
    bike._leftFootTarget = pedals._leftTarget = bike.transform.AddChild("FootLeft");
    bike._rightFootTarget = pedals._rightTarget = bike.transform.AddChild("FootRight");
    // The feet stand beside the frame.
    bike._leftFootIK = bike.transform.AddChild("LeftFootGoal");
    bike._rightFootIK = bike.transform.AddChild("RightFootGoal");
    rider.leftFoot = bike._leftFootIK->AddChild("Left", {-0.12f, 0, 0});
    rider.rightFoot = bike._rightFootIK->AddChild("Right", {0.12f, 0, 0});
    bike._engineSFX = AddRollingSound(bike.gameObject, "roll");
}

void AddPegs(GameObject& root, Transform& seat, SeatedRider& rider) {
    const Vector3 place = seat.LocalPosition();
    rider.leftFoot = root.GetTransform().AddChild("PegLeft", {-0.19f, 0.36f, place.z + 0.3f});
    rider.rightFoot = root.GetTransform().AddChild("PegRight", {0.19f, 0.36f, place.z + 0.3f});
}

void MakeRider(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    const auto* seats = root.GetComponent<TarnwickOnline::VehicleSeats>();
    if (const auto model = Model::Load(row.model); model && seats && seats->_seats.size() > 1)
        AddPassengerView(root, model->GetBounds());
    Transform* seat = root.GetTransform().Find("Seat");
    auto* rider = seat ? seat->GetComponentInChildren<SeatedRider>(true) : nullptr;
    if (!rider) return;
    if (auto* bicycle = root.GetComponent<Trundor::Bike>(); bicycle && bicycle->_pedal)
        AddPedals(*bicycle, *rider);
    else if (root.GetComponent<Trundor::BikeController>())
        AddPegs(root, *seat, *rider);
    if (type == GameObjectType::ShoppingCart) AddLean(root);
    if (type != GameObjectType::WheelchairVehicle) return;
    rider->leftHand = rider->rightHand = {};
    auto& pushing = root.AddComponent<WheelchairAnimation>();
    pushing._animator = Ref<Animator>(rider->GetComponent<Animator>());
    pushing._windSound = AddRollingSound(root, "wind");
}

const ArchetypePart riders("vehicle", 410, MakeRider);

}  // namespace

void AddLean(GameObject& root, float tilt) {
    auto* looks = root.GetComponent<MeshRenderer>();
    if (!looks) return;
    Transform& basket = root.GetTransform().AddChild("Basket", {0, 0.1f, 0});
    Transform& seen = basket.AddChild("Looks", {0, -0.1f, 0});
    auto& copy = seen.gameObject.AddComponent<MeshRenderer>();
    copy.mesh = looks->mesh;
    copy.materials = looks->materials;
    DestroyNow(*looks);
    for (const char* part : {"Seat", "SteeringWheel"})
        if (Transform* moved = root.GetTransform().Find(part)) moved->SetParent(&basket);
    auto& lean = root.AddComponent<CartStabilizer>();
    lean._tiltMultiplier = tilt;
    lean._body = basket;
    lean._rootStabilizer = root.GetTransform().AddChild("LeanRoot", {0, 1, 0});
    lean._topStabilizer = root.GetTransform().AddChild("LeanTop", {0, 1, 0});
}

}  // namespace game
