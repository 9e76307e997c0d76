#pragma once

#include "engine/anim/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"

namespace game {

// Shows the prize code to players who have placed many different characters, and tells others what they have to do for
// it.
class HamsterPopUp : public Component {
public:
    Ref<CanvasGroup> canvasGroup;
    Ref<GameObject> notPrizeMessage, prizeMessage;
    Ref<Text> codeTxt;
    Ref<CanvasGroup> copied;  // the text "Copied!"

    Ref<GameObject> coins;  // template of the coins that fall when a prize is won

    void SwitchActive(bool on);
    void CopyCode();

private:
    void RainCoins() const;

    Tween sequence;
};

}  // namespace game
