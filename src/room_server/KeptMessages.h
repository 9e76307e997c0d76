#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <unordered_map>

#include "engine/base/Value.h"
#include "room_server/FairShare.h"

namespace room_server {

// What a room replays to those who join later, in its order. Each address has a share of the room and one of the whole
// server, also for those of its players who have left.
class KeptMessages {
public:
    enum Kind : uint8_t { Instantiation, Ownership, Call, Destruction };
    struct Message {
        Kind kind;
        int view;
        int sender;
        uint32_t address;    // of the sender
        std::string latest;  // the key under which only the latest is kept, or empty
        uint8_t rights;      // of the sender then: whether he was the host, and the controller
        engine::Bytes content;
    };

    KeptMessages(size_t most, FairShare& ofServer) : ofRoom(most), ofServer(ofServer) {}
    ~KeptMessages();
    KeptMessages(const KeptMessages&) = delete;

    // A message replaces older ones with its key, if their senders had no right that its own lacks.
    // False when the sender's address has used up its share. What is not kept must not be passed on either, or later
    // joiners lack what the others saw.
    bool Keep(Message message);
    void ForgetView(int view, uint64_t except = 0);
    void ForgetCallsOf(int sender);
    size_t Size() const { return messages.size(); }

    uint64_t Last() const { return last; }
    // The next one after this number, which is moved on. Null when none comes up to the other number.
    const Message* Next(uint64_t& after, uint64_t upTo) const;

private:
    static int64_t Cost(const Message& message);
    void Forget(uint64_t number);
    void Account(uint32_t address, int64_t amount);

    FairShare ofRoom;
    FairShare& ofServer;
    std::map<uint64_t, Message> messages;
    uint64_t last = 0;
    std::unordered_map<int, std::set<uint64_t>> ofView;
    // By the senders' rights: nobody replaces what somebody said who had more.
    std::unordered_map<std::string, std::array<uint64_t, 4>> latest;
};

}  // namespace room_server
