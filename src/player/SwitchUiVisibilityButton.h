#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"

namespace game {

// Hides the play screen and shows it again. The button is there while the free camera is on.
class SwitchUiVisibilityButton : public Component {
public:
    Ref<CanvasGroup> mainCanvas, myCanvasGroup;
    Ref<Image> highlightedToogle;
    std::vector<Ref<GameObject>> toSwitch;  // hidden and shown together with the play screen

    bool Visible() const { return visible; }
    void OnClick();
    void SetInvisible();  // without fading

    void Wake() override;
    void OnEnable() override;

private:
    void HideRest();

    Color defaultHighlitedColor;
    std::vector<std::pair<Ref<GameObject>, bool>> lastStates;
    bool visible = true;
};

}  // namespace game
