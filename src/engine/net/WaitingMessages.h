#pragma once

#include <map>
#include <optional>
#include <set>

#include "engine/net/Connection.h"

namespace engine {

// Messages of a room for objects that are not here yet: their scene is loaded later or never, or they are still being
// built. If they take too many bytes, the player who has most of them loses his oldest message.
class WaitingMessages {
public:
    explicit WaitingMessages(size_t mostBytes) : most(mostBytes) {}

    void Keep(int view, int sender, const Connection::Message& message) { Keep({view, sender, message}); }
    // Keeps a streamed state. It replaces the older one of this view, as only the newest is needed.
    void KeepState(int view, int sender, const Connection::Message& message, double sentAt);
    bool Has(int view) const { return ofView.contains(view); }
    // Number of the oldest message for this view. Later messages have higher numbers.
    uint64_t First(int view) const { return *ofView.at(view).begin(); }
    Connection::Message TakeFirst(int view);
    void Forget(int view);
    // Counts all players who have left as one sender, so that nobody gets more space by coming back under a new number.
    void CountAsGone(int sender);
    void Clear() { *this = WaitingMessages(most); }
    size_t Bytes() const { return bytes; }

private:
    struct Entry {
        int view;
        int sender;
        Connection::Message message;
        double sentAt = 0;  // of a state
    };
    struct Share {
        std::set<uint64_t> entries;
        size_t bytes = 0;
    };
    static size_t Cost(const Entry& entry);
    void Keep(Entry entry);
    void Remove(uint64_t number);

    size_t most, bytes = 0;
    uint64_t last = 0;
    std::map<uint64_t, Entry> entries;
    std::map<int, std::set<uint64_t>> ofView;
    std::map<int, Share> ofSender;
    std::map<int, uint64_t> states;  // by view
};

}  // namespace engine
