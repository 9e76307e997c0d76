#pragma once

#include "engine/base/Component.h"
#include "online/play/Map.h"

namespace game::TarnwickOnline {

// Leads from what concerns the online game to one of its maps, for who wants to play there alone.
class LoadMapButton : public Component {
public:
    Map::MapType _map = Map::MapType::Flatgrass;

    void LoadMap();

    void Start() override;
};

}  // namespace game::TarnwickOnline
