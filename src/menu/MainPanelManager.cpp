/*
 * Switches between the panels of the menu and keeps tabs, fades and history in step. TryOpenPanel
 * does the main work: it records the name in openedPanels, moves the current index, fades both
 * panels and starts DisablePanel for the old one. The ways back read openedPanels and end in
 * TryOpenPanel again, while Step pages to a neighbour without touching that list. Panel and tab
 * have separate indices, since ClosePanel resets only that of the panel. PanelAnimation builds the
 * panel states that are played here by name.
 */
#include "menu/MainPanelManager.h"

#include <algorithm>

#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/CanvasSystem.h"

namespace game {

// Gives the ways back an entry below the first panel that is opened.
void MainPanelManager::AwakeSingleton() { openedPanels.push_back("Home"); }

void MainPanelManager::OnEnable() {
    if (panels.empty()) return;
    const PanelItem& current = panels[currentPanelIndex];
    if (current.panelButton) currentButton = current.panelButton;
    PlayButton(current.panelButton, "Hover to Pressed");
    if (current.panelObject) {
        current.panelObject->SetActive(true);
        Animator* animator = current.panelObject->GetComponent<Animator>();
        if (animator && current.panelObject->ActiveInHierarchy())
            animator->Play(instantInOnEnable ? "Instant In" : "Panel In");
    }
    // From now on OpenFirstTab may open the first panel anew.
    firstTime = false;
    for (int i = 0; i < int(panels.size()); ++i)
        if (i != currentPanelIndex && panels[i].panelObject) panels[i].panelObject->SetActive(false);
}

void MainPanelManager::Update() {
    if (gamepadEnabled || !Canvases().Pad().IsUsed()) return;
    gamepadEnabled = true;
    SelectDefault();
}

void MainPanelManager::SelectDefault() {
    // The conditional yields a temporary Ref, which this reference keeps alive to the end of the
    // method. Until a gamepad has been used, or if the panel names no control, the selection is
    // left alone.
    const Ref<Selectable>& control = panels.empty() ? Ref<Selectable>() : panels[currentPanelIndex].defaultSelected;
    if (gamepadEnabled && control) Canvases().Select(&control->gameObject);
}

void MainPanelManager::PlayButton(const Ref<GameObject>& button, const char* state) {
    Animator* animator = button ? button->GetComponent<Animator>() : nullptr;
    if (animator) animator->Play(state);
}

void MainPanelManager::Fade(const Ref<GameObject>& panel, const char* state) {
    Animator* animator = panel ? panel->GetComponent<Animator>() : nullptr;
    if (!animator) return;
    animator->SetFloat("Anim Speed", animationSpeed);
    animator->CrossFade(state, animationSmoothness);
}

bool MainPanelManager::TryOpenPanel(const std::string& panelName) {
    if (!openedPanels.empty() && openedPanels.back() == panelName) return false;
    inShop = false;
    openedPanels.push_back(panelName);
    // Runs backwards so that the first of several panels with the same name wins.
    for (int i = int(panels.size()); i-- > 0;)
        if (panels[i].panelName == panelName) newPanelIndex = i;
    // The name is already recorded and inShop cleared at this point, even though no panel changes.
    if (newPanelIndex == currentPanelIndex) return false;
    // Going from one panel to another and back within disablePanelAfter would otherwise let the
    // pending routine switch off the panel that was just reopened.
    StopRoutine(disablePreviousRoutine);
    const Ref<GameObject> before = panels[currentPanelIndex].panelObject;
    currentPanelIndex = newPanelIndex;
    const PanelItem& next = panels[currentPanelIndex];
    if (next.panelObject) next.panelObject->SetActive(true);
    Fade(before, "Panel Out");
    Fade(next.panelObject, "Panel In");
    SelectDefault();
    disablePreviousRoutine = StartRoutine(DisablePanel(before, disablePanelAfter));
    // A panel without a tab leaves currentButton as it was. Going from tab A to a panel without a
    // tab and then to tab B therefore still returns A to normal before B is highlighted.
    if (panels[currentButtonIndex].panelButton) currentButton = panels[currentButtonIndex].panelButton;
    currentButtonIndex = newPanelIndex;
    if (next.panelButton) {
        PlayButton(currentButton, "Pressed to Normal");
        PlayButton(next.panelButton, "Hover to Pressed");
    }
    return true;
}

void MainPanelManager::OpenPanel(const std::string& panelName, bool keepPreviousPanel) {
    TryOpenPanel(panelName);
    if (!keepPreviousPanel || !disablePreviousRoutine.IsRunning()) return;
    // Stopping the routine leaves the previous panel active. The new name is then taken out of the
    // history: Home, Shop, X becomes Home, Shop again, and inShop sends OpenPreLastPanel back to
    // the shop.
    StopRoutine(disablePreviousRoutine);
    const auto first = std::find(openedPanels.begin(), openedPanels.end(), panelName);
    if (first != openedPanels.end()) openedPanels.erase(first);
    inShop = true;
}

Routine MainPanelManager::DisablePanel(Ref<GameObject> panel, float delay) {
    // The routine outlives the call that started it, so it holds its own Ref and tests it only
    // after the wait.
    co_await RealSeconds(delay);
    if (panel) panel->SetActive(false);
}

void MainPanelManager::OpenPreLastPanel() {
    if (inShop) {
        // The shop is still open below the present panel. OpenPanel would do nothing if the shop were the last in the
        // list.
        if (!openedPanels.empty() && openedPanels.back() == "Shop") openedPanels.pop_back();
        OpenPanel("Shop");
    } else if (!openedPanels.empty())
        OpenPanel(std::string(openedPanels[openedPanels.size() > 1 ? openedPanels.size() - 2 : 0]));
}

// Needs at least one panel. With Home, Settings in the list, both names are removed and Home is
// opened, which adds it again, so the list ends as Home. The target has to be removed as well,
// because TryOpenPanel ignores a name that is already last. If no earlier name is left, the first
// panel is used.
void MainPanelManager::LeavePanel() {
    std::string before = panels.front().panelName;
    if (!openedPanels.empty()) openedPanels.pop_back();
    if (!openedPanels.empty()) {
        before = openedPanels.back();
        openedPanels.pop_back();
    }
    OpenPanel(before);
}

void MainPanelManager::OpenFirstTab() {
    if (panels.empty()) return;
    if (currentPanelIndex != 0) {
        OpenPanel(panels[0].panelName);
    } else if (settingsHelper && !firstTime && panels.size() > 1) {
        // TryOpenPanel does nothing for the panel that is already current, so the way to reopen
        // the first panel leads through the second. The second call also stops the routine that
        // would have switched the first panel off.
        OpenPanel(panels[1].panelName);
        OpenPanel(panels[0].panelName);
        SelectDefault();
    }
}

void MainPanelManager::OpenFirstTabWithCustomDelay(float delay) {
    const float usual = disablePanelAfter;
    disablePanelAfter = delay;
    OpenFirstTab();
    // DisablePanel got its delay as an argument when it was started, so the field can return to
    // its usual value at once.
    disablePanelAfter = usual;
    StartRoutine(ResetDelay(usual, usual));
}

Routine MainPanelManager::ResetDelay(float delay, float tempDelay) {
    co_await Seconds(delay);
    co_await NextFrame();
    disablePanelAfter = tempDelay;
}

// Switches the panel off at once, without a fade, and opens no other. If it was the current one,
// the index falls to 0, and OpenFirstTab then takes its settingsHelper branch.
void MainPanelManager::ClosePanel(const std::string& panelName) {
    Log::Info("ClosePanel " + panelName);
    const auto first = std::find(openedPanels.begin(), openedPanels.end(), panelName);
    if (first != openedPanels.end()) openedPanels.erase(first);
    for (int i = 0; i < int(panels.size()); ++i) {
        if (panels[i].panelName != panelName) continue;
        if (panels[i].panelObject) panels[i].panelObject->SetActive(false);
        if (i == currentPanelIndex) currentPanelIndex = 0;
        return;
    }
}

std::string MainPanelManager::GetPanelNameByGameObject(const GameObject& object) const {
    for (const PanelItem& panel : panels)
        if (panel.panelObject == &object) return panel.panelName;
    return {};
}

float MainPanelManager::CloseAnimated(Animator& animator) {
    animator.SetFloat("Anim Speed", animationSpeed);
    animator.CrossFade("Panel Out", animationSmoothness);
    return animationSpeed;
}

// Works on the panel at currentPanelIndex, which need not be the first, and shows it without the
// slide.
void MainPanelManager::EnableFirstPanel() {
    if (panels.empty()) return;
    const PanelItem& current = panels[currentPanelIndex];
    PlayButton(current.panelObject, "Instant In");
    PlayButton(current.panelButton, "Instant In");
    CanvasRect* rect = current.panelObject ? current.panelObject->GetComponent<CanvasRect>() : nullptr;
    if (Canvas* canvas = rect ? rect->GetCanvas() : nullptr) canvas->Rebuild();
}

void MainPanelManager::Step(int way) {
    const int next = currentPanelIndex + way;
    if (next < 0 || next >= int(panels.size())) return;
    // The tab index is clamped on its own because it can differ from the panel index. With four
    // panels, after ClosePanel has reset the panel index to 0 while the tab index is 3, a step
    // forward gives panel 1 and tab 3.
    const int nextButton = std::clamp(currentButtonIndex + way, 0, int(panels.size()) - 1);
    if (panels[currentButtonIndex].panelButton) currentButton = panels[currentButtonIndex].panelButton;
    if (panels[currentPanelIndex].panelObject) panels[currentPanelIndex].panelObject->SetActive(true);
    PlayButton(currentButton, "Pressed to Normal");
    Fade(panels[currentPanelIndex].panelObject, "Panel Out");
    currentPanelIndex = next;
    currentButtonIndex = nextButton;
    if (panels[next].panelObject) panels[next].panelObject->SetActive(true);
    Fade(panels[next].panelObject, "Panel In");
    PlayButton(panels[nextButton].panelButton, "Hover to Pressed");
    SelectDefault();
}

AnimatorControllerRef PanelAnimation() {
    static const AnimatorControllerRef shared = [] {
        const auto setAlpha = [](GameObject& object, float alpha) {
            auto* group = object.GetComponent<CanvasGroup>();
            if (!group) return;
            group->alpha = alpha;
            // A panel that has faded out may stay active for a while, and must not catch touches.
            group->blocksPointers = alpha > 0.5f;
        };
        const auto setPlace = [](GameObject& object, float place) {
            if (auto* rect = object.GetComponent<CanvasRect>()) rect->SetAnchoredPosition({place, 0});
        };
        // Makes a clip in which x, the alpha, and y, the place in canvas units, run from one value to the other.
        const auto slide = [&](const char* name, float length, Vector2 from, Vector2 to) {
            auto clip = std::make_shared<AnimationClip>(name, length);
            // Starts fast and ends slowly: at t = 0.5 the value has covered 0.875 of the way, so
            // "Panel In" has alpha 0.875 and place 20. The curves capture by value, since the clip
            // outlives these local variables.
            const auto eased = [=](float t) { return from + (to - from) * (1 - (1 - t) * (1 - t) * (1 - t)); };
            clip->Set(
                "", "alpha", [=](float t) { return eased(t).x; }, setAlpha);
            clip->Set(
                "", "place", [=](float t) { return eased(t).y; }, setPlace);
            return clip;
        };
        auto controller = std::make_shared<AnimatorController>();
        controller->Float("Anim Speed", 1);
        AnimatorLayer& layer = controller->Layer("Base Layer");
        layer.State("Instant In", slide("Instant In", 0.01f, {1, 0}, {1, 0}));
        // Panels come in from 160 and leave towards -160, so a switch moves in one direction.
        // "Anim Speed", which Fade sets, affects these two states but not "Instant In".
        layer.State("Panel In", slide("Panel In", 0.35f, {0, 160}, {1, 0})).SpeedFrom("Anim Speed");
        layer.State("Panel Out", slide("Panel Out", 0.25f, {1, 0}, {0, -160})).SpeedFrom("Anim Speed");
        return controller;
    }();
    return shared;
}

}  // namespace game
