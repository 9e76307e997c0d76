#pragma once

// No scene of the game has any of these components.

#include <string>

#include "core/Singleton.h"
#include "engine/ui/Text.h"

namespace game {

// A line of a leaderboard.
class LeaderboardUIItem : public Component {
public:
    Ref<Text> _number, _name, _value;

    void Set(int rank, std::string_view playerName, int64_t score, Color color);
};

// The looks of a leaderboard of the store's game service. The service has no entries yet.
class LeaderboardUIController : public Singleton<LeaderboardUIController> {
public:
    std::string _leaderboardId;  // id of this leaderboard in the game service
    Ref<Transform> _listRoot;
    Ref<LeaderboardUIItem> _itemPrefab;
    Color _gold{1, 0.84f, 0}, _silver{0.75f, 0.75f, 0.75f}, _bronze{0.8f, 0.5f, 0.2f};
    Color _playerCyan{0, 0.9f, 0.9f}, _defaultWhite;
};

// Does nothing, since there is no leaderboard to open yet.
class OpenLeaderboardButton : public Component {
public:
    void Open() {}
};

}  // namespace game
