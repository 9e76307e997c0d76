#pragma once

#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "modes/party/steal/SAB_CageController.h"
#include "player/FadingElement.h"

// Buttons and messages on the play screen of the steal mode.
namespace game::Logic::StealMode {

class Brainrot;

// Tells the player that his base has no room for another figure.
class FadingWarning : public FadingElement {
public:
    void Show(Brainrot& figure);
    void Hide() { FadingElement::Hide(); }

    void Update() override;

private:
    Ref<Brainrot> _brainrot;  // the figure that the player wants to buy
};

// A button for the figure in front of the player. It stays until he walks away; meanwhile no other figure replaces it.
class FigureButton : public FadingElement {
public:
    Ref<Button> _button;

    void Hide(const Brainrot& figure);

    void Start() override;
    void Update() override;

protected:
    bool Offer(Brainrot& figure);
    virtual void OnClick() = 0;

    Ref<Brainrot> _brainrot;
};

// Takes a figure off its spot: to steal it, or to sell it if it is the player's own.
class GrabBrainrotButton : public FigureButton {
public:
    Ref<Text> _text;

    void Show(Brainrot& figure);

private:
    void OnClick() override;
};

class BuyBrainrotButton : public FigureButton {
public:
    Ref<Text> _infoText;
    Ref<GameObject> _canBuyPanel, _cantBuyPanel;

    void Show(Brainrot& figure);

    void Update() override;

private:
    void OnClick() override;
    void ShowWhetherHeCan();
};

// Opens a lucky box after an ad.
class GetFreeButton_StealMode : public FadingElement {
public:
    Ref<Button> _button;

    void Show(std::function<void()> onSuccess);
    void Hide() { FadingElement::Hide(); }

private:
    void ShowAd(std::function<void()> onSuccess);
};

// A button that would open a closed gate. It is never shown: gates open by themselves after a minute.
class SAB_UnlockGateButton : public FadingElement {
public:
    void Show(SAB_CageController&) { gameObject.SetActive(false); }
    void Hide(SAB_CageController&) { FadingElement::Hide(); }
};

// Tells the player what was in the lucky box.
class StealModeConfirmPopup : public Component {
public:
    Ref<Transform> _content;
    Ref<Button> _confirmButton, _closeButton;

    void Show();
    void Hide() { gameObject.SetActive(false); }

    void Start() override;
};

}  // namespace game::Logic::StealMode
