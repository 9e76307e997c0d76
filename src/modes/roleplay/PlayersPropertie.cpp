#include "modes/roleplay/PlayersPropertie.h"

#include "content/VeltroServer.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/MultiplayerLobbyRolePlay.h"
#include "online/lobby/MultiplayerLobbyConstants.h"

namespace game {

void PlayersPropertie::MakeKnown() {
    static constexpr const char* key = TarnwickOnline::MultiplayerLobbyConstants::RolePlayPlayerPropertiesKey;
    const auto isKnown = [] { return !Realtime().Me().Get<std::string>(key).empty(); };
    if (isKnown()) return;
    VeltroServer::GetPlayersPropertiesAll([isKnown](const std::optional<std::string>& answer) {
        if (!answer || isKnown()) return;
        const auto houses = TarnwickOnline::MultiplayerLobbyRolePlay::DeserializeRolePlayPlayerProperties(*answer);
        Realtime().Me().Set(key, GeneralJson::Write(houses));
    });
}

}  // namespace game
