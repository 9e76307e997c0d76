#pragma once

#include <functional>

#include "engine/base/Static.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "modes/roleplay/UIOffer.h"
#include "player/RolesConfig.h"

namespace game {

// Offers the player another profession where it is needed, such as that of a bus driver at the door of a bus.
class ChangeProfessionPopup : public Component {
public:
    static ChangeProfessionPopup* Instance() { return instance->Get(); }

    Ref<UIOffer> _popup;
    Ref<Image> picture;
    Ref<Text> title, price;
    Ref<GameObject> _confirmUI, _purchaseUI;  // for a role that the player has, and for one that he has to buy
    Ref<CanvasGroup> _notEnoughCoins;

    // `onConfirmed` is called once the player has the role.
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
    void ShowNotice();  // tells the player that he has too few coins

    RolesConfig::RoleType _roleType = RolesConfig::None;
    bool _shown = false;
    std::function<void()> _onConfirmClick;

    static inline Static<Ref<ChangeProfessionPopup>> instance;
};

}  // namespace game
