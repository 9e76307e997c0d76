#pragma once

#include <vector>

#include "online/vehicles/guns/Module.h"

namespace game::DraxumCOnline::Orvennic {

class Triggerable;

// Says which weapons of a vehicle fire with which button. There can be several such choices, its trigger groups, and
// the pilot switches between them.
class TriggerablesManager : public ModuleManager {
public:
    struct Trigger {  // fires all weapons of one button in turn
        int triggerIndex = 0;
        float triggerInterval = 0.25f;  // seconds
        int lastTriggeredIndex = -1;
        double lastTriggeredTime = -1000;
        bool isTriggering = false;
    };
    struct MountedTriggerable {
        Ref<Triggerable> triggerable;
        std::vector<int> triggerValuesByGroup;  // the button that fires the weapon, for each trigger group
    };

    std::vector<Trigger> triggers;
    std::vector<Ref<Triggerable>> startingTriggerables;  // weapons that are not in a module

    // --- Buttons ---
    void StartTriggeringAtIndex(int triggerIndex);
    void StopTriggeringAtIndex(int triggerIndex);
    void StopTriggeringAll();
    void TriggerOnce(int triggerIndex);
    bool IsTriggering(int triggerIndex) const;
    bool TriggeringEnabled() const { return triggeringEnabled; }
    void SetTriggeringEnabled(bool on);

    // --- Groups ---
    int NumGroups() const { return numGroups; }
    int SelectedTriggerGroupIndex() const { return selectedTriggerGroupIndex; }  // -1: there is none
    void SetSelectedTriggerGroup(int group);
    void AddTriggerGroup();
    void RemoveTriggerGroup(int group);
    void SetTriggerValue(int group, int triggerable, int triggerIndex);
    int GetTriggerValue(int group, int triggerable) const;
    std::vector<int> GetTriggerValues(int group) const;
    const std::vector<MountedTriggerable>& MountedTriggerables() const { return mountedTriggerables; }

    void Wake() override;
    void Update() override;
    void OnDisable() override { StopTriggeringAll(); }

protected:
    void OnModuleMounted(Module& module) override;
    void OnModuleUnmounted(Module& module) override;

private:
    void CreateMountedTriggerable(Triggerable& triggerable);
    bool Answers(const MountedTriggerable& mounted, int triggerIndex) const;
    void ForAll(int triggerIndex, void (Triggerable::*order)());

    std::vector<MountedTriggerable> mountedTriggerables;
    std::vector<int> triggeredIndexes;
    bool triggeringEnabled = true;
    int numGroups = 0, selectedTriggerGroupIndex = -1;
};

}  // namespace game::DraxumCOnline::Orvennic
