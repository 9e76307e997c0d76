#pragma once

#include <functional>

#include "engine/base/Static.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "modes/roleplay/UIOffer.h"
#include "player/RolesConfig.h"

namespace game {

// Offers the player of the role-play city another profession, at the place where he needs it.
class ChangeProfessionPopup : public Component {
public:
    static ChangeProfessionPopup* Instance() { return instance->Get(); }

    Ref<UIOffer> _popup;
    Ref<Image> picture;
    Ref<Text> title, price;
    Ref<GameObject> _confirmUI, _purchaseUI;  // for a role that he has, and for one that he would have to buy
    Ref<CanvasGroup> _notEnoughCoins;

    // The action follows once he has the role.
    void Show(RolesConfig::RoleType roleType, std::function<void()> onConfirmed);
    void Show(RolesConfig::RoleType roleType);
    void Hide();
    void OnConfirmClick();
    void OnCancelClick();

    void Wake() override;
    void Update() override;
    void OnDestroy() override;

private:
    void Describe(const RolesConfig::Role& role);
    void ShowNotice();  // says that the player has too few coins

    RolesConfig::RoleType _roleType = RolesConfig::None;
    bool _shown = false;
    std::function<void()> _onConfirmClick;

    static inline Static<Ref<ChangeProfessionPopup>> instance;
};

}  // namespace game
