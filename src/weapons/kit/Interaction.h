#pragma once

// No scene of the game has any of these.

#include <string>

#include "engine/base/Component.h"
#include "engine/input/InputActions.h"
#include "engine/physics/RaycastHit.h"

namespace game::Ombrevo::Kestrune {

// Something that a player can use by standing before it.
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
    virtual Interactable* GetInteractable() const = 0;  // null for none in reach
};

// Finds what the player could use in front of him.
class Interactor : public InteractorBehaviour {
public:
    Ref<Transform> interactor;  // looks along its forward direction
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
