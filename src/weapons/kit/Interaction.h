#pragma once

// No scene of the game has any of these components.

#include <string>

#include "engine/base/Component.h"
#include "engine/input/InputActions.h"
#include "engine/physics/RaycastHit.h"

namespace game::Ombrevo::Kestrune {

// Something that a player can use when he stands in front of it.
class Interactable : public Component {
public:
    std::string interactionText;

    virtual void Interact(GameObject& interactor) = 0;
    virtual const std::string& GetInteractionText() const { return interactionText; }
};

class InteractorBehaviour : public Component {
public:
    virtual bool CanInteract() const = 0;
    virtual const RaycastHit& GetHitResult() const = 0;
    virtual Interactable* GetInteractable() const = 0;  // null if nothing is in reach
};

// Finds the thing in front of the player that he can use.
class Interactor : public InteractorBehaviour {
public:
    Ref<Transform> interactor;  // searches along its forward direction
    uint32_t mask = ~0u;
    float radius = 1, maxDistance = 5;  // metres

    void TryInteract(const ActionContext& context);
    bool CanInteract() const override { return true; }
    const RaycastHit& GetHitResult() const override { return hitResult; }
    Interactable* GetInteractable() const override { return interactable.Get(); }

    void Update() override;

private:
    RaycastHit hitResult;
    Ref<Interactable> interactable;
};

}  // namespace game::Ombrevo::Kestrune
