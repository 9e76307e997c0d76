#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Settings of this device's player for matches, with a window for each subject.
class bl_RuntimeSettings : public Singleton<bl_RuntimeSettings> {
public:
    struct WindowInfo {
        Ref<GameObject> window;
        Ref<Button> button;  // opens the window; looks pressed while it is open
        std::string title;
    };
    std::vector<WindowInfo> windows;
    int defaultWindow = 0, currentWindow = -1;
    bool autoSaveSettings = false;      // changes are saved at once
    bool applySettingsOnChange = true;  // changes are seen at once
    Ref<Text> titleText;

    void ChangeWindow(int index);
    void ApplySettings();
    void RevertAll();  // sets everything back to what was saved last

    void Start() override { ChangeWindow(defaultWindow); }
};

}  // namespace game::TarnwickOnline
