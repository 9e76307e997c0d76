// Makes the trailer for cars and the cart for horses. They stand in maps on their wheels and a leg.

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/SphereCollider.h"
#include "engine/physics/Wheel.h"
#include "engine/render/Model.h"
#include "vehicles/Handling.h"
#include "vehicles/TrailerController.h"
#include "vehicles/VehicleEffects.h"
#include "vehicles/VehicleParts.h"
#include "vehicles/effects/CarLighting.h"
#include "vehicles/net/VehicleSyncBehaviour.h"
#include "world/SharedMapThing.h"

namespace game {

namespace {

using Trundor::TrailerController;

// Adds the zone at the trailer's hitch: a car that comes near enough can take the trailer.
void AddHitchZone(TrailerController& trailer) {
    Transform& hitch = *trailer.transform.Find("Hitch");
    trailer.TrailerConnectorPosition = hitch;
    hitch.gameObject.SetLayer(Layer::TrailerHitch);
    auto& zone = hitch.gameObject.AddComponent<SphereCollider>();
    zone.SetTrigger(true);
    zone.SetRadius(0.7f);
}

void AddLeg(TrailerController& trailer) {
    Transform& leg = *trailer.transform.Find("Support");
    trailer.TrailerSupportObject = leg.gameObject;
    trailer.DisconnectedSupportPosition = leg.LocalPosition();
    trailer.ConnectedSupportPosition = leg.LocalPosition() + Vector3::Up * 0.3f;
}

TrailerController& MakeTrailer(const char* name, const char* modelName, float mass, const Handling& handling) {
    GameObject& root = GameObject::CreateTemplate(name);
    const auto model = Model::Load(modelName);
    BuildModel(*model, root);
    root.SetLayerInTree(Layer::GravyGunObject);
    auto& body = root.AddComponent<Body>();
    body.SetMass(mass);
    body.SetInterpolated(true);
    body.SetDrag(0.05f);
    body.SetAngularDrag(0.5f);
    root.AddComponent<InteractableGravyObject>();
    root.AddComponent<NetworkView>();
    root.AddComponent<SharedMapThing>();
    auto& trailer = root.AddComponent<TrailerController>();
    trailer.VehicleName = name;
    for (const char* wheel : {"WheelBackLeft", "WheelBackRight"})
        trailer.Wheels.emplace_back(AddWheel(*root.GetTransform().Find(wheel), root, handling, mass / 2));
    AddHitchZone(trailer);
    AddLeg(trailer);
    // The centre of mass lies before the axle, so that the trailer rests on its leg or on the car's hitch.
    GameObject& center = root.AddChild("COM", {0, 0.5f, trailer.Wheels.front()->transform.LocalPosition().z + 0.25f});
    trailer.COM = center.GetTransform();
    AddLamps(root, *model, model->GetBounds());
    trailer.CarLighting = Ref<Trundor::CarLighting>(root.GetComponent<Trundor::CarLighting>());
    root.AddComponent<VehicleSyncBehaviour>();
    return trailer;
}

const ResourceMaker<GameObject> trailer("Prefabs/Vehicles/Trailer", [] {
    return &MakeTrailer("Trailer", "trailer", 260, {.travel = 0.14f}).gameObject;
});

const ResourceMaker<GameObject> cart("Prefabs/Vehicles/HorseCart", [] {
    auto& made = MakeTrailer("HorseCart", "horse-cart", 140, {.travel = 0.05f, .softness = 0.7f});
    AddLean(made.gameObject, 0.5f);
    return &made.gameObject;
});

}  // namespace

}  // namespace game
