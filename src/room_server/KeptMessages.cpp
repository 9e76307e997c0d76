#include "room_server/KeptMessages.h"

#include <utility>
#include <vector>

namespace room_server {

KeptMessages::~KeptMessages() {
    for (auto& [number, message] : messages) ofServer.Add(message.address, -Memory(message));
}

int64_t KeptMessages::Memory(const Message& message) {
    constexpr int64_t overhead = 256;  // of the entries here, in bytes
    return int64_t(message.content.size() + 2 * message.latest.size()) + overhead;
}

int64_t KeptMessages::Load(const Message& message) {
    constexpr int64_t overhead = 32;  // for the work of reading it, in bytes
    return int64_t(message.content.size()) + overhead;
}

bool KeptMessages::Keep(Message message) {
    std::vector<uint64_t> replaced;
    if (auto older = latest.find(message.latest); !message.latest.empty() && older != latest.end())
        for (size_t rights = 0; rights < older->second.size(); ++rights)
            if (older->second[rights] && (rights & ~size_t(message.rights)) == 0)
                replaced.push_back(older->second[rights]);
    // A change of the owner replaces the one before it, unless another message of this view came between them.
    if (auto older = ofView.find(message.view); message.kind == Ownership && older != ofView.end())
        if (messages.at(*older->second.rbegin()).kind == Ownership) replaced.push_back(*older->second.rbegin());

    int64_t load = Load(message), memory = Memory(message);
    for (const uint64_t each : replaced) {
        const Message& older = messages.at(each);
        if (older.address != message.address) continue;
        load -= Load(older);
        memory -= Memory(older);
    }
    if (!ofRoom.Allows(message.address, load) || !ofServer.Allows(message.address, memory)) return false;

    for (const uint64_t each : replaced) Forget(each);
    ofRoom.Add(message.address, Load(message));
    ofServer.Add(message.address, Memory(message));
    ofView[message.view].insert(++last);
    if (!message.latest.empty()) latest[message.latest][message.rights] = last;
    messages.emplace(last, std::move(message));
    return true;
}

void KeptMessages::Forget(uint64_t number) {
    auto entry = messages.find(number);
    const Message& message = entry->second;
    ofRoom.Add(message.address, -Load(message));
    ofServer.Add(message.address, -Memory(message));
    if (!message.latest.empty()) {
        const auto byRights = latest.find(message.latest);
        byRights->second[message.rights] = 0;
        if (byRights->second == decltype(byRights->second){}) latest.erase(byRights);
    }
    auto view = ofView.find(message.view);
    view->second.erase(number);
    if (view->second.empty()) ofView.erase(view);
    messages.erase(entry);
}

void KeptMessages::ForgetView(int view, uint64_t except) {
    auto stored = ofView.find(view);
    if (stored == ofView.end()) return;
    for (uint64_t number : std::set(stored->second))
        if (number != except) Forget(number);
}

void KeptMessages::ForgetCallsOf(int sender) {
    std::vector<uint64_t> calls;
    for (auto& [number, message] : messages)
        if (message.kind == Call && message.sender == sender) calls.push_back(number);
    for (uint64_t number : calls) Forget(number);
}

const KeptMessages::Message* KeptMessages::Next(uint64_t& after, uint64_t upTo) const {
    const auto next = messages.upper_bound(after);
    if (next == messages.end() || next->first > upTo) return nullptr;
    after = next->first;
    return &next->second;
}

}  // namespace room_server
