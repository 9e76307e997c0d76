#pragma once

#include <vector>

#include "engine/base/Object.h"
#include "engine/base/Value.h"

namespace engine {

class RealtimeClient;

// A player of the room. Keep one as a Ref or by number: it is deleted after the reports that the player has left. The
// player of this device also exists outside a room, and his properties go with him into the next one.
class Player : public Object {
public:
    int Number() const { return number; }  // from 1 in the order of joining, never reused; 0 outside a room
    const std::string& UserId() const { return userId; }
    bool IsMe() const;
    bool IsHost() const;
    // The server vouches for these: whether the player has opened this room, and whether he was in it before under this
    // number and has left things there. Players who share a network address are a household, which has the number of
    // the one who came first.
    bool HasOpenedRoom() const { return number == 1 || Had(1); }
    bool Had(int number) const;
    int Household() const { return household; }

    std::string Nickname() const { return Get<std::string>(nicknameKey); }
    bool SetNickname(std::string_view nickname) { return Set(nicknameKey, nickname); }

    const ValueTable& Properties() const { return properties; }
    // The property as a T, or the default when it is missing or of another kind.
    template <class T> T Get(const Value& key, T otherwise = {}) const { return properties.Get<T>(key, otherwise); }
    // The player of this device can read his changes at once. Only the host can set properties of other players. An
    // empty Value removes the property.
    bool Set(const Value& key, Value value) { return SetProperties({{key, std::move(value)}}); }
    // All of them in one message; with expected values, all or none: see Room::SetProperties.
    bool SetProperties(const ValueTable& changes, const ValueTable& expected = {});

    operator Value() const { return PlayerNumber{number}; }

    static inline const Value nicknameKey = uint8_t(255);

private:
    friend class RealtimeClient;
    explicit Player(RealtimeClient& client) : client(client) {}

    RealtimeClient& client;
    int number = 0;
    int household = 0;
    std::vector<int> formerNumbers;
    std::string userId;
    ValueTable properties;
};

// Lets methods that are called by name take a Player*. It is null if the player has left.
template <> std::optional<Player*> Value::To<Player*>() const;

}  // namespace engine
