#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "online/building/BuildersMark.h"

namespace game::BrevaltCOnline {

class BuildingArea;
class BuildingGroup;
class BuildingPart;
class BuildingSocket;

// Knows the templates of all parts that can be built, and everything that the players of the room have built with them.
class BuildingManager : public Features::Runtime::Bases::Singleton<BuildingManager> {
public:
    // Switches off the sockets and areas that are out of the builder's reach.
    struct AreaOfInterestSettings {
        bool m_AreaOfInterest = false;
        bool m_AffectBuildingAreas = true, m_AffectBuildingSockets = true;
        float m_RefreshInterval = 0.5f;  // seconds
    };
    // Draws distant groups of parts as one.
    struct BuildingBatchingSettings {
        bool m_UseBuildingBatching = true;
    };

    std::vector<Ref<BuildingPart>> m_BuildingPartReferences;  // the templates, in the order of menus
    std::vector<std::string> m_AllSurfaces;                   // see BuildingCollisionSurface
    AreaOfInterestSettings m_AreaOfInterestSettings;
    BuildingBatchingSettings m_BuildingBatchingSettings;
    Event<BuildingPart*> OnPlacingBuildingPartEvent, OnDestroyingBuildingPartEvent;
    Event<BuildingArea*> OnRegisterBuildingAreaEvent;
    Event<BuildingPart*> OnRegisterBuildingPartEvent;
    Event<BuildingSocket*> OnRegisterBuildingSocketEvent;
    Event<BuildingGroup*> OnRegisterBuildingGroupEvent;
    Event<> OnUnregisterBuildingAreaEvent, OnUnregisterBuildingPartEvent, OnUnregisterBuildingSocketEvent,
        OnUnregisterBuildingGroupEvent;

    // --- The registries ---
    const std::vector<Ref<BuildingArea>>& RegisteredBuildingAreas() const { return m_RegisteredBuildingAreas; }
    const std::vector<Ref<BuildingPart>>& RegisteredBuildingParts() const { return m_RegisteredBuildingParts; }
    const std::vector<Ref<BuildingSocket>>& RegisteredBuildingSockets() const { return m_RegisteredBuildingSockets; }
    const std::vector<Ref<BuildingGroup>>& RegisteredBuildingGroups() const { return m_RegisteredBuildingGroups; }
    void RegisterBuildingArea(BuildingArea* area);
    void RegisterBuildingPart(BuildingPart* part);
    void RegisterBuildingSocket(BuildingSocket* socket);
    void RegisterBuildingGroup(BuildingGroup* group);
    void UnregisterBuildingArea(BuildingArea* area);
    void UnregisterBuildingPart(BuildingPart* part);
    void UnregisterBuildingSocket(BuildingSocket* socket);
    void UnregisterBuildingGroup(BuildingGroup* group);

    // --- Templates. Each returns null if there is none. ---
    BuildingPart* GetBuildingPartByIdentifier(const std::string& identifier) const;
    BuildingPart* GetBuildingPartByName(const std::string& name) const;
    BuildingPart* GetBuildingPartByCategory(const std::string& type) const;  // the first one of this type
    BuildingPart* GetBuildingPartByIndex(int index) const;

    // Places a copy of `original` for all players of the room; `rotation` in degrees. A part that is put up again keeps
    // the mark of its builder. Returns this device's copy, or null.
    BuildingPart* PlaceBuildingPart(const BuildingPart* original, Vector3 position, Vector3 rotation, Vector3 scale,
                                    bool createNewGroup = true, const std::string& mark = BuildersMark::New());
    void DestroyBuildingPart(BuildingPart* part);  // on all devices
    BuildingArea* GetClosestBuildingArea(Vector3 position) const;
    BuildingGroup* GetClosestBuildingGroup(const BuildingPart& part) const;
    BuildingGroup& CreateBuildingGroup(const BuildingPart& part) const;

    void Wake() override;
    void Update() override { UpdateBuildingBatching(); }

private:
    void UpdateAreaOfInterest() const;
    void UpdateBuildingBatching() const;
    Routine KeepUpdating();

    std::vector<Ref<BuildingArea>> m_RegisteredBuildingAreas;
    std::vector<Ref<BuildingPart>> m_RegisteredBuildingParts;
    std::vector<Ref<BuildingSocket>> m_RegisteredBuildingSockets;
    std::vector<Ref<BuildingGroup>> m_RegisteredBuildingGroups;
};

// Names of all parts that can be built.
std::vector<std::string> ConstructionNames();

}  // namespace game::BrevaltCOnline
