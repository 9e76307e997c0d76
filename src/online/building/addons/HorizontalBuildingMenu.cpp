#include "online/building/addons/HorizontalBuildingMenu.h"

#include "engine/input/Input.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/building/BuildingPlacer.h"

namespace game::TarnwickOnline {

using BrevaltCOnline::BuildingManager;
using BrevaltCOnline::BuildingPlacer;
using BuildMode = BuildingPlacer::BuildMode;

int HorizontalBuildingMenu::Around(int index) {
    const int count = int(BuildingManager::Instance()->m_BuildingPartReferences.size());
    return count == 0 ? 0 : (index + count) % count;
}

void HorizontalBuildingMenu::Update() {
    const auto placer = BuildingPlacer::Instance();
    const auto manager = BuildingManager::Instance();
    if (!placer || !manager || manager->m_BuildingPartReferences.empty()) return;
    if (Input().Pressed(Key::B)) Refresh();
    if (placer->GetBuildMode() == BuildMode::PLACE) {
        if (Input().Pressed(Key::Q)) ChangeIndex(false);
        if (Input().Pressed(Key::E)) ChangeIndex(true);
    }
    m_UIBuildPanel->gameObject.SetActive(placer->GetBuildMode() == BuildMode::PLACE);
}

void HorizontalBuildingMenu::ChangeIndex(bool forward) {
    m_Index = forward ? GetNextIndex() : GetPreviousIndex();
    Refresh();
}

void HorizontalBuildingMenu::Refresh() {
    const auto& parts = BuildingManager::Instance()->m_BuildingPartReferences;
    const auto show = [&parts](UIBuildingSlot& slot, int index) {
        slot.m_BuildingPart = parts[index];
        if (slot.m_Icon) slot.m_Icon->sprite = parts[index]->m_GeneralSettings.m_Thumbnail;
    };
    show(m_PreviousBuildingSlot, GetPreviousIndex());
    show(m_CurrentBuildingSlot, m_Index);
    show(m_NextBuildingSlot, GetNextIndex());
    if (m_UISelectionText) m_UISelectionText->SetText(parts[m_Index]->m_GeneralSettings.m_Name);
    const auto placer = BuildingPlacer::Instance();
    placer->ChangeBuildMode(BuildMode::PLACE, true);
    placer->SelectBuildingPart(parts[m_Index].Get());
}

}  // namespace game::TarnwickOnline
