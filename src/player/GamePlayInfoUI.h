#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/ui/Text.h"

namespace game {

// Statistics of one life of the player.
struct GameplayInfo {
    float AliveTime = 0;  // seconds
    int KilledEnemies = 0;
    int SpawnedItems = 0;
    int BulletsShot = 0;
};

// One figure of the death screen.
class InfoStatDisplay : public Component {
public:
    enum class StatType { Value, Time };

    StatType _type = StatType::Value;
    Ref<Text> _value;

    void Redraw(float seconds);
    void Redraw(int value);

    // Returns minutes and seconds such as 01:15, or 01:02:05 from an hour on.
    static std::string FormatTime(float seconds);
};

// The figures of the death screen.
class GamePlayInfoUI : public Component {
public:
    Ref<InfoStatDisplay> _aliveTime, _killedEnemies, _spawnedItems, _bulletsShot;

    void Redraw(const GameplayInfo& info);
};

}  // namespace game
