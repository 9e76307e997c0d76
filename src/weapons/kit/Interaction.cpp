/*
 * Casts a sphere forward every frame and keeps the interactable it hits, which TryInteract uses
 * when its action is performed.
 */
#include "weapons/kit/Interaction.h"

#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

namespace game::Ombrevo::Kestrune {

void Interactor::Update() {
    // Cleared first, so that a thing that is no longer in reach can't be used.
    interactable = {};
    if (!interactor) return;
    hitResult = Physics().SphereCast({interactor->Position(), interactor->Forward()}, radius, maxDistance, mask);
    // Asks only the collider's own object; a hit on one without an Interactable leaves nothing to
    // use.
    if (hitResult) interactable = Ref<Interactable>(hitResult.collider->GetComponent<Interactable>());
}

void Interactor::TryInteract(const ActionContext& context) {
    // Only Performed counts, so the start and the end of a press don't interact as well.
    if (context.phase == ActionPhase::Performed && CanInteract() && interactable) interactable->Interact(gameObject);
}

}  // namespace game::Ombrevo::Kestrune
