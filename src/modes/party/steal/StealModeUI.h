#pragma once

#include "core/Singleton.h"
#include "modes/party/steal/StealModeElements.h"

namespace game::Logic::StealMode {

// The buttons and messages that the steal mode adds to the play screen.
class StealModeUI : public SingletonHolder<StealModeUI> {
public:
    Ref<BuyBrainrotButton> _buyBrainrotButton;
    Ref<GrabBrainrotButton> _grabBrainrotButton;
    Ref<FadingWarning> _emptySpotsWarning;
    Ref<SAB_UnlockGateButton> _unlockGateButton;
    Ref<Text> _sellText;
    Ref<GetFreeButton_StealMode> _getFreeButton;
    Ref<StealModeConfirmPopup> _stealModeConfirmPopup;

    void ShowBuyBrainrotButton(Brainrot& figure) { _buyBrainrotButton->Show(figure); }
    void HideBuyBrainrotButton(const Brainrot& figure) { _buyBrainrotButton->Hide(figure); }
    void ShowGrabButton(Brainrot& figure) { _grabBrainrotButton->Show(figure); }
    void HideGrabButton(const Brainrot& figure) { _grabBrainrotButton->Hide(figure); }
    void ShowEmptySpotsWarning(Brainrot& figure) { _emptySpotsWarning->Show(figure); }
    void HideEmptySpotsWarning() { _emptySpotsWarning->Hide(); }
    void ShowGetFreeButton(std::function<void()> onSuccess) { _getFreeButton->Show(std::move(onSuccess)); }
    void HideGetFreeButton() { _getFreeButton->Hide(); }
    void ShowStealModeConfirmPopup() { _stealModeConfirmPopup->Show(); }
    void HideStealModeConfirmPopup() { _stealModeConfirmPopup->Hide(); }
    void ShowUnlockButton(SAB_CageController& gate) { _unlockGateButton->Show(gate); }
    void HideUnlockButton(SAB_CageController& gate) { _unlockGateButton->Hide(gate); }
    bool IsUnlockButtonActive() const { return _unlockGateButton->gameObject.ActiveSelf(); }
    void ShowMemeSoldText(int price);

    void OnEnable() override { instance = Ref<StealModeUI>(this); }
    void OnDisable() override { instance = Ref<StealModeUI>(); }
};

}  // namespace game::Logic::StealMode
