#include "weapons/events/AnimationEventHandlers.h"

#include "engine/render/MeshRenderer.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/kit/GameModeService.h"

namespace game::Ombrevo::Kestrune {

using Handler = CharacterAnimationEventHandler;

void Handler::Wake() { playerCharacter = CharacterOf(*this); }

CharacterBehaviour* Handler::Receiver() const {
    return playerCharacter && !playerCharacter->IsOutOfPlay() ? playerCharacter.Get() : nullptr;
}

void Handler::OnEjectCasing() {
    if (auto* character = Receiver()) character->EjectCasing();
}
void Handler::OnAmmunitionFill(int amount) {
    if (auto* character = Receiver()) character->FillAmmunition(amount);
}
void Handler::OnSetActiveKnife(int active) {
    if (auto* character = Receiver()) character->SetActiveKnife(active);
}
void Handler::OnGrenade() {
    if (auto* character = Receiver()) character->Grenade();
}
void Handler::OnSetActiveMagazine(int active) {
    if (auto* character = Receiver()) character->SetActiveMagazine(active);
}
void Handler::OnAnimationEndedBolt() {
    if (auto* character = Receiver()) character->AnimationEndedBolt();
}
void Handler::OnAnimationEndedReload() {
    if (auto* character = Receiver()) character->AnimationEndedReload();
}
void Handler::OnAnimationEndedGrenadeThrow() {
    if (auto* character = Receiver()) character->AnimationEndedGrenadeThrow();
}
void Handler::OnAnimationEndedMelee() {
    if (auto* character = Receiver()) character->AnimationEndedMelee();
}
void Handler::OnAnimationEndedInspect() {
    if (auto* character = Receiver()) character->AnimationEndedInspect();
}
void Handler::OnAnimationEndedHolster() {
    if (auto* character = Receiver()) character->AnimationEndedHolster();
}
void Handler::OnSlideBack(int back) {
    if (auto* character = Receiver()) character->SetSlideBack(back);
}

MethodTable Handler::Methods() {
    return Component::Methods().With({{"OnEjectCasing", &Handler::OnEjectCasing},
                                      {"OnAmmunitionFill", &Handler::OnAmmunitionFill},
                                      {"OnSetActiveKnife", &Handler::OnSetActiveKnife},
                                      {"OnGrenade", &Handler::OnGrenade},
                                      {"OnSetActiveMagazine", &Handler::OnSetActiveMagazine},
                                      {"OnAnimationEndedBolt", &Handler::OnAnimationEndedBolt},
                                      {"OnAnimationEndedReload", &Handler::OnAnimationEndedReload},
                                      {"OnAnimationEndedGrenadeThrow", &Handler::OnAnimationEndedGrenadeThrow},
                                      {"OnAnimationEndedMelee", &Handler::OnAnimationEndedMelee},
                                      {"OnAnimationEndedInspect", &Handler::OnAnimationEndedInspect},
                                      {"OnAnimationEndedHolster", &Handler::OnAnimationEndedHolster},
                                      {"OnSlideBack", &Handler::OnSlideBack}});
}

void WeaponAnimationEventHandler::Wake() { weapon = GetComponent<WeaponBehaviour>(); }

void WeaponAnimationEventHandler::OnEjectCasing() {
    if (weapon) weapon->EjectCasing();
}

MethodTable WeaponAnimationEventHandler::Methods() {
    return Component::Methods().With({{"OnEjectCasing", &WeaponAnimationEventHandler::OnEjectCasing}});
}

void CharacterDemonstration::DropMagazine(bool drop) {
    if (!magazineTransform) return;
    magazineTransform->gameObject.SetActive(!drop);
    if (!drop || !prefabMagazine) return;
    GameObject& fallen = Instantiate(*prefabMagazine, magazineTransform->Position(), magazineTransform->Rotation());
    const auto* own = magazineTransform->GetComponent<MeshRenderer>();
    auto* copy = fallen.GetComponent<MeshRenderer>();
    if (own && copy) {
        copy->mesh = own->mesh;
        copy->materials = own->materials;
    }
    Destroy(fallen, 5);
}

void AnimationReceiver::Wake() { characterDemonstration = GetComponent<CharacterDemonstration>(); }

void AnimationReceiver::OnDropMagazine(int shown) {
    if (characterDemonstration) characterDemonstration->DropMagazine(shown == 0);
}

MethodTable AnimationReceiver::Methods() {
    void (AnimationReceiver::*plain)() = &AnimationReceiver::Ignore;
    void (AnimationReceiver::*number)(int) = &AnimationReceiver::Ignore;
    return Component::Methods().With({{"OnDropMagazine", &AnimationReceiver::OnDropMagazine},
                                      {"OnEjectCasing", plain},
                                      {"OnAmmunitionFill", number},
                                      {"OnSetActiveKnife", number},
                                      {"OnGrenade", plain},
                                      {"OnSetActiveMagazine", number},
                                      {"OnAnimationEndedBolt", plain},
                                      {"OnAnimationEndedReload", plain},
                                      {"OnAnimationEndedGrenadeThrow", plain},
                                      {"OnAnimationEndedMelee", plain},
                                      {"OnAnimationEndedInspect", plain},
                                      {"OnAnimationEndedHolster", plain},
                                      {"OnSlideBack", number}});
}

}  // namespace game::Ombrevo::Kestrune
