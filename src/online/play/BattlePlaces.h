#pragma once

#include <vector>

#include "core/Singleton.h"

namespace game::TarnwickOnline {

class SpawnArea;

// The places on a map where two teams and the bosses enter, and the view that a player has while he chooses his team.
// Maps without this component are not offered for the modes that need it.
class BattlePlaces : public Singleton<BattlePlaces> {
public:
    Ref<SpawnArea> alpha, delta;
    std::vector<Ref<SpawnArea>> bosses;
    Ref<Transform> view;
};

}  // namespace game::TarnwickOnline
