#pragma once

#include "engine/base/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

// Invites the player to the game of red and green light. Appears only once ever, from the second session on, after the
// window of daily rewards has closed.
class SquidGamePopupUI : public Component {
public:
    Ref<Button> _closeButton, _tryButton;
    Ref<CanvasGroup> _canvasGroup;
    Ref<GameObject> _panel, _bg;

    void TryToShow();
    void Show();
    void Hide();
    void OnTryButtonClicked();
    void OnCloseButtonClicked() { Hide(); }

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Routine ShowSoon();
};

void AddSquidGamePopup(GameObject& menu);

}  // namespace game
