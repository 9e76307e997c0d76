#include "modes/party/Roviro.h"

#include <algorithm>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "engine/anim/Animator.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collider.h"
#include "modes/party/RoviroSpot.h"
#include "modes/party/RoviroSpotsContainer.h"
#include "online/session/NetCore.h"

namespace game::Code::Logic::DedevuzMod {

using TarnwickOnline::NetCore;

MethodTable Roviro::Methods() {
    return Component::Methods().With({{"OnPlacedToSpot", &Roviro::OnPlacedToSpot, Caller::Owner},
                                      {"OnRemovedFromSpot", &Roviro::OnRemovedFromSpot, Caller::Owner}});
}

bool Roviro::ControlledByGravityGun() const { return _gravyObject && _gravyObject->holded; }

void Roviro::Wake() {
    if (!_gravyObject) _gravyObject = GetComponent<InteractableGravyObject>();
    _combatActor = GetComponent<CombatActorBase>();
    // The bones leave with the model, and the animator finds them only below itself.
    if (const auto* animator = GetComponent<Animator>()) animator->GetBone(HumanBone::Hips);
}

void Roviro::OnEnable() {
    if (_gravyObject) _gravyObject->OnHoldChanged.Add(*this, &Roviro::OnHoldChanged);
}

void Roviro::OnDisable() {
    if (_gravyObject) _gravyObject->OnHoldChanged.Remove(*this, &Roviro::OnHoldChanged);
}

// This device may have built it only after it was said to stand somewhere.
void Roviro::Start() {
    if (const auto* spots = RoviroSpotsContainer::Instance(); spots && !EnteredPreviewSpot) spots->LetIn(*this);
}

void Roviro::OnDestroy() {
    if (EnteredPreviewSpot && _model) Destroy(*_model);
}

// --- In the hand ---

void Roviro::OnHoldChanged(bool held) {
    if (NetCore::IsOnline())
        FollowHand();
    else if (held)
        RemoveFromSpot();
    else
        OnPlacedToSpot();
}

// Whoever owns it says what it does. That may be a moment after he took it from somebody else, or after he let go of it
// where the spot's owner sees it only now.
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
    if (!NetCore::IsOnline())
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
    // The figure's own animator and solid are switched off with it.
    if (auto* animator = _model->GetComponent<Animator>()) animator->SetEnabled(on);
    if (auto* solid = _model->GetComponent<Collider>()) solid->SetEnabled(on);
}

// Whoever is switched off before he is ready never will be.
bool Roviro::HasStarted() const {
    const auto* list = ActorsController::Instance();
    return !_combatActor || !list || std::ranges::count(list->EnemyActors, _combatActor) > 0 ||
           std::ranges::count(list->CombatActors, _combatActor) > 0;
}

void Roviro::OnPlacedToSpot() {
    // On devices that have just built it, the spot still waits for it.
    if (const auto* spots = RoviroSpotsContainer::Instance(); spots && !EnteredPreviewSpot) spots->LetIn(*this);
    if (!EnteredPreviewSpot || PlacedOnSpot) return;
    const bool ready = HasStarted();
    if (_combatActor) _combatActor->SetAnimatorTrigger("IdleSing");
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
        // One that was still sliding back is turned as it should be.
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
    _movingBackToParentPosition = true;
    RoviroSpot = {};
}

void Roviro::Update() {
    if (_movingBackToParentPosition) SlideBack();
    if (!EnteredPreviewSpot) return;
    if ((_combatActor && _combatActor->dead) || !RoviroSpot) {
        if (RoviroSpot)
            RoviroSpot->ExitPreviewModeOffline(*this);  // each device sees him die
        else
            ExitPreviewSpotMod();
        return;
    }
    if (NetCore::IsOnline()) FollowHand();
    // It was not ready yet, or somebody woke it who could not take it after all.
    if (PlacedOnSpot && !ControlledByGravityGun() && HasStarted()) {
        if (auto* list = ActorsController::Instance()) std::erase(list->CombatActors, _combatActor);
        gameObject.SetActive(false);
    }
}

void Roviro::SlideBack() {
    constexpr float near = 0.03f, pace = 10;  // metres, a second
    if (!_model) return;
    Transform& model = _model->GetTransform();
    const bool arrived = model.LocalPosition().Length() <= near;
    model.SetLocalPosition(
        arrived ? Vector3::Zero
                : Vector3::Lerp(model.LocalPosition(), Vector3::Zero, Math::Clamp01(Time().Delta() * pace)));
    _movingBackToParentPosition = !arrived;
}

}  // namespace game::Code::Logic::DedevuzMod
