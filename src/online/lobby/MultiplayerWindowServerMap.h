#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "menu/MarkNew.h"
#include "online/lobby/Configuration.h"

namespace game::TarnwickOnline {

// A map on which a room can be made. A tap starts playing at once, in a room with other players if there is one. Once
// the player has typed a name for a room of his own, a tap only selects the map.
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
