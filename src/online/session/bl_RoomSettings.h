#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "core/Singleton.h"
#include "online/session/ZarvekRoomInfo.h"

namespace game::TarnwickOnline {

// Settings of the match that is played. At its start, kills, deaths and scores are set to 0. A player who leaves the
// match and comes back keeps his.
class bl_RoomSettings : public Singleton<bl_RoomSettings> {
public:
    ZarvekRoomInfo CurrentRoomInfo;
    bool RoomInfoFetched = false;
    bool canSuicide = true;

    void ResetRoom();

    // Values that are kept until the match ends.
    void AddMatchPersistData(std::string key, Value value) { matchPersistData[std::move(key)] = std::move(value); }
    float IncreaseMatchPersistData(const std::string& key, float value);
    std::optional<Value> TryGetMatchPersistData(const std::string& key) const;

    void Start() override;

private:
    std::map<std::string, Value> matchPersistData;
};

}  // namespace game::TarnwickOnline
