#include "player/GamePlayInfoUI.h"

#include <cmath>

#include "core/Format.h"

namespace game {

std::string InfoStatDisplay::FormatTime(float seconds) {
    const int64_t all = int64_t(seconds);
    const int hours = int(all / 3600), minutes = int(all / 60 % 60), rest = int(all % 60);
    return hours ? Format("{0:00}:{1:00}:{2:00}", hours % 24, minutes, rest) : Format("{0:00}:{1:00}", minutes, rest);
}

void InfoStatDisplay::Redraw(float seconds) {
    if (_value) _value->SetText(_type == StatType::Time ? FormatTime(seconds) : std::to_string(std::lrint(seconds)));
}

void InfoStatDisplay::Redraw(int value) {
    if (_value) _value->SetText(std::to_string(value));
}

void GamePlayInfoUI::Redraw(const GameplayInfo& info) {
    _aliveTime->Redraw(info.AliveTime);
    _killedEnemies->Redraw(info.KilledEnemies);
    _spawnedItems->Redraw(info.SpawnedItems);
    _bulletsShot->Redraw(info.BulletsShot);
}

}  // namespace game
