#pragma once

#include "engine/base/Component.h"
#include "online/play/Map.h"

namespace game::TarnwickOnline {

// A button in a window of the online game that opens one of its maps for playing alone.
class LoadMapButton : public Component {
public:
    Map::MapType _map = Map::MapType::Flatgrass;

    void LoadMap();

    void Start() override;
};

}  // namespace game::TarnwickOnline
