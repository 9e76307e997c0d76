#include "vehicles/CarExplosion.h"

#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/base/RandomSource.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "online/session/Belongings.h"
#include "player/CharacterHealth.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"

namespace game {

void CarExplosion::OnEnable() {
    if (!transform.Parent()) return;  // the vehicle has exploded already
    GameObject& vehicle = transform.Parent()->gameObject;
    ThrowOutPlayer(vehicle);
    transform.SetParent(nullptr);
    FlyApart();
    Wreckage::Leave(gameObject, vehicle);
    Destroy(vehicle);
    if (!fireFx) return;
    fireFx->SetActive(true);
    Destroy(fireFx, burningTime);
}

void CarExplosion::ThrowOutPlayer(GameObject& vehicle) {
    if (IsShared(vehicle)) return;
    const auto* ridden = vehicle.GetComponentInParent<IVehicle>(true);
    if (!ridden || !ridden->playerIn) return;
    if (ViewController* view = ViewController::Instance()) view->ActivateCharacter(false);
    if (auto* player = CharacterHealth::Instance()) player->TakeDamage(player->maxHealth);
}

void CarExplosion::FlyApart() {
    for (const Ref<Transform>& part : partsForExplose) {
        if (!part) continue;
        part->SetParent(&transform);
        part->gameObject.SetLayer(Layer::Garbage);
        auto* body = part->gameObject.GetComponent<Body>();
        if (!body) body = &part->gameObject.AddComponent<Body>();
        body->SetKinematic(false);
        if (auto* looks = part->gameObject.GetComponent<MeshRenderer>())
            looks->materials.assign(looks->materials.size(), blackmaterial);
        body->AddExplosionForce(10, transform.Position(), 10, 1.3f, ForceMode::VelocityChange);
        body->AddTorque(Random().InUnitSphere() * Random().Range(5.0f, 10.0f));
        if (auto* solid = part->gameObject.GetComponent<Collider>()) solid->SetEnabled(true);
    }
}

}  // namespace game
