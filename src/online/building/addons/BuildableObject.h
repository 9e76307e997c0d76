#pragma once

#include <vector>

#include "online/building/BuildingPart.h"
#include "online/building/addons/Interaction.h"

namespace game::BrevaltCOnline {

// Makes a building part begin as a scaffold, which is finished once the player has brought all resources that it needs.
class BuildableObject : public Component, public IInteractable {
public:
    using ResourceType = CarriableObject::ResourceType;
    struct RequiredResource {
        ResourceType m_ResourceType = ResourceType::NONE;
        std::vector<Ref<Renderer>> m_Meshes;  // shown in their finished look once the resource is there
        bool IsAdded = false;
    };

    InteractableType m_InteractableType = InteractableType::BUILDABLE;
    std::vector<RequiredResource> m_RequiredResources;

    InteractableType GetInteractableType() const override { return m_InteractableType; }
    Bounds MeshBounds() const;
    void OnInteracted(IInteractable* target);  // adds one of the resources that the player carries
    void Add(size_t resource);  // `resource` is an index of m_RequiredResources; the last one completes the part
    bool IsComplete() const;
    void Complete();
    int GetResourceCount(ResourceType type) const;
    int GetCurrentResourceCount(ResourceType type) const;
    void SetCollisionWithPlayer(bool ignore) const;
    void OnChangedState(BuildingPart::StateType state);

    void Wake() override;

private:
    BuildingPart& Part() const { return *GetComponent<BuildingPart>(); }

    // Copies of m_Meshes in the finished look, hidden until their resource is added.
    std::vector<Ref<Renderer>> m_DuplicatedRenderers;
};

// Leaves debris behind when the building part around it falls or is removed. No scene of the game has this component.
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
