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

// Where a player of the role-play city chooses who he is: before he appears there, and later whenever he likes. Nobody
// sees him while he thinks.
class RPStartWindow : public NewestSingleton<RPStartWindow> {
public:
    Ref<Transform> professionPanelsParent;
    Ref<GameObject> professionPanelPrefab;
    Ref<Text> warning;
    Ref<AlphaSwitcher> backgroundSwitcher;
    std::vector<Ref<ProfessionPanel>> professionPanels;  // in the order of the roles

    bool isRoleChanging = false;              // he plays already and thinks about another role
    Ref<GameObject> wayBackToPlay;            // a part of the way out: it only leads back to his role
    static inline Static<bool> roleSelected;  // he has made up his mind

    const RolesConfig::Role* CurrentRole() const { return currentRole; }  // null until the player has chosen one

    static void GiveStartMoney();  // enough for the cheapest role, until he has bought one here
    // Not in a vehicle, in prison, stunned or dead.
    static bool MayChangeRole();
    void ShowWindow();  // for another role
    void CancelRoleChanging();
    void SelectProfession(const ProfessionPanel& panel);
    void SelectProfession(const RolesConfig::Role& role);
    void ShowWarning(std::string_view message, float seconds = 3);
    void OnContinueButtonClick();
    void SetNewRole(RolesConfig::RoleType type);  // for all players of the room

    void AwakeSingleton() override;

private:
    bool IsChoosing() const;  // no longer once he has paid, nor while the window fades
    bool Pay();               // for the chosen role, unless he has it. Answers whether it is his now
    Routine EnterCity();
    Routine ChangeRole();
    void SetPlayerShown(bool shown);  // to everybody
    void SelectOwnRole();
    void OnPlayerDied();
    void Close();
    static void ShowPlayScreen(bool on);
    Routine HideWarningLater(float seconds);

    const RolesConfig::Role* currentRole = nullptr;
    RoutineHandle warningRoutine, entering;
};

}  // namespace game
