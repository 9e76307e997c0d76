#pragma once

#include "engine/base/Component.h"

namespace game {

// Lays out a maze and peoples it.
class MazeSpawner : public Component {
public:
    virtual void SpawnAllMonsters() = 0;
};

}  // namespace game
