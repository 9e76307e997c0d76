#pragma once

// No scene of the game has this menu.

#include <vector>

#include "engine/base/Event.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game::DraxumCOnline::Orvennic {

// One trigger group in the menu in which the pilot chooses what his buttons fire.
class TriggerGroupsMenuGroupItemController : public Component {
public:
    Ref<Text> groupLabelText;
    Ref<Image> buttonImage;
    Color unselectedColor, selectedColor;
    Event<int> onTriggerGroupSelected;  // with the number of the group

    int Index() const { return index; }
    void SetGroupIndex(int group);
    void Select(bool raiseEvent = true);
    void Deselect();

private:
    int index = -1;
};

}  // namespace game::DraxumCOnline::Orvennic
