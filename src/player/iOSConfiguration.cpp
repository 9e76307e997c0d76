#include "player/iOSConfiguration.h"

#include "engine/data/Resources.h"
#include "engine/ui/Widgets.h"

namespace game {

static const ResourceMaker<iOSConfiguration> colors("iOS/iOSConfiguration", [] {
    return std::make_shared<iOSConfiguration>(
        iOSConfiguration{Widgets::PanelColor, Widgets::Accent, Widgets::ControlColor, Color(0.38f, 0.72f, 0.36f)});
});

std::shared_ptr<iOSConfiguration> iOSConfiguration::Data() {
    return Resources().Load<iOSConfiguration>("iOS/iOSConfiguration");
}

Color iOSConfiguration::GetUIColor(UIColor role) const {
    switch (role) {
        case UIColor::Main: return _mainUIColor;
        case UIColor::EditorTabsActive: return _editorTabsUIColor;
        case UIColor::EditorTabsInactive: return _editorTabsInactiveUIColor;
        case UIColor::SelectedButton: return selectedButtonColor;
    }
    return Color::Black;
}

}  // namespace game
