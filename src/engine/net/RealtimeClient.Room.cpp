#include <limits>

#include "engine/base/Clock.h"
#include "engine/net/ChatState.h"
#include "engine/net/RealtimeSession.h"

namespace engine {

using protocol::FromRoom;
using protocol::RoomKey;
using protocol::ToRoom;

namespace {

void Apply(ValueTable& table, const Value& key, const Value& value) {
    if (value.IsNothing())
        table.Remove(key);
    else
        table.Set(key, value);
}

}  // namespace

// --- Player and room ---

bool Player::Had(int number) const { return std::ranges::count(formerNumbers, number) > 0; }
bool Player::IsMe() const { return &client.Me() == this; }
bool Player::IsHost() const { return client.CurrentRoom() && &client.CurrentRoom()->Host() == this; }
bool Player::SetProperties(const ValueTable& changes, const ValueTable& expected) {
    return client.session->SetPlayerProperties(*this, changes, expected);
}

template <> std::optional<Player*> Value::To<Player*>() const {
    const auto* number = If<PlayerNumber>();
    if (!number) return {};
    Room* room = Realtime().CurrentRoom();
    return room ? room->Find(number->actor) : nullptr;
}

Player* Room::Find(int number) const {
    for (Player* player : players)
        if (player->Number() == number) return player;
    return nullptr;
}

bool Room::SetCapacity(int most) { return Set(uint8_t(RoomKey::Capacity), most); }
bool Room::SetOpen(bool on) { return Set(uint8_t(RoomKey::Open), on); }
bool Room::SetVisible(bool on) { return Set(uint8_t(RoomKey::Visible), on); }

bool Room::SetProperties(const ValueTable& changes, const ValueTable& expected) {
    return client.session->SetRoomProperties(changes, expected);
}

bool Room::SetHost(const Player& player) {
    if (!client.IsHost()) return false;
    auto message = Start(ToRoom::SetHost);
    message.Whole(player.Number());
    client.session->Send(message);
    return true;
}

bool Room::Remove(const Player& player) {
    if (!client.IsHost() || player.IsMe()) return false;
    auto message = Start(ToRoom::Remove);
    message.Whole(player.Number());
    client.session->Send(message);
    return true;
}

bool Room::VoteOut(int player) {
    if (player == client.Me().Number()) return false;
    auto message = Start(ToRoom::Remove);
    message.Whole(player);
    message.Byte(true);
    client.session->Send(message);
    return true;
}

void RealtimeClient::Receive(uint8_t code, Caller from, Component& receiver,
                             std::function<void(const RoomEvent&)> function) {
    // The list is replaced, never changed: an event may be going through the old one.
    auto& receivers = session->eventReceivers[code];
    auto changed = std::make_shared<std::vector<Session::EventReceiver>>();
    if (receivers)
        for (auto& each : *receivers)
            if (each.component) changed->push_back(each);
    changed->push_back({from, Ref<Component>(receiver), std::move(function)});
    receivers = std::move(changed);
}

bool RealtimeClient::RaiseEvent(uint8_t code, const Value& data, const Target& target, bool reliable) {
    if (!InRoom()) return false;
    auto message = Start(ToRoom::Event);
    session->AddReceivers(message, target);
    message.Byte(code);
    message.Write(data);
    if (message.bytes.size() > protocol::longestMessage) return false;
    session->Send(message, reliable);
    return true;
}

// --- Coming and going ---

void RealtimeClient::Session::ReadRoom(const Connection::Message& whole) {
    WireReader message(whole.data);
    try {
        const auto kind = FromRoom(message.Byte());
        if (!room && kind != FromRoom::Refused && kind != FromRoom::Present && kind != FromRoom::Entered)
            throw MalformedMessage("it came before the room was entered");
        switch (kind) {
            case FromRoom::Refused: return ReadRefusal(message);
            case FromRoom::Present:
                if (state != ClientState::EnteringRoom) break;
                present.push_back(whole.data);
                return;
            case FromRoom::Entered: return Enter(message, whole.serverTime);
            case FromRoom::Pong: {
                const double late = SyncClock(message, whole.serverTime);
                return FitToLine(late, double(message.Count()));
            }
            case FromRoom::PlayerEntered: {
                Player& player = Add(message);
                // Sends all states again: the newcomer also needs those of objects that stand still.
                for (auto& [id, view] : views)
                    if (view) view->lastSent.clear();
                return Report([&](auto& listener) { listener.OnPlayerEntered(player); });
            }
            case FromRoom::PlayerLeft: return PlayerLeft(message);
            case FromRoom::HostSwitched: return SwitchHost(message.Int(1, INT32_MAX));
            case FromRoom::Chat: return Chat(message);
            case FromRoom::Event: return Event(message, whole.serverTime);
            case FromRoom::RoomProperties: return RoomProperties(message);
            case FromRoom::PlayerProperties: return PlayerProperties(message);
            case FromRoom::Call: return Called(whole, message);
            case FromRoom::Stream: return ReadStream(whole, message);
            case FromRoom::Instantiated: return Instantiated(whole, message);
            case FromRoom::Destroyed: return Destroyed(whole, message);
            case FromRoom::DestroyedOf: return DestroyedOf(message.Int(1, INT32_MAX));
            case FromRoom::Owned: return Owned(whole, message);
            case FromRoom::OwnFailed: {
                const int id = message.Int(1, INT32_MAX);
                if (NetworkView* view = Find(id)) view->askedFor = false;
                return Report([&](auto& listener) { listener.OnOwnershipFailed(id); });
            }
        }
        throw MalformedMessage("its kind is not known");
    } catch (const MalformedMessage& broken) {
        Log::Warning(std::string("a message of the room was skipped: ") + broken.what());
    }
}

// Lowers `maySay` while packets queue up on this side of a slow line, since everything that the player does would come
// late. If the queue stays, other devices in the house fill the line. Then `maySay` rises again until the queue has
// gone.
void RealtimeClient::Session::FitToLine(double late, double allowed) {
    constexpr double least = 0.1, less = 0.7, more = 1.07;
    constexpr int patience = 5;  // seconds
    // One late ping may only have been lost and sent again. Each waits for the end of its frame.
    const bool isSlow = std::min(late, std::exchange(lateBefore, late)) > least + Time().RealDelta();
    if (!isSlow)
        inVain = 0;
    else if (maySay <= maySayAtFirst)
        ++inVain;
    lineCarries = isSlow && inVain < patience ? std::max(maySayAtFirst, less * maySay) : more * lineCarries;
    maySay = std::min(allowed, lineCarries);
}

void RealtimeClient::Session::ReadRefusal(WireReader& message) {
    const int code = message.Int(0, INT32_MAX);
    const std::string text = message.Text();
    if (!message.AtEnd()) {
        Answered(message.Count(), code);
        if (code == RealtimeError::ValueChanged) return;  // Answered has sent the request again
    }
    if (state != ClientState::EnteringRoom) return Report([&](auto& listener) { listener.OnRefused(code, text); });
    failure = {code, text};
    GoBackToMaster();
}

void RealtimeClient::Session::GoBackToMaster() { Open(regionServer, ClientState::ConnectingToMaster); }

void RealtimeClient::Session::Enter(WireReader& message, double serverTime) {
    if (room) throw MalformedMessage("the room was entered already");
    auto entered = std::unique_ptr<Room>(new Room(*client));
    const int number = message.Int(1, protocol::mostPlayerNumbers);
    entered->host = message.Int(1, INT32_MAX);
    changes = message.Count();
    if (bestTrip > 1e6) clockOffset = serverTime - Time().RealNow();  // not measured yet
    entered->name = message.Text();
    const ValueTable properties = message.Table();

    room = std::move(entered);
    me->number = number;
    try {
        for (auto& player : std::exchange(present, {})) {
            WireReader record(player);
            record.Byte();
            Add(record);
        }
        if (!room->Find(number) || !room->Find(room->host)) throw MalformedMessage("players are missing");
    } catch (const MalformedMessage&) {
        CloseRoom();
        throw;
    }
    ValueTable late;  // own properties that were set after the request had been sent
    for (auto& [key, value] : luggage)
        if (const Value* known = me->properties.Find(key); !known || *known != value) late.Set(key, value);
    for (auto& [key, value] : me->properties)
        if (!luggage.Has(key)) late.Set(key, Value());
    for (auto& [key, value] : properties) Apply(room->properties, key, value);
    ReadServiceProperties(properties);
    state = ClientState::InRoom;
    sentAt = streamedAt = mayTell = 0;
    maySay = maySayAtFirst;
    lineCarries = std::numeric_limits<double>::infinity();
    if (!late.Empty()) me->SetProperties(late);

    // The server may lead a player who asks for a new room into one of the same kind that another has just made.
    const bool created = std::exchange(asked, Nothing) == Creating && number == 1;
    if (created) Report([](auto& listener) { listener.OnCreatedRoom(); });
    if (state == ClientState::InRoom) Report([](auto& listener) { listener.OnJoinedRoom(); });
}

Player& RealtimeClient::Session::Add(WireReader& message) {
    const int number = message.Int(1, INT32_MAX);
    if (room->Find(number)) throw MalformedMessage("a player entered twice");
    Player* player = me.get();
    if (number != me->number) player = players.emplace_back(new Player(*client)).get();
    player->number = number;
    player->userId = message.Text();
    player->properties = message.Table();
    player->household = number;
    player->formerNumbers.clear();
    if (!message.AtEnd()) {  // older servers send no more
        player->household = message.Int(1, INT32_MAX);
        player->formerNumbers.resize(message.Int(0, protocol::mostFormerNumbers));
        for (int& former : player->formerNumbers) former = message.Int(1, INT32_MAX);
    }
    room->players.push_back(player);
    return *player;
}

void RealtimeClient::Session::CloseRoom(DisconnectCause cause) {
    ForChats([=](auto& chat) { chat.Closed(cause); });
    queue.clear();
    present.clear();
    sharedProperties.clear();
    waiting.Clear();
    due.clear();
    placedViews.clear();
    for (auto& [player, things] : placed) std::erase_if(things, [](auto& thing) { return !thing.site; });
    std::erase_if(placed, [](auto& entry) { return entry.second.empty(); });
    lastView = 0;
    me->number = 0;
    if (!room) return;
    me->properties = luggage;
    oldRooms.push_back(std::move(room));
    for (auto& player : players) oldPlayers.push_back(std::move(player));
    players.clear();
    // Instantiated objects of the room stay on this device as plain objects; those of scenes keep their ids.
    for (auto& [id, ref] : std::map(views)) {
        NetworkView* view = ref.Get();
        if (!view) continue;
        view->creator = view->owner = view->controller = view->heardFrom = 0;
        view->askedFor = false;
        view->lastSent.clear();
        if (id >= protocol::viewsPerPlayer) view->SetId(0);
    }
}

void RealtimeClient::Session::PlayerLeft(WireReader& message) {
    const int number = message.Int(1, INT32_MAX), host = message.Int(1, INT32_MAX);
    Player* player = room->Find(number);
    if (!player || player == me.get() || host == number || !room->Find(host))
        throw MalformedMessage("a player cannot have left");
    std::erase(room->players, player);
    auto record = std::find_if(players.begin(), players.end(), [&](auto& each) { return each.get() == player; });
    oldPlayers.push_back(std::move(*record));
    players.erase(record);
    waiting.CountAsGone(number);
    SwitchHost(host);
    if (state == ClientState::InRoom) Report([&](auto& listener) { listener.OnPlayerLeft(*player); });
}

void RealtimeClient::Session::SwitchHost(int number) {
    if (room->host == number) return;
    Player* host = room->Find(number);
    if (!host) throw MalformedMessage("the new host is not here");
    room->host = number;
    Report([&](auto& listener) { listener.OnHostSwitched(*host); });
}

// --- Properties and events ---

bool RealtimeClient::Session::SetRoomProperties(const ValueTable& changes, const ValueTable& expected,
                                                uint64_t request) {
    if (state != ClientState::InRoom) return false;
    auto message = Start(ToRoom::RoomProperties);
    message.Write(changes);
    message.Write(expected);
    if (request) message.Count(request);
    if (message.bytes.size() > protocol::longestMessage) return false;
    Send(message);
    return true;
}

void RealtimeClient::Session::ReadServiceProperties(const ValueTable& changed) {
    auto read = [&](RoomKey key, auto& field) {
        if (const Value* value = changed.Find(uint8_t(key)))
            if (auto wanted = value->To<std::remove_cvref_t<decltype(field)>>()) field = std::move(*wanted);
        room->properties.Remove(uint8_t(key));
    };
    read(RoomKey::Capacity, room->capacity);
    read(RoomKey::Open, room->open);
    read(RoomKey::Visible, room->visible);
    read(RoomKey::LobbyKeys, room->lobbyKeys);
}

void RealtimeClient::Session::RoomProperties(WireReader& message) {
    const ValueTable changed = message.Table();
    for (auto& [key, value] : changed) Apply(room->properties, key, value);
    ReadServiceProperties(changed);
    if (!message.AtEnd()) Answered(message.Count(), 0);
    Report([&](auto& listener) { listener.OnRoomProperties(changed); });
}

bool Room::Change(const Value& key, std::function<Value(const Value& now)> change) {
    auto& session = *client.session;
    if (!client.InRoom()) return false;
    auto& shared = session.sharedProperties;
    auto property = std::find_if(shared.begin(), shared.end(), [&](auto& each) { return each.key == key; });
    if (property == shared.end()) property = shared.insert(property, {.key = key, .changes = {}});
    property->changes.push_back(std::move(change));
    if (!property->request) session.WriteChanges(*property);
    return true;
}

// Sends all waiting changes of the property at once, so that many take no longer than one.
void RealtimeClient::Session::WriteChanges(SharedProperty& property) {
    const Value* known = room->properties.Find(property.key);
    const Value before = known ? *known : Value();
    Value after = before;
    for (auto& change : property.changes) {
        try {
            after = change(after);
        } catch (...) {
            Log::Exception("a change of a room's property", std::current_exception());
        }
    }
    property.asked = property.changes.size();
    property.request = ++lastRequest;
    const bool isSent =
        after != before && SetRoomProperties({{property.key, after}}, {{property.key, before}}, property.request);
    if (!isSent) sharedProperties.remove_if([&](auto& each) { return &each == &property; });
}

void RealtimeClient::Session::Answered(uint64_t request, int refusal) {
    const auto property = std::find_if(sharedProperties.begin(), sharedProperties.end(),
                                       [&](auto& each) { return each.request == request; });
    if (property == sharedProperties.end()) return;
    if (refusal != RealtimeError::ValueChanged)
        property->changes.erase(property->changes.begin(), property->changes.begin() + long(property->asked));
    if (property->changes.empty())
        sharedProperties.erase(property);
    else
        WriteChanges(*property);
}

bool RealtimeClient::Session::SetPlayerProperties(Player& player, const ValueTable& changes,
                                                  const ValueTable& expected) {
    const bool inRoom = state == ClientState::InRoom, mine = &player == me.get();
    if (!mine && !(inRoom && client->IsHost() && room->Find(player.number))) return false;
    if (inRoom) {
        auto message = Start(ToRoom::PlayerProperties);
        message.Whole(player.number);
        message.Write(changes);
        message.Write(expected);
        if (message.bytes.size() > protocol::longestMessage) return false;
        Send(message);
    }
    if (!mine || !expected.Empty()) return inRoom;
    for (auto& [key, value] : changes) {
        Apply(player.properties, key, value);
        Apply(luggage, key, value);
        if (inRoom) unconfirmed.Set(key, unconfirmed.Get<int>(key) + 1);
    }
    return true;
}

void RealtimeClient::Session::PlayerProperties(WireReader& message) {
    Player* player = room->Find(message.Int(1, INT32_MAX));
    const int writer = message.Int(1, INT32_MAX);
    const ValueTable changed = message.Table();
    if (!player) return;
    for (auto& [key, value] : changed) {
        const int pending = player == me.get() ? unconfirmed.Get<int>(key) : 0;
        if (pending == 0)
            Apply(player->properties, key, value);
        else if (writer == me->number)
            unconfirmed.Set(key, pending - 1);
        // Otherwise our own newer value is on its way to the server and will replace this one.
    }
    Report([&](auto& listener) { listener.OnPlayerProperties(*player, changed); });
}

void RealtimeClient::Session::Event(WireReader& message, double serverTime) {
    RoomEvent event;
    event.code = message.Byte();
    event.sender = message.Int(1, INT32_MAX);
    event.serverTime = serverTime;
    event.data = message.Value();
    CallInfo info;
    info.fromHost = event.sender == room->host;
    const auto receivers = eventReceivers.find(event.code);
    if (receivers == eventReceivers.end()) return;
    const auto all = receivers->second;
    for (auto& each : *all) {
        if (!each.component || !each.component->IsActiveAndEnabled()) continue;
        const NetworkView* view = ViewOf(each.component->gameObject);
        info.fromOwner = view && view->Controller() == event.sender;
        info.fromCreator = view && view->Creator() == event.sender;
        if (!info.IsFrom(each.from)) continue;
        try {
            each.function(event);
        } catch (...) {
            Log::Exception(ShortTypeName(typeid(*each.component)), std::current_exception());
        }
        if (!client || state != ClientState::InRoom) return;
    }
}

void RealtimeClient::Session::Chat(WireReader& message) {
    const Player* sender = room->Find(message.Int(1, INT32_MAX));
    const std::string text = message.Text();
    if (sender) ForChats([&](auto& chat) { chat.Hear(*sender, text); });
}

void RealtimeClient::Session::AddReceivers(WireWriter& message, const Target& target) const {
    message.Byte(uint8_t(target.group) | (target.viaServer ? protocol::ViaServer : 0) |
                 (target.buffered ? protocol::Buffered : 0) | (target.latestOnly ? protocol::LatestOnly : 0));
    if (target.group == Target::Group::Listed) {
        message.Whole(int64_t(target.players.size()));
        for (int number : target.players) message.Whole(number);
    }
    if (target.latestOnly) message.Text(target.about);
}

}  // namespace engine
