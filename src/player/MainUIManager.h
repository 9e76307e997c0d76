#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "core/Singleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "player/RolesConfig.h"

namespace game {

class DeathScreenMain;
class EraseMapButton;
class InCarButton;
class UiTimer;

// Knows the parts of the play screen that the rest of the game needs, arranges them as the player has chosen, and
// replaces the play screen with the death screen.
class MainUIManager : public Singleton<MainUIManager> {
public:
    Ref<GameObject> _missionPanelRoot;
    Ref<DeathScreenMain> deathScreen;
    std::vector<Ref<Text>> healthTmp;  // all that show the player's health
    Ref<InCarButton> inCarButton;
    Ref<GameObject> crossHair;
    Ref<CanvasGroup> canvasGroup;  // the whole play screen
    Ref<GameObject> mainPlayScreen;
    std::vector<Ref<GameObject>> multiplayerCollection;
    std::vector<Ref<GameObject>> kelvaryRoomActivateCollection;
    Ref<GameObject> rewardTimer;
    Ref<Image> rewardTimerFill;
    Ref<Button> superPowerButton, HandCuffButton;
    Ref<Button> changeHouseButton;  // shown in the role-play city to the owner of a house who is in it
    Ref<UiTimer> uiTimer;
    std::vector<Ref<GameObject>> mainControllsCollection;
    Ref<CanvasGroup> InputPanel;  // controls for moving
    Ref<EraseMapButton> eraseMapButton;
    // Shows the player's role in the role-play city.
    struct RoleTitle {
        Ref<Image> icon;
        Ref<Text> name;
        RolesConfig::Role myRole;

        void SetUpRole(const RolesConfig::Role& role);
        void SetUpTxt() const;
    } roleTitle;

    void UpdateElements(float tweenTime);  // moves and sizes the controls as the player has arranged them
    void SetActiveDeathScreen(bool activate);
    // Hides the play screen while something else fills the screen, such as the result of a battle. A death or a new
    // life meanwhile doesn't bring it back.
    void SetCovered(bool covered);
    void SwitchInputPanelInteractable(bool interactable);
    void SwitchMainControllsActive(bool active);
    void KelvaryRoomActivate();

    void Wake() override;
    void Start() override { UpdateElements(0); }
    void LateUpdate() override;

private:
    void UpdatePlayScreen();

    std::map<int, bool> lastActiveState;  // by object id
    bool isDead = false, isCovered = false;
};

}  // namespace game
