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
#include "weapons/WeaponType.h"

namespace game {

class DeathScreenMain;
class EraseMapButton;
class InCarButton;
class UiTimer;

// Knows the parts of the play screen that the rest of the game needs, places them as the player likes them, and swaps
// the screen for the one of his death.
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
    Ref<Button> changeHouseButton;  // in the role-play city, for the owner of a house while he is in it
    Ref<UiTimer> uiTimer;
    std::vector<Ref<GameObject>> mainControllsCollection;
    Ref<CanvasGroup> InputPanel;  // for moving
    Ref<EraseMapButton> eraseMapButton;
    // What the player is in the role-play city.
    struct RoleTitle {
        Ref<Image> icon;
        Ref<Text> name;
        RolesConfig::Role myRole;

        void SetUpRole(const RolesConfig::Role& role);
        void SetUpTxt() const;
    } roleTitle;
    Ombrevo::Kestrune::WeaponType DefaultWeaponType = Ombrevo::Kestrune::WeaponType::GravyGun;

    void UpdateElements(float tweenTime);  // as the player has arranged them
    void SetActiveDeathScreen(bool activate);
    // Something has the screen to itself, such as the end of a battle. No death and no new life below it counts.
    void SetCovered(bool covered);
    void SwitchInputPanelInteractable(bool interactable);
    void SwitchMainControllsActive(bool active);
    void KelvaryRoomActivate();

    void Wake() override;
    void Start() override { UpdateElements(0); }
    void LateUpdate() override;

private:
    void UpdatePlayScreen();

    std::map<int, bool> lastActiveState;  // by id of the object
    bool isDead = false, isCovered = false;
};

}  // namespace game
