#pragma once

#include <vector>

#include "core/Singleton.h"

namespace game::TarnwickOnline {

class SpawnArea;

// Where two teams and bosses come into a map, and from where a player sees it while he chooses his team. Maps without
// it are not offered for these modes.
class BattlePlaces : public Singleton<BattlePlaces> {
public:
    Ref<SpawnArea> alpha, delta;
    std::vector<Ref<SpawnArea>> bosses;
    Ref<Transform> view;
};

}  // namespace game::TarnwickOnline
