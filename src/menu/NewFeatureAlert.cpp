/*
 * Shows a badge until its feature has been seen and stores that under the badge's key. Prepare
 * loads the state and subscribes to the target badges; SetViewed stores the new state and raises
 * OnViewed, which leads a group to check its targets again.
 */
#include "menu/NewFeatureAlert.h"

#include <algorithm>

#include "engine/base/Transform.h"
#include "engine/data/Preferences.h"

namespace game::QuorvantCOnline::Interface::NewFeatureAlert {

void NewFeatureAlert::Wake() { Prepare(); }

// Also called by SetViewed, since the player may see the new thing before the badge ever woke.
void NewFeatureAlert::Prepare() {
    // Runs once, because a second run would subscribe to the targets again.
    if (std::exchange(prepared, true)) return;
    iconHolder = Ref<Image>(GetComponent<Image>());
    for (const Ref<NewFeatureAlert>& target : TargetAlerts)
        if (target) target->OnViewed.Add(*this, &NewFeatureAlert::CheckGroupAlerts);
    viewed = Preferences().GetInt("NewFeatureAlert_" + SaveKey) == 1;
    if (iconHolder) iconHolder->SetEnabled(!viewed);
    SetChildsRenderer(!viewed);
}

void NewFeatureAlert::Store() {
    Preferences().SetInt("NewFeatureAlert_" + SaveKey, 1);
    viewed = true;
    if (iconHolder) iconHolder->SetEnabled(false);
}

void NewFeatureAlert::SetViewed() {
    Prepare();
    // A group cannot be marked directly; it depends on its targets.
    if (Type == AlertSyncType::Group) return;
    Store();
    SetChildsRenderer(false);
    OnViewed(this);
}

void NewFeatureAlert::CheckGroupAlerts(NewFeatureAlert*) {
    // An empty reference counts as seen.
    if (std::ranges::all_of(TargetAlerts, [](const auto& target) { return !target || target->Viewed(); })) Store();
}

void NewFeatureAlert::SetChildsRenderer(bool draw) {
    for (Transform* child : transform.Children()) child->gameObject.SetActive(draw);
}

}  // namespace game::QuorvantCOnline::Interface::NewFeatureAlert
