#pragma once

#include "core/Singleton.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"

namespace game {

class PvpArenaBoxPanel;

// The base of the buttons in the row that is shown between battles.
class PvpArenaButtonBase : public Component {
public:
    Ref<CanvasGroup> _canvasGroup;
    Ref<Button> _button;

    void Show();
    void Hide();
    virtual void OnButtonClick() {}

    void Wake() override { _button->OnClick.Add(*this, &PvpArenaButtonBase::OnButtonClick); }
};

// Removes the player's fighters, so that others can be chosen.
class PvpArenaEraseButton : public PvpArenaButtonBase {
public:
    void OnButtonClick() override;
};

// Opens the box with the fighters.
class PvpArenaBoxButton : public PvpArenaButtonBase {
public:
    Ref<PvpArenaBoxPanel> _pvpArenaBoxPanel;
    std::vector<Ref<GameObject>> _tutorialObjects;  // hints, shown until the button is pressed for the first time

    void OnButtonClick() override;
    void Start() override { SwitchTutorial(!IsTutorialShown()); }

private:
    static bool IsTutorialShown();
    static void SaveTutorialShown();
    void SwitchTutorial(bool value);
};

// Begins the battle once both sides are complete.
class PvpArenaStartButton : public Component {
public:
    Ref<Button> _button;
    Ref<GameObject> _content;
    Color _greenButtonColor, _greyButtonColor;
    Ref<AudioSource> _buttonSound;
    Ref<Image> _buttonImage;

    void Show();
    void Hide();
    void PvpArenaButtonClick();

    void Wake() override;
    void Update() override;

private:
    void SetReady(bool ready);

    bool _isShown = false;
    bool _enabledAndGreen = false;
};

}  // namespace game
