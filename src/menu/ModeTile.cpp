#include "menu/ModeTile.h"

#include "engine/base/Scenes.h"

namespace game {

void ModeTile::Show(const GameModeConfig& mode) {
    const std::string mapName(NameOf(mode.mapType));
    const bool offline = mode.gameStatusType == TarnwickOnline::NetCore::GameStatusType::Offline;
    const bool canOpen = !mode.locked && offline && Scenes::Exists(mapName);
    if (map) {
        map->nameMap = mapName;
        map->nameMapDisplay = mode.gameModeName;
        map->SetEnabled(canOpen);
    }
    if (nameTxt) nameTxt->SetText(mode.gameModeName);
    if (picture && mode.squarePicture) picture->sprite = MakeSprite(mode.squarePicture);
    if (button) button->SetInteractable(canOpen);
}

}  // namespace game
