#include "engine/net/WaitingMessages.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {

constexpr int gone = 0;  // no player's number

}  // namespace

size_t WaitingMessages::Cost(const Entry& entry) {
    constexpr size_t overhead = 256;  // of the entries here, in bytes
    return entry.message.data.size() + overhead;
}

void WaitingMessages::Keep(Entry kept) {
    const Entry& entry = entries.emplace(++last, std::move(kept)).first->second;
    ofView[entry.view].insert(last);
    Share& share = ofSender[entry.sender];
    share.entries.insert(last);
    share.bytes += Cost(entry);
    bytes += Cost(entry);
    while (bytes > most) {
        const auto largest = std::max_element(ofSender.begin(), ofSender.end(),
                                              [](auto& a, auto& b) { return a.second.bytes < b.second.bytes; });
        Remove(*largest->second.entries.begin());
    }
}

void WaitingMessages::KeepState(int view, int sender, const Connection::Message& message, double sentAt) {
    if (const auto known = states.find(view); known != states.end()) {
        const Entry& other = entries.at(known->second);
        if (other.sender == sender && other.sentAt > sentAt) return;
        Remove(known->second);
    }
    Keep({view, sender, message, sentAt});
    if (entries.contains(last)) states[view] = last;
}

void WaitingMessages::Remove(uint64_t number) {
    const auto entry = entries.find(number);
    const int view = entry->second.view;
    const size_t cost = Cost(entry->second);
    const auto share = ofSender.find(entry->second.sender);
    share->second.entries.erase(number);
    share->second.bytes -= cost;
    if (share->second.entries.empty()) ofSender.erase(share);
    const auto numbers = ofView.find(view);
    numbers->second.erase(number);
    if (numbers->second.empty()) ofView.erase(numbers);
    if (const auto state = states.find(view); state != states.end() && state->second == number) states.erase(state);
    bytes -= cost;
    entries.erase(entry);
}

Connection::Message WaitingMessages::TakeFirst(int view) {
    const uint64_t number = First(view);
    Connection::Message message = entries.at(number).message;
    Remove(number);
    return message;
}

void WaitingMessages::Forget(int view) {
    while (Has(view)) Remove(First(view));
}

void WaitingMessages::CountAsGone(int sender) {
    const auto share = ofSender.find(sender);
    if (share == ofSender.end()) return;
    for (const uint64_t number : share->second.entries) entries.at(number).sender = gone;
    Share& all = ofSender[gone];
    all.entries.merge(share->second.entries);
    all.bytes += share->second.bytes;
    ofSender.erase(sender);
}

}  // namespace engine
