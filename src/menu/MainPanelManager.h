#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/anim/Animator.h"
#include "engine/base/Routine.h"
#include "engine/ui/Selectable.h"

namespace game {

// The panels of the main menu. One is open, and switching fades from one to the next. It remembers the opened panels
// for the way back.
class MainPanelManager : public NewestSingleton<MainPanelManager> {
public:
    struct PanelItem {
        std::string panelName = "My Panel";
        Ref<GameObject> panelObject;      // has an animator with the states "Panel In", "Panel Out" and "Instant In"
        Ref<GameObject> panelButton;      // the panel's tab; null if it has none
        Ref<Selectable> defaultSelected;  // control that a gamepad selects first; null: the panel's largest one
    };

    std::vector<PanelItem> panels;  // the first one is home
    int currentPanelIndex = 0, currentButtonIndex = 0, newPanelIndex = 0;
    bool settingsHelper = false;  // OpenFirstTab opens the first panel anew if it is the current one
    bool instantInOnEnable = false;
    bool inShop = false;          // OpenPreLastPanel returns to the shop
    float disablePanelAfter = 1;  // real seconds
    float animationSmoothness = 0.25f;
    float animationSpeed = 1;
    bool gamepadEnabled = false;            // true once a gamepad has been used
    std::vector<std::string> openedPanels;  // names of the opened panels, the oldest first

    void OpenPanel(const std::string& panelName) { TryOpenPanel(panelName); }
    void OpenPanel(const std::string& panelName, bool keepPreviousPanel);
    bool TryOpenPanel(const std::string& panelName);
    void OpenPreLastPanel();
    // Returns to the panel from which this one was opened, and forgets that this one was open.
    void LeavePanel();
    void OpenFirstTab();
    void OpenFirstTabWithCustomDelay(float delay);
    void OnDailyRewardsClosed() { OpenPanel(panels.front().panelName); }
    void ClosePanel(const std::string& panelName);
    std::string GetPanelNameByGameObject(const GameObject& object) const;
    float CloseAnimated(Animator& animator);
    void EnableFirstPanel();
    void NextPage() { Step(1); }
    void PrevPage() { Step(-1); }

    void AwakeSingleton() override;
    void OnEnable() override;
    void Update() override;

private:
    Routine DisablePanel(Ref<GameObject> panel, float delay);
    Routine ResetDelay(float delay, float tempDelay);
    void Fade(const Ref<GameObject>& panel, const char* state);
    static void PlayButton(const Ref<GameObject>& button, const char* state);
    void Step(int way);
    void SelectDefault();

    Ref<GameObject> currentButton;  // the tab that is highlighted; opening a panel without a tab doesn't change it
    bool firstTime = true;
    RoutineHandle disablePreviousRoutine;
};

// The animator that all panels of the menu share: they slide and fade in and out.
AnimatorControllerRef PanelAnimation();

}  // namespace game
