#pragma once

#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "modes/party/steal/SAB_CageController.h"
#include "player/FadingElement.h"

// What comes and goes on the play screen while the player buys and steals figures.
namespace game::Logic::StealMode {

class Brainrot;

// He has no room for another figure.
class FadingWarning : public FadingElement {
public:
    void Show(Brainrot& figure);
    void Hide() { FadingElement::Hide(); }

    void Update() override;

private:
    Ref<Brainrot> _brainrot;  // the figure that the player wants to buy
};

// Offers the figure before him until he leaves it. Meanwhile no other one takes its place.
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

// Takes a figure off its spot: somebody else's to steal it, his own to sell it.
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

// Opens a lucky box, for watching an ad.
class GetFreeButton_StealMode : public FadingElement {
public:
    Ref<Button> _button;

    void Show(std::function<void()> onSuccess);
    void Hide() { FadingElement::Hide(); }

private:
    void ShowAd(std::function<void()> onSuccess);
};

// Would open a closed gate. It stays hidden: gates open when their time is over.
class SAB_UnlockGateButton : public FadingElement {
public:
    void Show(SAB_CageController&) { gameObject.SetActive(false); }
    void Hide(SAB_CageController&) { FadingElement::Hide(); }
};

// Tells what was in the lucky box.
class StealModeConfirmPopup : public Component {
public:
    Ref<Transform> _content;
    Ref<Button> _confirmButton, _closeButton;

    void Show();
    void Hide() { gameObject.SetActive(false); }

    void Start() override;
};

}  // namespace game::Logic::StealMode
