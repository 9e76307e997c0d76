#include "online/vehicles/guns/TriggerGroupsMenu.h"

namespace game::DraxumCOnline::Orvennic {

void TriggerGroupsMenuGroupItemController::SetGroupIndex(int group) {
    index = group;
    if (groupLabelText) groupLabelText->SetText("GRP " + std::to_string(group));
}

void TriggerGroupsMenuGroupItemController::Select(bool raiseEvent) {
    if (buttonImage) buttonImage->color = selectedColor;
    if (raiseEvent) onTriggerGroupSelected(index);
}

void TriggerGroupsMenuGroupItemController::Deselect() {
    if (buttonImage) buttonImage->color = unselectedColor;
}

}  // namespace game::DraxumCOnline::Orvennic
