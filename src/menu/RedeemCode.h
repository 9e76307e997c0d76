#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"

namespace game {

// A small window in which the player enters codes for coins. Each code works once.
class RedeemCode : public Component {
public:
    Ref<GameObject> _windowRoot, _successRoot;
    Ref<InputField> _codeInputField;
    Ref<Button> _getButton, _closeButton;
    Color _wrongCodeColor{0.894f, 0.341f, 0.180f};
    Ref<Text> _successRewardLabel;

    static void Show();
    static void Hide();
    void ClickGetReward();
    void ClickClose() { Hide(); }
    static bool IsRewardClaimed(const std::string& code);

    void Start() override;

private:
    bool TryRedeem();
    void ShowWrongInput();

    static inline Static<Ref<RedeemCode>> _instance;
    Color _defaultInputFieldColor;
};

// Opens the window RedeemCode.
class RedeemCodeButton : public Component {
public:
    void Start() override;
};

}  // namespace game
