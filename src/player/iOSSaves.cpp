#include "player/iOSSaves.h"

#include "engine/data/Preferences.h"

namespace game {

Map::GameType iOSSaves::LastGameType() { return Map::GameType(Preferences().GetInt("LastGameType")); }
void iOSSaves::SetLastGameType(Map::GameType type) {
    Preferences().SetInt("LastGameType", int(type));
    Preferences().Save();
}
int iOSSaves::Level() { return Preferences().GetInt("PlayerLevelCustom", 1); }
void iOSSaves::SetLevel(int level) { Preferences().SetInt("PlayerLevelCustom", level); }

}  // namespace game
