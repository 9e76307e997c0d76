#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"

namespace game {

// Hides the play screen and shows it again, for those who fly about with a free camera.
class SwitchUiVisibilityButton : public Component {
public:
    Ref<CanvasGroup> mainCanvas, myCanvasGroup;
    Ref<Image> highlightedToogle;
    std::vector<Ref<GameObject>> toSwitch;  // go with the play screen

    bool Visible() const { return visible; }
    void OnClick();
    void SetInvisible();  // at once

    void Wake() override;
    void OnEnable() override;

private:
    void HideRest();

    Color defaultHighlitedColor;
    std::vector<std::pair<Ref<GameObject>, bool>> lastStates;
    bool visible = true;
};

}  // namespace game
