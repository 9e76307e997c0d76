#include "engine/base/Utf8.h"
#include "engine/net/BuildingSite.h"
#include "engine/net/RealtimeSession.h"

namespace engine {

using protocol::FromRoom;
using protocol::IsOfScene;
using protocol::ToRoom;

namespace {

constexpr size_t frameBytes = 3;  // in front of a message: its length

std::vector<NetworkView*> ViewsIn(const GameObject& object) {
    return object.GetComponentsInChildren<NetworkView>(true);
}

// Whether the arguments have few enough values: the other devices refuse a call with more.
bool FitCall(const ValueList& args) {
    WireWriter written;
    written.Write(args);
    WireReader reader(written.bytes);
    reader.AllowValues(protocol::mostCallValues);
    try {
        reader.SkipList();
        return true;
    } catch (const MalformedMessage&) {
        return false;
    }
}

bool IsFinite(const Pose& pose) {
    return Value(pose.position).To<Vector3>().has_value() && Value(pose.rotation).To<Quaternion>().has_value();
}

}  // namespace

// --- Views ---

void RealtimeClient::Session::Register(NetworkView& view) {
    Ref<NetworkView>& known = views[view.id];
    if (known && known != &view && !known->IsDestroying() && twins.insert(view.id).second)
        Log::Error("two network views have the id " + std::to_string(view.id) + ": " + known->Name() + " and " +
                   view.Name() + ". Messages reach only the second one");
    known = view;
    if (waiting.Has(view.id)) due.insert(view.id);
}

void RealtimeClient::Session::Unregister(NetworkView& view) {
    auto entry = views.find(view.id);
    if (entry != views.end() && entry->second == &view) views.erase(entry);
    if (!IsOfScene(view.id)) waiting.Forget(view.id);  // messages that still wait for it
}

// Inactive objects have not woken, yet messages have to reach them.
void RealtimeClient::Session::RegisterLoaded() {
    for (NetworkView* view : World::Current().FindAll<NetworkView>(true))
        if (view->id && Find(view->id) != view) Register(*view);
}

NetworkView* RealtimeClient::Session::Find(int id) const {
    auto view = views.find(id);
    return view != views.end() ? view->second.Get() : nullptr;
}

NetworkView* RealtimeClient::FindView(int id) const { return session->Find(id); }

std::vector<NetworkView*> RealtimeClient::Views() const {
    std::vector<NetworkView*> found;
    for (auto& [id, view] : session->views)
        if (view) found.push_back(view.Get());
    return found;
}

// --- Objects come and go ---

GameObject* RealtimeClient::Instantiate(std::string_view templateName, Vector3 position, Quaternion rotation,
                                        const ValueList& data) {
    return session->Instantiate(templateName, {position, rotation}, data, false);
}

GameObject* RealtimeClient::InstantiateForRoom(std::string_view templateName, Vector3 position, Quaternion rotation,
                                               const ValueList& data) {
    return session->Instantiate(templateName, {position, rotation}, data, true);
}

// Returns the first of so many free view ids in a row, or 0. Ids of destroyed objects are used again after all others,
// as every bullet of a long fight takes one.
int RealtimeClient::Session::FindFreeViews(int together) {
    const int before = me->number * protocol::viewsPerPlayer;
    for (int tried = 0, free = 0; tried < 2 * protocol::viewsPerPlayer; ++tried) {
        if (++lastView >= protocol::viewsPerPlayer) lastView = 1, free = 0;
        free = views.contains(before + lastView) ? 0 : free + 1;
        if (free == together) return before + lastView - together + 1;
    }
    return 0;
}

GameObject* RealtimeClient::Session::Instantiate(std::string_view templateName, const Pose& pose, const ValueList& data,
                                                 bool forRoom) {
    const std::string name(templateName);
    if (state != ClientState::InRoom) {
        Log::Error("only in a room can " + name + " be instantiated for all");
        return nullptr;
    }
    const GameObject* original = client->findTemplate ? client->findTemplate(templateName) : nullptr;
    const int together = original ? int(ViewsIn(*original).size()) : 0;
    if (together == 0 || together > protocol::viewsPerObject) {
        Log::Error("there is no template " + name + " with a network view, or it has too many");
        return nullptr;
    }
    const int first = IsFinite(pose) ? FindFreeViews(together) : 0;
    if (!first) {
        Log::Error(name +
                   " cannot be instantiated: " + (IsFinite(pose) ? "too many objects" : "the pose is not finite"));
        return nullptr;
    }
    auto message = Start(ToRoom::Instantiate);
    message.Whole(first);
    message.Whole(together);
    const bool isFixed = ViewsIn(*original).front()->isFixed;
    message.Byte(uint8_t((forRoom ? protocol::ForRoom : 0) | (isFixed ? protocol::Fixed : 0)));
    message.Text(name);
    message.Write(Value(pose.position));
    message.Write(Value(pose.rotation));
    message.Write(data);
    if (message.bytes.size() > protocol::longestMessage) {
        Log::Error("the data of " + name + " is too long");
        return nullptr;
    }
    Send(message);
    return Build(*original, pose, data, first, together, me->number, forRoom ? 0 : me->number);
}

void RealtimeClient::Session::Instantiated(const Connection::Message& whole, WireReader& message) {
    const int creator = message.Int(1, INT32_MAX);
    const int first = message.Int(protocol::viewsPerPlayer, INT32_MAX);
    const int together = message.Int(1, protocol::viewsPerPlayer);
    const bool forRoom = message.Byte() & protocol::ForRoom;
    const std::string name = message.Text(protocol::longestName);
    const GameObject* original = client->findTemplate ? client->findTemplate(name) : nullptr;
    if (!original) return Log::Error("there is no template " + OneLine(name) + ", which another player instantiated");
    const int objects = ObjectsIn(*original);
    if (!MayBuild(creator, objects)) {
        waiting.Keep(first, creator, whole);
        placed[creator].push_back({first, objects, {}});
        placedViews[first] = together;
        return;
    }
    const auto position = message.Value().To<Vector3>();
    const auto rotation = message.Value().To<Quaternion>();
    const ValueList data = message.List();
    if (!position || !rotation) throw MalformedMessage("an object came without a pose");
    Build(*original, {*position, *rotation}, data, first, together, creator, forRoom ? 0 : creator);
}

GameObject* RealtimeClient::Session::Build(const GameObject& original, const Pose& pose, const ValueList& data,
                                           int first, int together, int creator, int owner) {
    GameObject& object = engine::Instantiate(original, nullptr, &pose, [&](GameObject& copy) {
        int id = first;
        for (NetworkView* view : ViewsIn(copy)) {
            if (id == first + together) break;  // the sender's template has fewer
            view->creator = creator;
            view->owner = owner;
            view->data = data;
            view->instance = copy;
            view->SetId(id++);
        }
    });
    const Ref<GameObject> alive = object;
    NetworkView* view = Find(first);
    for (auto* part : object.GetComponentsInChildren<NetworkInstantiated>(true)) {
        if (!alive || !view) break;
        try {
            part->OnNetworkInstantiated(*view);
        } catch (...) {
            Log::Exception(ShortTypeName(typeid(*part)), std::current_exception());
        }
    }
    return alive.Get();
}

bool RealtimeClient::DestroyForAll(GameObject& object) {
    std::vector<int> ids;
    for (NetworkView* view : ViewsIn(object))
        if (view->id) ids.push_back(view->id);
    if (InRoom() && !ids.empty()) {
        if (!IsHost() && !FindView(ids.front())->IsMine()) {
            Log::Error(object.name + " can be destroyed for all only by its controller or the host");
            return false;
        }
        auto message = Start(ToRoom::Destroy);
        message.Count(session->changes);
        message.Whole(int64_t(ids.size()));
        for (int id : ids) message.Whole(id);
        session->Send(message);
    }
    Destroy(object);
    return true;
}

void RealtimeClient::Session::Destroyed(const Connection::Message& whole, WireReader& message) {
    for (int left = message.Int(1, protocol::longestMessage); left > 0; --left) {
        const int id = message.Int(1, INT32_MAX);
        if (NetworkView* view = Find(id)) {
            Destroy(view->instance ? view->instance.Get() : &view->gameObject);
        } else if (placedViews.contains(id)) {
            ForgetPlaced(id);
        } else if (IsOfScene(id)) {
            WireWriter single;
            single.Byte(uint8_t(FromRoom::Destroyed));
            single.Whole(1);
            single.Whole(id);
            FindFor(id, 0, {single.bytes, whole.serverTime});
        }
    }
}

bool RealtimeClient::DestroyObjectsOf(int player) {
    if (!InRoom() || player <= 0 || (!IsHost() && player != Me().Number())) return false;
    auto message = Start(ToRoom::DestroyOf);
    message.Whole(player);
    session->Send(message);
    session->DestroyedOf(player);
    return true;
}

void RealtimeClient::Session::DestroyedOf(int player) {
    for (auto& [first, together] : std::map(placedViews))
        if (first / protocol::viewsPerPlayer == player) ForgetPlaced(first);
    for (NetworkView* view : client->Views())
        if (view->creator == player) Destroy(view->instance ? view->instance.Get() : &view->gameObject);
}

// --- Ownership ---

void RealtimeClient::Session::Owned(const Connection::Message& whole, WireReader& message) {
    const int id = message.Int(1, INT32_MAX), owner = message.Int(0, INT32_MAX);
    const int before = message.Int(0, INT32_MAX), asker = message.Int(1, INT32_MAX);
    changes = std::max(changes, message.Count());
    NetworkView* view = Find(id);  // also while it is being built
    if (!view) view = FindFor(id, asker, whole);
    if (!view) return;
    Player* taker = room->Find(asker);
    if (view->IsMine() && owner != me->number && taker && taker != me.get())
        Report([&](auto& listener) { listener.OnOwnershipAsked(*view, *taker); });
    view->owner = owner;
    view->controller = 0;
    if (owner == me->number || asker == me->number) view->askedFor = false;
    view->lastSent.clear();
    Report([&](auto& listener) { listener.OnOwnershipPassed(*view, before); });
}

// --- Calls ---

bool RealtimeClient::ForgetMyStoredCalls() {
    if (!InRoom()) return false;
    session->Send(Start(ToRoom::ForgetCalls));
    return true;
}

bool RealtimeClient::Session::Call(NetworkView& view, std::string_view method, const Target& target,
                                   const ValueList& args) {
    const bool online = state == ClientState::InRoom && view.id;
    const bool toAll = target.group == Target::Group::All;
    if (!online && !toAll) return false;
    CallInfo info;
    if (online) {
        auto message = Start(ToRoom::Call);
        AddReceivers(message, target);
        message.Count(changes);
        message.Whole(view.id);
        message.Text(method);
        message.Write(args);
        if (message.bytes.size() > protocol::longestMessage ||
            (message.bytes.size() > size_t(protocol::mostCallValues) && !FitCall(args))) {
            Log::Error("the arguments of " + std::string(method) + " are too long");
            return false;
        }
        Send(message);
        if (!toAll || target.viaServer) return true;
        info = {me->number, client->IsHost(), view.IsMine(), false, client->ServerTime(), view.creator == me->number};
    }
    Run(view, method, args, info, false);
    return true;
}

void RealtimeClient::Session::Called(const Connection::Message& whole, WireReader& message) {
    const uint8_t flags = message.Byte();
    CallInfo info;
    info.fromHost = flags & protocol::FromHost;
    info.fromOwner = flags & protocol::FromOwner;
    info.replayed = flags & protocol::Replayed;
    info.serverTime = info.replayed ? message.Double() : whole.serverTime;
    const int id = message.Int(1, INT32_MAX);
    info.sender = message.Int(1, INT32_MAX);
    const std::string method = message.Text();
    message.AllowValues(protocol::mostCallValues);
    const ValueList args = message.List();
    if (NetworkView* view = FindFor(id, info.sender, whole)) {
        info.fromCreator = view->creator == info.sender;
        Run(*view, method, args, info, info.sender != me->number);
    } else if (!IsAwaited(id))
        Log::Warning("a call of " + OneLine(method) + " is for an object that is not here");
}

void RealtimeClient::Session::Run(NetworkView& view, std::string_view method, const ValueList& args,
                                  const CallInfo& info, bool fromPeer) {
    auto ask = [&](const GameObject& object) {
        bool listed = false;
        for (size_t i = 0; i < object.Components().size(); ++i) {
            Component& component = *object.Components()[i];
            const MethodTable& methods = component.Type().methods;
            if (!methods.Has(method)) continue;
            listed = true;
            CallResult result = CallResult::Called;
            try {
                result = fromPeer ? methods.CallFromPeer(component, method, args, info)
                                  : methods.Call(component, method, args, info);
            } catch (...) {
                Log::Exception(component.Type().name, std::current_exception());
            }
            if (result == CallResult::Called) continue;
            Log::Warning(component.Type().name + "::" + std::string(method) + " was not called for player " +
                         std::to_string(info.sender) +
                         (result == CallResult::NotAllowed ? ": he may not" : ": the arguments do not fit"));
        }
        return listed;
    };
    if (ask(view.gameObject)) return;
    std::vector<Ref<GameObject>> below;
    view.gameObject.VisitTree(true, [&](const GameObject& object) {
        if (&object != &view.gameObject) below.emplace_back(const_cast<GameObject&>(object));
        return true;
    });
    bool listed = false;
    for (auto& object : below)
        if (object) listed |= ask(*object);
    if (!listed) Log::Warning(view.Name() + " has no method " + OneLine(method) + " to be called over the network");
}

// --- Streams ---

bool RealtimeClient::MaySayMore() const { return !InRoom() || session->mayTell > double(session->saidBytes); }

// Streams the player's own avatar first, then the objects whose state was sent longest ago, as far as the server's
// limit allows after all calls. So a newcomer hears of all objects soon, and the client never sends too much.
void RealtimeClient::Session::SendStreams() {
    const double now = Time().RealNow();
    const double perTurn = maySay / std::max(1, client->streamRate);
    mayTell = std::clamp(mayTell + perTurn - double(std::exchange(saidBytes, 0)), -maySay, 2 * perTurn);
    if (room->PlayerCount() < 2) return;
    std::vector<NetworkView*> own;
    for (auto& [id, ref] : views) {
        NetworkView* view = ref.Get();
        // Objects of a scene may be inactive on this device only, such as a room that is far away.
        if (view && view->streaming && !view->observed.empty() && view->IsMine() &&
            (IsOfScene(id) || view->gameObject.ActiveInHierarchy()))
            own.push_back(view);
    }
    auto comesFirst = [this](const NetworkView* view) { return view->isFixed && view->creator == me->number; };
    std::stable_sort(own.begin(), own.end(), [&](auto* a, auto* b) {
        return std::pair(!comesFirst(a), a->toldAt) < std::pair(!comesFirst(b), b->toldAt);
    });
    if (connection->IsBehind()) mayTell = std::min(mayTell, 0.0);  // more would only make calls wait
    for (NetworkView* view : own)
        if (mayTell > 0 || comesFirst(view)) Tell(*view, now);
    saidBytes = 0;
}

void RealtimeClient::Session::Tell(NetworkView& view, double now) {
    WireWriter state;
    NetworkStream stream(&state, nullptr, me->number, client->ServerTime());
    for (auto& part : view.observed)
        if (part) stream.Pass(*part);
    // While the state changes, it is sent unreliably: a lost message is soon replaced and must not hold up the others.
    // The first and the last state are sent reliably.
    const bool stays = state.bytes == view.lastSent;
    if (state.bytes.empty() || (stays && view.isSettled)) return;
    view.isSettled = stays || view.lastSent.empty();
    auto message = Start(ToRoom::Stream);
    message.Double(stream.SentTime());
    message.Whole(view.id);
    message.Raw(state.bytes);
    if (message.bytes.size() > protocol::longestMessage)
        return Log::Error("the state of " + view.Name() + " is too long to be streamed");
    Send(message, view.isSettled);
    mayTell -= double(message.bytes.size() + frameBytes);
    view.lastSent = std::move(state.bytes);
    view.toldAt = now;
}

void RealtimeClient::Session::ReadStream(const Connection::Message& whole, WireReader& message) {
    const int sender = message.Int(1, INT32_MAX);
    const double sentTime = message.Double();
    const int id = message.Int(1, INT32_MAX);
    constexpr double apart = 60;  // seconds; the clocks of honest devices differ by less
    if (!(sentTime > -apart && sentTime < whole.serverTime + apart)) throw MalformedMessage("a time is wrong");
    if (IsAwaited(id)) return waiting.KeepState(id, sender, whole, sentTime);
    NetworkView* view = Find(id);
    if (!view || !view->streaming || view->IsMine() || view->Controller() != sender) return;
    // A newer state has overtaken this one. Times from different senders can't be compared, as their clocks differ.
    if (std::exchange(view->heardFrom, sender) == sender && sentTime < view->heardSent) return;
    view->heardSent = sentTime;
    NetworkStream stream(nullptr, &message, sender, sentTime);
    for (auto part : std::vector(view->observed))
        if (part) stream.Pass(*part);
}

}  // namespace engine
