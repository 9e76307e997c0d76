#include "online/session/bl_RoomSettings.h"

#include "engine/net/RealtimeClient.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_RuntimeSettingsProfile.h"

namespace game::TarnwickOnline {

void bl_RoomSettings::Start() {
    const Room* room = Realtime().CurrentRoom();
    if (!room) return;
    if (!bl_Extensions::HasCountsOf(*room)) ResetRoom();
    Realtime().Me().SetProperties({{PropertiesKeys::KillsAreTold, true}, {PropertiesKeys::AddsToTeamScore, true}});
    CurrentRoomInfo = bl_Extensions::GetRoomInfo(*room);
    RoomInfoFetched = true;
    bl_RuntimeSettingsProfile::Current().ApplySettings(true);
}

void bl_RoomSettings::ResetRoom() {
    using Keys = PropertiesKeys;
    if (Realtime().IsHost()) Realtime().CurrentRoom()->SetProperties({{Keys::Team1Score, 0}, {Keys::Team2Score, 0}});
    Realtime().Me().SetProperties({{Keys::KillsKey, 0}, {Keys::DeathsKey, 0}, {Keys::ScoreKey, 0}});
    bl_EventHandler::onRoomPropertiesReset->Raise();
}

float bl_RoomSettings::IncreaseMatchPersistData(const std::string& key, float value) {
    const auto before = TryGetMatchPersistData(key);
    const float sum = (before ? before->To<float>().value_or(0) : 0) + value;
    matchPersistData[key] = sum;
    return sum;
}

std::optional<Value> bl_RoomSettings::TryGetMatchPersistData(const std::string& key) const {
    const auto found = matchPersistData.find(key);
    return found == matchPersistData.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace game::TarnwickOnline
