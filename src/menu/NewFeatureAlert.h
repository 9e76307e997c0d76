#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/ui/Image.h"

namespace game::QuorvantCOnline::Interface::NewFeatureAlert {

// A badge on something new. Once the player has seen that thing, the badge never comes back, not even after a restart.
class NewFeatureAlert : public Component {
public:
    enum class IconType { Custom, Auto };
    enum class AlertSyncType {
        Single,
        Group,  // disappears when all badges in TargetAlerts have disappeared
    };

    // --- Designer's values ---
    IconType Icon = IconType::Custom;
    AlertSyncType Type = AlertSyncType::Single;
    std::string SaveKey;
    float IconSize = 0.4f;
    std::vector<Ref<NewFeatureAlert>> TargetAlerts;

    Event<NewFeatureAlert*> OnViewed;

    bool Viewed() const { return viewed; }
    Image* IconHolder() const { return iconHolder.Get(); }

    void SetViewed();
    void CheckGroupAlerts(NewFeatureAlert* alert);
    void SetChildsRenderer(bool draw);

    void Wake() override;

private:
    void Prepare();
    void Store();

    Ref<Image> iconHolder;
    bool viewed = false, prepared = false;
};

}  // namespace game::QuorvantCOnline::Interface::NewFeatureAlert
