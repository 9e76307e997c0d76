#include "online/play/Map.h"

#include "core/GameStatus.h"
#include "engine/base/Clock.h"
#include "services/AnalticsManager.h"

namespace game::TarnwickOnline {

void Map::Start() {
    if (GameStatus::IsOnline()) began = Time().RealNow();
}

void Map::ReportPlaytime() {
    if (began) AnalticsManager::MultiplayerGamePlaytime(int(Time().RealNow() - *began));
    began.reset();
}

}  // namespace game::TarnwickOnline
