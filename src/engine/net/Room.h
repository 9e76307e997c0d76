#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/net/Player.h"

namespace engine {

// The room that the client is in. What is written here applies when the server's answer comes, for the writer too.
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
    Player* Find(int number) const;  // null for one who left
    Player& Host() const { return *Find(host); }
    bool SetHost(const Player& player);  // only the host names another
    // Only the host removes somebody. The server drops him after 2 s, unless he goes by himself; he may come back.
    bool Remove(const Player& player);
    // The same for somebody whom the players have voted out, by his number: he may have left already. For five minutes
    // nobody new comes in from his address. Anybody may say so: it counts once most of them do, or the host.
    bool VoteOut(int player);

    const ValueTable& Properties() const { return properties; }
    template <class T> T Get(const Value& key, T otherwise = {}) const { return properties.Get<T>(key, otherwise); }
    // A value of no kind removes the property.
    bool Set(const Value& key, Value value) { return SetProperties({{key, std::move(value)}}); }
    // All of them in one message. With expected values they apply only if all of those still stand, else none does
    // and the request is refused; a missing property equals an empty text.
    bool SetProperties(const ValueTable& changes, const ValueTable& expected = {});
    // Changes a property that several players write, such as a list or a team's score: nobody's change is lost.
    // `change` gets the value as it stands, of no kind when there is none, and gives the new one. It runs again when
    // somebody else was faster.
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
