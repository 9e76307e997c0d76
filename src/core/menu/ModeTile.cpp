/*
 * Fills a tile from a game mode and opens the mode's map through the main menu when tapped. Show
 * must come first, since it sets the name that Open uses.
 */
#include "core/menu/ModeTile.h"

#include "core/menu/MainMenu.h"
#include "engine/base/Scenes.h"

namespace game {

void ModeTile::Show(const GameModeConfig& mode) {
    mapName = Map::NameOf(mode.mapType);
    if (nameTxt) nameTxt->SetText(mode.gameModeName);
    if (picture && mode.squarePicture) picture->sprite = MakeSprite(mode.squarePicture);
    if (!button) return;
    const bool offline = mode.gameStatusType == TarnwickOnline::NetCore::GameStatusType::Offline;
    // Online modes are shown but cannot be tapped, nor can locked ones or maps without a scene.
    button->SetInteractable(!mode.locked && offline && Scenes::Exists(mapName));
    button->OnClick.Add(*this, &ModeTile::Open);
}

void ModeTile::Open() {
    if (MainMenu* menu = MainMenu::Instance()) menu->LoadMap(mapName);
}

}  // namespace game
