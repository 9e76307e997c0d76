#include "online/vehicles/guns/TriggerablesManager.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "online/vehicles/guns/Triggerable.h"

namespace game::DraxumCOnline::Orvennic {

void TriggerablesManager::Wake() {
    AddTriggerGroup();
    for (const Ref<Triggerable>& triggerable : startingTriggerables)
        if (triggerable) CreateMountedTriggerable(*triggerable);
}

// --- What is mounted ---

void TriggerablesManager::CreateMountedTriggerable(Triggerable& triggerable) {
    mountedTriggerables.push_back(
        {Ref<Triggerable>(triggerable), std::vector<int>(size_t(numGroups), triggerable.defaultTriggerIndex)});
}

void TriggerablesManager::OnModuleMounted(Module& module) {
    auto* triggerable = module.GetComponent<Triggerable>();
    const bool known = std::ranges::any_of(
        mountedTriggerables, [&](const MountedTriggerable& mounted) { return mounted.triggerable == triggerable; });
    if (triggerable && !triggerable->managedLocally && !known) CreateMountedTriggerable(*triggerable);
}

void TriggerablesManager::OnModuleUnmounted(Module& module) {
    const auto* triggerable = module.GetComponent<Triggerable>();
    const auto gone = std::ranges::find_if(
        mountedTriggerables, [&](const MountedTriggerable& mounted) { return mounted.triggerable == triggerable; });
    if (gone == mountedTriggerables.end()) return;
    if (gone->triggerable && gone->triggerable->IsTriggering()) gone->triggerable->StopTriggering();
    mountedTriggerables.erase(gone);
}

// --- Groups ---

void TriggerablesManager::AddTriggerGroup() {
    for (MountedTriggerable& mounted : mountedTriggerables)
        mounted.triggerValuesByGroup.push_back(mounted.triggerable ? mounted.triggerable->defaultTriggerIndex : 0);
    ++numGroups;
    if (selectedTriggerGroupIndex < 0) selectedTriggerGroupIndex = 0;
}

void TriggerablesManager::RemoveTriggerGroup(int group) {
    if (group < 0 || group >= numGroups) return;
    StopTriggeringAll();
    for (MountedTriggerable& mounted : mountedTriggerables)
        mounted.triggerValuesByGroup.erase(mounted.triggerValuesByGroup.begin() + group);
    --numGroups;
    SetSelectedTriggerGroup(selectedTriggerGroupIndex);
}

// A button that is held does not fire the weapons of the new group until it is pressed again.
void TriggerablesManager::SetSelectedTriggerGroup(int group) {
    const int chosen = std::clamp(group, -1, numGroups - 1);
    if (chosen != selectedTriggerGroupIndex) StopTriggeringAll();
    selectedTriggerGroupIndex = chosen;
}

void TriggerablesManager::SetTriggerValue(int group, int triggerable, int triggerIndex) {
    mountedTriggerables.at(size_t(triggerable)).triggerValuesByGroup.at(size_t(group)) = triggerIndex;
}

int TriggerablesManager::GetTriggerValue(int group, int triggerable) const {
    return mountedTriggerables.at(size_t(triggerable)).triggerValuesByGroup.at(size_t(group));
}

std::vector<int> TriggerablesManager::GetTriggerValues(int group) const {
    std::vector<int> values;
    for (const MountedTriggerable& mounted : mountedTriggerables)
        values.push_back(mounted.triggerValuesByGroup.at(size_t(group)));
    return values;
}

// --- Buttons ---

bool TriggerablesManager::Answers(const MountedTriggerable& mounted, int triggerIndex) const {
    return mounted.triggerable && mounted.triggerValuesByGroup[size_t(selectedTriggerGroupIndex)] == triggerIndex;
}

void TriggerablesManager::ForAll(int triggerIndex, void (Triggerable::*order)()) {
    for (const MountedTriggerable& mounted : std::vector(mountedTriggerables))
        if (Answers(mounted, triggerIndex)) (*mounted.triggerable.*order)();
}

void TriggerablesManager::StartTriggeringAtIndex(int triggerIndex) {
    if (!triggeringEnabled || selectedTriggerGroupIndex < 0) return;
    bool inTurn = false;
    for (Trigger& trigger : triggers)
        if (trigger.triggerIndex == triggerIndex) trigger.isTriggering = inTurn = true;
    if (!inTurn) ForAll(triggerIndex, &Triggerable::StartTriggering);
    if (!IsTriggering(triggerIndex)) triggeredIndexes.push_back(triggerIndex);
}

void TriggerablesManager::StopTriggeringAtIndex(int triggerIndex) {
    if (selectedTriggerGroupIndex < 0) return;
    ForAll(triggerIndex, &Triggerable::StopTriggering);
    for (Trigger& trigger : triggers)
        if (trigger.triggerIndex == triggerIndex) trigger.isTriggering = false;
    std::erase(triggeredIndexes, triggerIndex);
}

void TriggerablesManager::StopTriggeringAll() {
    if (selectedTriggerGroupIndex < 0) return;
    for (const MountedTriggerable& mounted : std::vector(mountedTriggerables))
        if (mounted.triggerable) mounted.triggerable->StopTriggering();
    for (Trigger& trigger : triggers) trigger.isTriggering = false;
    triggeredIndexes.clear();
}

void TriggerablesManager::TriggerOnce(int triggerIndex) {
    if (triggeringEnabled && selectedTriggerGroupIndex >= 0) ForAll(triggerIndex, &Triggerable::TriggerOnce);
}

bool TriggerablesManager::IsTriggering(int triggerIndex) const {
    return std::ranges::count(triggeredIndexes, triggerIndex) > 0;
}

void TriggerablesManager::SetTriggeringEnabled(bool on) {
    triggeringEnabled = on;
    if (!on) StopTriggeringAll();
}

void TriggerablesManager::Update() {
    if (selectedTriggerGroupIndex < 0 || mountedTriggerables.empty()) return;
    const int count = int(mountedTriggerables.size());
    for (Trigger& trigger : triggers) {
        if (!trigger.isTriggering || Time().Now() - trigger.lastTriggeredTime <= trigger.triggerInterval) continue;
        for (int step = 1; step <= count; ++step) {
            const int next = (trigger.lastTriggeredIndex + step) % count;
            const MountedTriggerable mounted = mountedTriggerables[size_t(next)];
            if (!Answers(mounted, trigger.triggerIndex)) continue;
            trigger.lastTriggeredIndex = next;
            trigger.lastTriggeredTime = Time().Now();
            mounted.triggerable->TriggerOnce();
            break;
        }
    }
}

}  // namespace game::DraxumCOnline::Orvennic
