#pragma once

#include <vector>

#include "online/building/BuildingPart.h"
#include "online/building/addons/Interaction.h"

namespace game::BrevaltCOnline {

// A building part that is a scaffold at first, and stands once the player has brought everything that it needs.
class BuildableObject : public Component, public IInteractable {
public:
    using ResourceType = CarriableObject::ResourceType;
    struct RequiredResource {
        ResourceType m_ResourceType = ResourceType::NONE;
        std::vector<Ref<Renderer>> m_Meshes;  // what it becomes
        bool IsAdded = false;
    };

    InteractableType m_InteractableType = InteractableType::BUILDABLE;
    std::vector<RequiredResource> m_RequiredResources;

    InteractableType GetInteractableType() const override { return m_InteractableType; }
    Bounds MeshBounds() const;
    void OnInteracted(IInteractable* target);  // feeds it one of what is carried
    void Add(size_t resource);                 // by its place; the last one completes it
    bool IsComplete() const;
    void Complete();
    int GetResourceCount(ResourceType type) const;
    int GetCurrentResourceCount(ResourceType type) const;
    void SetCollisionWithPlayer(bool ignore) const;
    void OnChangedState(BuildingPart::StateType state);

    void Wake() override;

private:
    BuildingPart& Part() const { return *GetComponent<BuildingPart>(); }

    std::vector<Ref<Renderer>> m_DuplicatedRenderers;  // the finished look, resource by resource
};

// Leaves a heap behind when the part round it falls or is taken away. No scene of the game has it.
class InstantiateOnDestroy : public Component {
public:
    Ref<GameObject> m_BuildingDebris;
    float m_BuildingDebrisLifetime = 15;  // seconds

    void Start() override;
    void OnDestroy() override;

private:
    GameObject& LeaveDebris() const;

    Ref<BuildingPart> m_BuildingPart;
};

}  // namespace game::BrevaltCOnline
