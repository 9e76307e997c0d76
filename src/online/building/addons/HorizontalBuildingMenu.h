#pragma once

// No scene of the game has this menu.

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

namespace BrevaltCOnline {
class BuildingPart;
}

namespace TarnwickOnline {

// A strip with the part that is being placed, the one before and the one after it.
class HorizontalBuildingMenu : public Component {
public:
    struct UIBuildingSlot {
        Ref<Image> m_Icon;
        Ref<BrevaltCOnline::BuildingPart> m_BuildingPart;
    };
    Ref<Transform> m_UIBuildPanel;
    Ref<Text> m_UISelectionText;
    UIBuildingSlot m_PreviousBuildingSlot, m_CurrentBuildingSlot, m_NextBuildingSlot;

    void Refresh();
    void ChangeIndex(bool forward);
    int GetPreviousIndex() const { return Around(m_Index - 1); }
    int GetNextIndex() const { return Around(m_Index + 1); }

    void Update() override;

private:
    static int Around(int index);

    int m_Index = 0;
};

}  // namespace TarnwickOnline

}  // namespace game
