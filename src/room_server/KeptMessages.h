#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <unordered_map>

#include "engine/base/Value.h"
#include "room_server/FairShare.h"

namespace room_server {

// The messages that a room sends to players who join later, in their original order. How much each address can have
// stored is limited for the room and for the whole server.
class KeptMessages {
public:
    enum Kind : uint8_t { Instantiation, Ownership, Call, Destruction };
    struct Message {
        Kind kind;
        int view;
        int sender;
        uint32_t address;    // of the sender
        std::string latest;  // of all messages with the same text here only the latest is kept; empty: keeps all
        uint8_t rights;      // protocol::FromHost and FromOwner, as they were when it was sent
        engine::Bytes content;
    };

    KeptMessages(size_t most, FairShare& ofServer) : ofRoom(most), ofServer(ofServer) {}
    ~KeptMessages();
    KeptMessages(const KeptMessages&) = delete;

    // Stores a message. An older one with the same `latest` is forgotten, unless its sender had a right that this one
    // lacks. False if the sender's address has used up its share: then the message must not be passed on either, or
    // players who join later would miss something that the others have seen.
    bool Keep(Message message);
    // Whether so many more bytes of this address would still be kept.
    bool Allows(uint32_t address, int64_t bytes) const {
        return ofRoom.Allows(address, bytes) && ofServer.Allows(address, bytes);
    }
    void ForgetView(int view, uint64_t except = 0);
    void ForgetCallsOf(int sender);
    size_t Size() const { return messages.size(); }

    uint64_t Last() const { return last; }
    // The first message with a number above `after` and not above `upTo`, or null. Sets `after` to its number.
    const Message* Next(uint64_t& after, uint64_t upTo) const;

private:
    static int64_t Load(const Message& message);
    static int64_t Memory(const Message& message);
    void Forget(uint64_t number);

    FairShare ofRoom;     // bytes that each player who joins later has to load
    FairShare& ofServer;  // memory
    std::map<uint64_t, Message> messages;
    uint64_t last = 0;
    std::unordered_map<int, std::set<uint64_t>> ofView;
    std::unordered_map<std::string, std::array<uint64_t, 4>> latest;  // numbers of messages, by `latest` and `rights`
};

}  // namespace room_server
