#pragma once

#include "engine/base/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

namespace QuorvantCOnline::Interface::NewFeatureAlert {
class NewFeatureAlert;
}

// The main menu's button that opens the arena.
class PvpArenaButton : public Component {
public:
    Ref<QuorvantCOnline::Interface::NewFeatureAlert::NewFeatureAlert> _newFeatureAlert;

    void Wake() override { GetComponent<Button>()->OnClick.Add(*this, &PvpArenaButton::PvpArenaButtonClick); }

private:
    void PvpArenaButtonClick();
    static bool IsSaveButtonClicked();
    static void SaveButtonClicked();
};

// Offers to play in the arena. In the menu it appears once a session from the second session on, after the window of
// daily rewards has closed; in a room it is part of the screen that a dead player sees.
class PvpArenaTryPopupUI : public Component {
public:
    Ref<Button> _closeButton, _tryButton;
    Ref<CanvasGroup> _canvasGroup;
    Ref<GameObject> _panel, _bg;
    bool _isMenu = false;

    void TryToShow();
    void Show();
    void Hide();
    void StartPvpArena();

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Routine ShowSoon();
    void TryButtonClick();
};

void AddArenaButton(GameObject& home);
void AddArenaOffer(GameObject& menu);
void AddArenaOfferToDeathScreen(GameObject& screen);

}  // namespace game
