#include "modes/party/steal/StealModeElements.h"

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/anim/Tween.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/Player_BotTarget.h"
#include "services/AdsManager.h"

namespace game::Logic::StealMode {

void FadingWarning::Show(Brainrot& figure) {
    _brainrot = figure;
    FadingElement::Show();
}

void FadingWarning::Update() {
    if (_shown && !_brainrot) Hide();
}

// --- Figures ---

void FigureButton::Start() { _button->OnClick.Add(*this, &FigureButton::OnClick); }

bool FigureButton::Offer(Brainrot& figure) {
    if (_shown) return false;
    _brainrot = figure;
    return FadingElement::Show();
}

void FigureButton::Hide(const Brainrot& figure) {
    if (!_shown || _brainrot != &figure) return;
    _brainrot = {};
    FadingElement::Hide();
}

// Hides the button when the figure has reached the end of the road and is gone.
void FigureButton::Update() {
    if (_shown && !_brainrot) FadingElement::Hide();
}

void GrabBrainrotButton::Show(Brainrot& figure) {
    if (Offer(figure)) _text->SetText(figure.OwnerId == 0 ? "Take to sell" : "Grab");
}

void GrabBrainrotButton::OnClick() {
    Player_BotTarget* player = Player_BotTarget::Instance();
    if (!_brainrot || !player) return;
    Brainrot& figure = *_brainrot;
    if (player->IsHoldingBrainrot() || figure.State != BrainrotState::AtSpot) return Hide(figure);
    figure.OnGrabbed(figure.OwnerId != 0, true);
    player->GrabBrainrot(figure);
}

static bool CanBuy(const Brainrot& figure) {
    const Player_BotTarget* player = Player_BotTarget::Instance();
    return player && player->PlayerInfo() && !figure.Owned && player->PlayerInfo()->Money.Count >= float(figure.Price);
}

void BuyBrainrotButton::Show(Brainrot& figure) {
    if (!Offer(figure)) return;
    _infoText->SetText(Format("{0} {1}$", figure.NameDisplayed, figure.Price));
    ShowWhetherHeCan();
}

void BuyBrainrotButton::ShowWhetherHeCan() {
    const bool can = _brainrot && CanBuy(*_brainrot);
    if (_canBuyPanel->ActiveSelf() != can) _canBuyPanel->SetActive(can);
    if (_cantBuyPanel->ActiveSelf() == can) _cantBuyPanel->SetActive(!can);
}

void BuyBrainrotButton::Update() {
    FigureButton::Update();
    if (_shown) ShowWhetherHeCan();
}

void BuyBrainrotButton::OnClick() {
    LoggerHelper::Log("[BuyBrainrotButton] OnClick 1");
    if (!_brainrot) return;
    LoggerHelper::Log("[BuyBrainrotButton] OnClick 2");
    Brainrot& figure = *_brainrot;
    if (!CanBuy(figure)) return;
    LoggerHelper::Log("[BuyBrainrotButton] OnClick 3");
    const auto price = float(figure.Price);
    if (figure.Purchase(0)) Player_BotTarget::Instance()->PlayerInfo()->Money.Spend(price);
}

// --- The lucky box ---

void GetFreeButton_StealMode::Show(std::function<void()> onSuccess) {
    if (_shown) return;
    _button->OnClick.Clear();
    _button->OnClick.Add(*this, [this, onSuccess] { ShowAd(onSuccess); });
    FadingElement::Show();
}

void GetFreeButton_StealMode::ShowAd(std::function<void()> onSuccess) {
    AdsManager::ShowRewardedAd(
        [self = Ref<GetFreeButton_StealMode>(this), onSuccess] {
            if (onSuccess) onSuccess();
            if (self) self->Hide();
        },
        {}, "StealMode", "GreenRewardBox", true);
}

void StealModeConfirmPopup::Start() {
    for (const auto& button : {_confirmButton, _closeButton}) button->OnClick.Add(*this, &StealModeConfirmPopup::Hide);
}

void StealModeConfirmPopup::Show() {
    _content->SetLocalScale(Vector3::One * 0.25f);
    gameObject.SetActive(true);
    Tweens::Scale(*_content, 1, 0.5f).Ease(Ease::OutBack);
}

}  // namespace game::Logic::StealMode
