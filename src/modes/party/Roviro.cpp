#include "modes/party/Roviro.h"

#include <algorithm>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "engine/anim/Animator.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collider.h"
#include "modes/party/RoviroSpot.h"
#include "modes/party/RoviroSpotsContainer.h"

namespace game::Code::Logic::DedevuzMod {

MethodTable Roviro::Methods() {
    return Component::Methods().With({{"OnPlacedToSpot", &Roviro::OnPlacedToSpot, Caller::Owner},
                                      {"OnRemovedFromSpot", &Roviro::OnRemovedFromSpot, Caller::Owner}});
}

bool Roviro::ControlledByGravityGun() const { return _gravyObject && _gravyObject->holded; }

void Roviro::Wake() {
    if (!_gravyObject) _gravyObject = GetComponent<InteractableGravyObject>();
    _combatActor = GetComponent<CombatActorBase>();
    // Finds the bones now: they leave with the model, and the animator searches only below its own object.
    if (const auto* animator = GetComponent<Animator>()) animator->GetBone(HumanBone::Hips);
}

void Roviro::OnEnable() {
    if (_gravyObject) _gravyObject->OnHoldChanged.Add(*this, &Roviro::OnHoldChanged);
}

void Roviro::OnDisable() {
    if (_gravyObject) _gravyObject->OnHoldChanged.Remove(*this, &Roviro::OnHoldChanged);
}

// Puts the character on its spot if the room has said so before this device had built it.
void Roviro::Start() {
    if (const auto* spots = RoviroSpotsContainer::Instance(); spots && !EnteredPreviewSpot) spots->LetIn(*this);
}

void Roviro::OnDestroy() {
    if (EnteredPreviewSpot && _model) Destroy(*_model);
}

// --- Carried by a player ---

void Roviro::OnHoldChanged(bool held) {
    if (GameStatus::IsOnline())
        FollowHand();
    else if (held)
        RemoveFromSpot();
    else
        OnPlacedToSpot();
}

// On the owner's device, tells all whether the character sings. Called every frame: the owner may have taken the
// character from somebody else only a moment later, or let go of it before the spot's device noticed it.
void Roviro::FollowHand() {
    const bool sings = !ControlledByGravityGun();
    if (!EnteredPreviewSpot || sings == PlacedOnSpot || !_gravyObject || !_gravyObject->IsMine()) {
        told = -1;
        return;
    }
    if (std::exchange(told, int(sings)) == int(sings)) return;
    CustomGameplayTools::InvokeActionForAllGameTypes(sings ? &Roviro::OnPlacedToSpot : &Roviro::OnRemovedFromSpot, this,
                                                     {}, Target::All.ViaServer().LatestOnly());
}

void Roviro::RemoveFromSpot() {
    if (!GameStatus::IsOnline())
        OnRemovedFromSpot();
    else if (_gravyObject && _gravyObject->IsMine())
        CustomGameplayTools::InvokeActionForAllGameTypes(&Roviro::OnRemovedFromSpot, this, {},
                                                         Target::All.ViaServer().LatestOnly());
}

void Roviro::TakeOff() {
    const Ref<game::Code::Logic::DedevuzMod::RoviroSpot> spot = RoviroSpot;
    RemoveFromSpot();
    EnableObject();
    if (spot) spot->ExitPreviewMode(*this);
}

// --- Singing ---

void Roviro::Sing(bool on) {
    PlacedOnSpot = on;
    told = -1;
    if (_musicSource) _musicSource->SetActive(on);
    if (!_model) return;
    // The character's own animator and collider are switched off together with it.
    if (auto* animator = _model->GetComponent<Animator>()) animator->SetEnabled(on);
    if (auto* solid = _model->GetComponent<Collider>()) solid->SetEnabled(on);
}

// True once the actor is registered. Switching it off earlier would stop it from ever starting.
bool Roviro::HasStarted() const {
    const auto* list = ActorsController::Instance();
    return !_combatActor || !list || std::ranges::count(list->EnemyActors, _combatActor) > 0 ||
           std::ranges::count(list->CombatActors, _combatActor) > 0;
}

void Roviro::OnPlacedToSpot() {
    // If this device has just built the character, a spot may still be waiting for it.
    if (const auto* spots = RoviroSpotsContainer::Instance(); spots && !EnteredPreviewSpot) spots->LetIn(*this);
    if (!EnteredPreviewSpot || PlacedOnSpot) return;
    const bool ready = HasStarted();
    if (_combatActor) {
        _combatActor->fire.Smother();  // a hidden actor doesn't run the code that ends its fire
        _combatActor->SetAnimatorTrigger("IdleSing");
    }
    Sing(true);
    if (_model) transform.SetPosition(_model->GetTransform().Position());
    if (auto* list = ActorsController::Instance(); list && ready) std::erase(list->CombatActors, _combatActor);
    if (ready) gameObject.SetActive(false);
}

void Roviro::OnRemovedFromSpot() {
    if (!PlacedOnSpot) return;
    Sing(false);
    EnableObject();
    if (!_combatActor) return;
    if (auto* list = ActorsController::Instance();
        list && !_combatActor->dead && std::ranges::count(list->CombatActors, _combatActor) == 0)
        list->CombatActors.push_back(_combatActor);
    _combatActor->SetAnimatorTrigger("Idle");
}

// --- On a spot ---

void Roviro::EnterPreviewSpotMod(game::Code::Logic::DedevuzMod::RoviroSpot& spot, Vector3 position,
                                 Quaternion rotation) {
    if (_model) {
        Transform& model = _model->GetTransform();
        // Remembers the rotation it should have, also if the model was still sliding back.
        _modelLocalRotation = model.LocalRotation();
        model.SetParent(nullptr);
        model.SetPose(position, rotation);
    }
    _movingBackToParentPosition = false;
    if (_combatActor) _combatActor->SetAnimatorTrigger("Idle");
    EnteredPreviewSpot = true;
    RoviroSpot = spot;
}

void Roviro::ExitPreviewSpotMod() {
    if (!EnteredPreviewSpot) return;
    OnRemovedFromSpot();
    if (_model) {
        _model->GetTransform().SetParent(&transform);
        _model->GetTransform().SetLocalRotation(_modelLocalRotation);
    }
    EnteredPreviewSpot = false;
    told = -1;  // a call that comes back now has no effect
    _movingBackToParentPosition = true;
    RoviroSpot = {};
}

void Roviro::Update() {
    if (_movingBackToParentPosition) SlideBack();
    if (!EnteredPreviewSpot) return;
    if ((_combatActor && _combatActor->dead) || !RoviroSpot) {
        if (RoviroSpot)
            // Every device notices the death by itself, so this one needn't tell the others.
            RoviroSpot->ExitPreviewModeOffline(*this);
        else
            ExitPreviewSpotMod();
        return;
    }
    if (GameStatus::IsOnline()) FollowHand();
    // The character was not ready before, or it was switched on by somebody who then could not take it.
    if (PlacedOnSpot && !ControlledByGravityGun() && HasStarted()) {
        if (auto* list = ActorsController::Instance()) std::erase(list->CombatActors, _combatActor);
        gameObject.SetActive(false);
    }
}

void Roviro::SlideBack() {
    constexpr float near = 0.03f, pace = 10;  // metres; part of the way a second
    if (!_model) return;
    Transform& model = _model->GetTransform();
    const bool arrived = model.LocalPosition().Length() <= near;
    model.SetLocalPosition(
        arrived ? Vector3::Zero
                : Vector3::Lerp(model.LocalPosition(), Vector3::Zero, Math::Clamp01(Time().Delta() * pace)));
    _movingBackToParentPosition = !arrived;
}

}  // namespace game::Code::Logic::DedevuzMod
