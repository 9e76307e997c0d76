#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/net/Player.h"

namespace engine {

// The room that the client is in. Changes apply when the server's answer comes, also on the device that made them.
class Room {
public:
    const std::string& Name() const { return name; }
    int Capacity() const { return capacity; }  // 0: no limit
    bool SetCapacity(int players);
    bool IsOpen() const { return open; }
    bool SetOpen(bool on);
    bool IsVisible() const { return visible; }  // listed in the lobby
    bool SetVisible(bool on);
    const std::vector<Value>& LobbyKeys() const { return lobbyKeys; }

    const std::vector<Player*>& Players() const { return players; }  // by actor number
    int PlayerCount() const { return int(players.size()); }
    Player* Find(int number) const;  // null if the player has left
    Player& Host() const { return *Find(host); }
    bool SetHost(const Player& player);  // only the host names another
    // Only the host can do this. The server drops the player after 2 s, unless he leaves by himself; he may come back.
    bool Remove(const Player& player);
    // Removes a player whom the others have voted out, even if he has left already. For five minutes, nobody new can
    // enter from his address. Any player can call this; it counts once the host or most of the players have done so.
    bool VoteOut(int player);

    const ValueTable& Properties() const { return properties; }
    template <class T> T Get(const Value& key, T otherwise = {}) const { return properties.Get<T>(key, otherwise); }
    // An empty Value removes the property.
    bool Set(const Value& key, Value value) { return SetProperties({{key, std::move(value)}}); }
    // All of them in one message. If an expected value is not there any more, nothing changes and the request is
    // refused; a missing property equals an empty text.
    bool SetProperties(const ValueTable& changes, const ValueTable& expected = {});
    // Changes a property that several players write, such as a list or a team's score, so that no change gets lost.
    // `change` returns the new value for the present one, which is empty if there is none. It is called again if
    // another player's change came first.
    bool Change(const Value& key, std::function<Value(const Value& now)> change);

private:
    friend class RealtimeClient;
    explicit Room(RealtimeClient& client) : client(client) {}

    RealtimeClient& client;
    std::string name;
    int capacity = 0;
    bool open = true, visible = true;
    std::vector<Value> lobbyKeys;
    ValueTable properties;
    std::vector<Player*> players;
    int host = 0;
};

}  // namespace engine
