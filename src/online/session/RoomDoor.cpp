#include "online/session/RoomDoor.h"

#include <stdexcept>

#include "boot/FirstPicture.h"
#include "boot/LoadScreen.h"
#include "boot/LoadScreenBuilder.h"
#include "boot/ScenesBundlesLoader.h"
#include "engine/base/World.h"
#include "engine/data/Preferences.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/PlayersPropertie.h"
#include "online/lobby/Configuration.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

// The map is loaded before the gameplay layer, which brings the players, so that they have ground below them.
void RoomDoor::OpenMap() {
    NetCore::Instance()->ApplyCurrentRoomPlayerLimit();  // takes the map and mode that the room really has
    const MapInfoPreset map = Configuration::Data().GetMapInfo(NetCore::LastSelectedRoom().MapName);
    if (map.Id.empty())
        return NetCore::Instance()->ExitOnlineSessionToMainMenu("This room's map isn't in your version of the game.");
    if (MultiplayerRoomPlayerLimits::IsRolePlayRoom(NetCore::LastSelectedRoom().Mode, map.Id))
        PlayersPropertie::MakeKnown();
    std::string path = map.Id, pack;
    if (const ScenesBundlesLoader* packs = ScenesBundlesLoader::Instance(); packs && packs->IsSceneIsBundle(path, pack))
        path = packs->GetScenePath(pack);
    const int starts = Preferences().GetInt(map.Id) + 1;
    Preferences().SetInt(map.Id, starts);
    GlobalStates::SetCurrentMultiplayerMap(map.Id);
    AnalticsManager::MapStarted(map.Id, starts);
    LoadScreen* screen = FindComponent<LoadScreen>(true);  // the screen is inactive until the first map is opened
    const auto mapLoad = Realtime().LoadScene(path),
               layer = Realtime().LoadScene("MainGameplay_Online", SceneMode::Added);
    (screen ? *screen : BuildLoadScreen()).CoverRoom(mapLoad, layer, map.Name);
}

void RoomDoor::Open(const ServerRoomInfo& wanted) {
    if (Configuration::Data().GetMapInfo(wanted.MapName).Id.empty())
        throw std::runtime_error("Rooms do not have the map " + wanted.MapName);
    ShowFirstPicture(wanted.MapName);  // until the server has answered
    ServerRoomInfo room = wanted;
    if (room.MaxUsersCount == 0) room.MaxUsersCount = 20;
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    NetCore::Instance()->Connect([room] { NetCore::Instance()->JoinOrCreateRoom(room, OpenMap); }, {});
}

}  // namespace game::TarnwickOnline
