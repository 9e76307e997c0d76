#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "menu/MarkNew.h"
#include "online/lobby/Configuration.h"

namespace game::TarnwickOnline {

// A map that a room can be made on. A tap plays at once, on a map that others are on if there are any; once the player
// has given his own room a name, a tap only chooses.
class MultiplayerWindowServerMap : public Component {
public:
    Ref<Image> _preview;
    Ref<Text> _name;
    Ref<MarkNew> _markNew;
    Ref<Toggle> _toggle;
    MapInfoPreset MapInfo;

    void Set(const MapInfoPreset& map, ToggleGroup& group);
    void Select(bool on);
    void OnSelected();
    void Click();

    void Wake() override { _toggle->OnValueChanged.Add(*this, &MultiplayerWindowServerMap::Select); }
};

}  // namespace game::TarnwickOnline
