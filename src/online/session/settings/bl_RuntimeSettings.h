#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// The own player's settings for matches, a window for each subject.
class bl_RuntimeSettings : public Singleton<bl_RuntimeSettings> {
public:
    struct WindowInfo {
        Ref<GameObject> window;
        Ref<Button> button;  // opens it; pressed in while it is open
        std::string title;
    };
    std::vector<WindowInfo> windows;
    int defaultWindow = 0, currentWindow = -1;
    bool autoSaveSettings = false;      // what is changed is kept at once
    bool applySettingsOnChange = true;  // and seen at once
    Ref<Text> titleText;

    void ChangeWindow(int index);
    void ApplySettings();
    void RevertAll();  // to what was saved last

    void Start() override { ChangeWindow(defaultWindow); }
};

}  // namespace game::TarnwickOnline
