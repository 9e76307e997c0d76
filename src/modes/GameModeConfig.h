#pragma once

#include <string>
#include <vector>

#include "core/GameStatus.h"
#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/render/Texture.h"
#include "online/lobby/GameMode.h"
#include "scene/Map.h"

namespace game {

// A game mode in the main menu.
struct GameModeConfig {
    enum class GlobalGameModeType {
        Repo,
        DarkRP,
        KillOrDie,
        RedGreen,
        FireworksInSpace,
        KelvaryMod,
        Spranki,
        TarnwickOffline,
        Shooter5x5,
        FreeMod,
        DovurEdad,
        ObbyParkour,
        KillOrDieItalianMemes,
        ZiraVidod,
        ZiraVidodLobby,
        ChaosMod,
        Soccer
    };
    struct DefaultSkinCategory {
        SkinsSelectionConfig::SkinCategoryTypes categoryType = SkinsSelectionConfig::SkinCategoryTypes::Skins;
        int DefaultSkinId = 0;
        bool nonChangable = false;  // the player can't change it in this mode
    };

    GlobalGameModeType globalGameMode = GlobalGameModeType::Repo;
    std::string gameModeId;
    std::string gameModeName;
    Map::MapType mapType = Map::MapType::BigCity;
    GameStatusType gameStatusType = GameStatusType::Offline;
    TextureRef squarePicture, rectanglePicture;
    bool locked = false;  // not available yet
    GameMode OnlineGameMode = GameMode::FreeMode;
    int onlineRoomUsersCapacity = 0;
    std::string defaultRoomName;
    int maxPropsAmount = 20;
    int maxBotsAmount = 10;
    int maxVehiclesAmount = 5;
    bool isJetPackAvailableOnStart = true;
    std::vector<DefaultSkinCategory> modeDefaultSkins;
};

}  // namespace game
