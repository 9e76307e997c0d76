#include "player/PanelOpenButton.h"

#include "core/iOSManager.h"
#include "engine/ui/Button.h"
#include "menu/MainPanelManager.h"

namespace game {

void PanelOpenButton::Start() {
    if (iOSManager::IsIOS() && namePanel == "Editors") namePanel = "Home";
    if (Button* button = GetComponent<Button>()) button->OnClick.Add(*this, &PanelOpenButton::OnClick);
    auto* mark = GetComponentInChildren<MarkNew>(true);
    const MainPanelManager* panels = MainPanelManager::Instance();
    if (!marksPanel || !mark || !panels) return;
    for (const MainPanelManager::PanelItem& panel : panels->panels)
        if (panel.panelName == namePanel && panel.panelObject) mark->checkMarksIn = {panel.panelObject->GetTransform()};
}

void PanelOpenButton::OnClick() {
    if (MainPanelManager* panels = MainPanelManager::Instance()) panels->OpenPanel(namePanel);
    CheckMark();
}

void PanelOpenButton::CheckMark() {
    if (auto* mark = GetComponentInChildren<MarkNew>(true)) mark->ChangePrefs();
}

}  // namespace game
