#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/input/Key.h"
#include "engine/math/Geometry.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"

// Logs, sticks and rocks that a player picks up and carries to the building parts that need them.
namespace game::BrevaltCOnline {

enum class InteractableType { BUILDABLE, CARRIABLE };

// An object that the player can walk up to and use.
class IInteractable {
public:
    virtual ~IInteractable() = default;
    virtual InteractableType GetInteractableType() const = 0;
};

// Finds the object that the player stands before, and raises OnInteractedEvent when he uses it.
class InteractionController : public game::Singleton<InteractionController> {
public:
    Key m_InteractionKey = Key::E;
    float m_InteractionRange = 2;            // metres
    float m_InteractionAngleThreshold = 45;  // degrees off the forward direction of this object
    uint32_t m_InteractionLayer = 0;
    Event<IInteractable*> OnInteractedEvent;

    IInteractable* Interactable() const { return m_Interactable.Get(); }
    void CheckForInteractables();
    void HandleInput();

    void Update() override;

private:
    Ref<IInteractable> m_Interactable;
};

// A loose log, stick or rock.
class CarriableObject : public Component, public IInteractable {
public:
    enum class ResourceType { NONE, LOG, STICK, ROCK };
    // A slot on the player that holds one resource.
    struct CarriableType {
        Ref<Transform> Parent;
        Ref<BrevaltCOnline::CarriableObject> CarriableObject;  // template of the resource that fits here
        Vector3 OffsetPosition, OffsetRotation;
    };

    ResourceType m_CarriableType = ResourceType::NONE;
    InteractableType m_InteractableType = InteractableType::CARRIABLE;
    bool IsCarried = false;
    Ref<Transform> CarriedBy;

    InteractableType GetInteractableType() const override { return m_InteractableType; }
    Bounds MeshBounds() const;
    void PickUp(const CarriableType& slot);
    void Drop(Vector3 velocity);

    void Wake() override;

private:
    Ref<Body> m_Rigidbody;
    Ref<Collider> m_Collider;
};

// The resources that the player carries: one kind at a time.
class CarriableController : public game::Singleton<CarriableController> {
public:
    using ResourceType = CarriableObject::ResourceType;
    struct CarriableSettings {
        CarriableObject::ResourceType ResourceType = CarriableObject::ResourceType::NONE;
        std::vector<CarriableObject::CarriableType> CarriableTypes;  // the slots, in the order in which they fill
    };

    std::vector<CarriableSettings> m_Carriables;
    Key m_DropKey = Key::G;
    float m_DropForce = 10;  // metres a second forward

    const std::vector<Ref<CarriableObject>>& CurrentCarriables() const { return m_CurrentCarriables; }  // oldest first
    int CarriableCount() const { return int(m_CurrentCarriables.size()); }
    ResourceType CurrentType() const;
    void OnInteracted(IInteractable* target);
    void Drop(float force);
    void Remove(CarriableObject* object);  // for a resource that has been used up
    bool IsPickable(const CarriableObject& object) const;
    bool IsFull(const CarriableObject& object) const;
    const CarriableObject::CarriableType* GetNextPosition(ResourceType type) const;

    void Start() override;
    void Update() override;

private:
    const CarriableSettings* SettingsOf(ResourceType type) const;

    std::vector<Ref<CarriableObject>> m_CurrentCarriables;
};

}  // namespace game::BrevaltCOnline
