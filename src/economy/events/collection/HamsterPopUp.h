#pragma once

#include "engine/anim/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"

namespace game {

// Tells who has placed many different characters his prize code, and others what they are still to do.
class HamsterPopUp : public Component {
public:
    Ref<CanvasGroup> canvasGroup;
    Ref<GameObject> notPrizeMessage, prizeMessage;
    Ref<Text> codeTxt;
    Ref<CanvasGroup> copied;  // says that the code is on the clipboard

    Ref<GameObject> coins;  // the template of those that fall when a prize is won

    void SwitchActive(bool on);
    void CopyCode();

private:
    void RainCoins() const;

    Tween sequence;
};

}  // namespace game
