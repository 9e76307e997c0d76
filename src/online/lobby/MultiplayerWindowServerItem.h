#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "online/lobby/ServerRoomInfo.h"

namespace game::TarnwickOnline {

// A row in the list of rooms.
class MultiplayerWindowServerItem : public Component {
public:
    Ref<Button> _button;
    Ref<Image> _background, _preview;
    Ref<Text> _name, _gameMode, _mapName, _players;
    Ref<GameObject> _lock;

    void Set(const ServerRoomInfo& room);
    void SetBackgroundColor(Color color) { _background->color = color; }
    void Select();
    bool IsPressed() const { return _button->IsPressed(); }

    void Wake() override { _button->OnClick.Add(*this, &MultiplayerWindowServerItem::Select); }

private:
    ServerRoomInfo _info;
};

}  // namespace game::TarnwickOnline
