#pragma once

#include <memory>

#include "engine/math/Color.h"

namespace game {

// The colours of the edition for iOS (see iOSManager).
struct iOSConfiguration {
    enum class UIColor { Main, EditorTabsActive, EditorTabsInactive, SelectedButton };

    Color _mainUIColor, _editorTabsUIColor, _editorTabsInactiveUIColor, selectedButtonColor;

    Color GetUIColor(UIColor role) const;

    static std::shared_ptr<iOSConfiguration> Data();
};

}  // namespace game
