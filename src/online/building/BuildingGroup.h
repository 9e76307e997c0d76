#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game::BrevaltCOnline {

class BuildingPart;

// Building parts that stand near each other. BuildingManager can have distant groups drawn as one mesh per material.
class BuildingGroup : public Component {
public:
    static constexpr const char *ORIGIN_TRANSFORM_NAME = "OriginalParent", *BATCHED_TRANSFORM_NAME = "BatchedParent";

    std::string m_Identifier;
    Event<BuildingPart*> OnRegisterBuildingPartEvent;
    Event<> OnUnregisterBuildingPartEvent, OnBatchedBuildingGroupEvent, OnUnbatchedBuildingGroupEvent;

    const std::vector<Ref<BuildingPart>>& RegisteredBuildingPart() const { return m_RegisteredPart; }
    bool Batched() const { return batched; }
    void RegisterBuildingPart(BuildingPart* part);
    void UnregisterBuildingPart(BuildingPart* part);
    void BatchBuildingGroup();
    void UnbatchBuildingGroup();

    void Wake() override;
    void OnEnable() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    // Parent of the parts, and of the joined meshes that are drawn in their place.
    Ref<Transform> m_OriginalTransform, m_BatchedTransform;
    std::vector<Ref<BuildingPart>> m_RegisteredPart;
    bool batched = false;
};

}  // namespace game::BrevaltCOnline
