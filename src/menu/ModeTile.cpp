/*
 * Fills a tile with the data of one game mode and decides whether it can be opened. The button and
 * the MapButton get the same answer, so they cannot disagree.
 */
#include "menu/ModeTile.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Scenes.h"
#include "menu/MenuKit.h"
#include "modes/GameModeConfig.h"
#include "online/session/NetCore.h"

namespace game {

void ModeTile::Show(const GameModeConfig& mode) {
    gameObject.name = mode.gameModeId + "ModeButton";
    const std::string mapName(NameOf(mode.mapType));
    const bool offline = mode.gameStatusType == TarnwickOnline::NetCore::GameStatusType::Offline;
    // For example, an unlocked offline mode still stays closed if its map's scene is missing.
    const bool canOpen = !mode.locked && offline && Scenes::Exists(mapName);
    if (map) {
        map->nameMap = mapName;
        map->nameMapDisplay = mode.gameModeName;
        map->SetEnabled(canOpen);
    }
    if (nameTxt) nameTxt->SetText(mode.gameModeName);
    if (picture && mode.squarePicture) picture->sprite = MenuKit::RoundedPicture(*mode.squarePicture, 16);
    if (button) button->SetInteractable(canOpen);
}

}  // namespace game
