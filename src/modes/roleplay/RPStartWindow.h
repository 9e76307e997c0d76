#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/ui/Text.h"
#include "player/RolesConfig.h"

namespace game {

class AlphaSwitcher;
class ProfessionPanel;

// The window where a player of the role-play city chooses his role: before he appears in the city, and later whenever
// he likes. Other players can't see him while it is open.
class RPStartWindow : public NewestSingleton<RPStartWindow> {
public:
    Ref<Transform> professionPanelsParent;
    Ref<GameObject> professionPanelPrefab;
    Ref<Text> warning;
    Ref<AlphaSwitcher> backgroundSwitcher;
    std::vector<Ref<ProfessionPanel>> professionPanels;  // in the order of the roles

    bool isRoleChanging = false;  // the player is in the city already and is choosing another role
    // While the role is changed, covers the button that leaves the room: a tap there then only closes the window.
    Ref<GameObject> wayBackToPlay;
    static inline Static<bool> roleSelected;  // the player has chosen a role and the window is closed

    const RolesConfig::Role* CurrentRole() const { return currentRole; }  // null until the player has chosen one

    static void GiveStartMoney();  // gives coins for the cheapest role, unless the player has bought one here before
    // False in a vehicle, in prison, and while stunned or dead.
    static bool MayChangeRole();
    void ShowWindow();  // to choose another role
    void CancelRoleChanging();
    void SelectProfession(const ProfessionPanel& panel);
    void SelectProfession(const RolesConfig::Role& role);
    void ShowWarning(std::string_view message, float seconds = 3);
    void OnContinueButtonClick();
    void SetNewRole(RolesConfig::RoleType type);  // on all devices

    void AwakeSingleton() override;

private:
    bool IsChoosing() const;  // false once the player has paid, and while the window fades
    bool Pay();               // buys the chosen role if necessary; returns whether the player has it now
    Routine EnterCity();
    Routine ChangeRole();
    void SetPlayerShown(bool shown);  // for all players
    void SelectOwnRole();
    void OnPlayerDied();
    void Close();
    static void ShowPlayScreen(bool on);
    Routine HideWarningLater(float seconds);

    const RolesConfig::Role* currentRole = nullptr;
    RoutineHandle warningRoutine, entering;
};

}  // namespace game
