#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/anim/Animator.h"
#include "engine/base/Routine.h"
#include "engine/ui/Selectable.h"

namespace game {

// The panels of the main menu: one is open, and switching fades from one to the next. It remembers the way back.
class MainPanelManager : public NewestSingleton<MainPanelManager> {
public:
    struct PanelItem {
        std::string panelName = "My Panel";
        Ref<GameObject> panelObject;      // with an animator that knows "Panel In", "Panel Out" and "Instant In"
        Ref<GameObject> panelButton;      // its tab, if there is one
        Ref<Selectable> defaultSelected;  // where a gamepad begins; absent: at the panel's largest control
    };

    std::vector<PanelItem> panels;  // the first one is home
    int currentPanelIndex = 0, currentButtonIndex = 0, newPanelIndex = 0;
    bool settingsHelper = false;  // the first tab also opens again when it was closed itself
    bool instantInOnEnable = false;
    bool inShop = false;          // the way back leads to the shop
    float disablePanelAfter = 1;  // real seconds
    float animationSmoothness = 0.25f;
    float animationSpeed = 1;
    bool gamepadEnabled = false;            // from the first use of one
    std::vector<std::string> openedPanels;  // the oldest first

    void OpenPanel(const std::string& panelName) { TryOpenPanel(panelName); }
    void OpenPanel(const std::string& panelName, bool keepPreviousPanel);
    bool TryOpenPanel(const std::string& panelName);
    void OpenPreLastPanel();
    // To the panel from which this one was opened, as if it had never been.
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

    Ref<GameObject> currentButton;  // the tab that is lit; panels without one leave it so
    bool firstTime = true;
    RoutineHandle disablePreviousRoutine;
};

// The animator that panels of the menu share: they slide and fade in and out.
AnimatorControllerRef PanelAnimation();

}  // namespace game
