#include "engine/net/BuildingSite.h"
#include "engine/net/RealtimeSession.h"

// Builds the objects that other players place, taking the players in turn. Messages for these objects wait until they
// are built.
namespace engine {

using protocol::FromRoom;

// --- Waiting messages ---

bool RealtimeClient::Session::IsAwaited(int id) const {
    if (const NetworkView* view = Find(id)) return view->buildingSites > 0;
    if (protocol::IsOfScene(id)) return true;
    const auto next = placedViews.upper_bound(id);
    return next != placedViews.begin() && id < std::prev(next)->first + std::prev(next)->second;
}

NetworkView* RealtimeClient::Session::FindFor(int id, int sender, const Connection::Message& message) {
    if (!IsAwaited(id)) return Find(id);
    waiting.Keep(id, sender, message);
    return nullptr;
}

// Reads the messages in the order in which they came, also those for different views.
void RealtimeClient::Session::Release() {
    std::set<std::pair<uint64_t, int>> next;
    auto add = [&](int view) {
        if (waiting.Has(view) && Find(view) && !IsAwaited(view)) next.emplace(waiting.First(view), view);
    };
    for (const int view : std::exchange(due, {})) add(view);
    while (!next.empty() && !IsWaiting() && state == ClientState::InRoom) {
        const int view = next.begin()->second;
        next.erase(next.begin());
        if (!waiting.Has(view) || !Find(view) || IsAwaited(view)) continue;
        ReadRoom(waiting.TakeFirst(view));
        add(view);
    }
    for (auto& [number, view] : next) due.insert(view);
}

// --- Building in turn ---

bool RealtimeClient::Session::MayBuild(int sender, int objects) {
    if (sender == me->number || isBuildingInTurn) return true;
    if (!placed.empty() || objectsLeft <= 0) return false;
    objectsLeft -= objects;
    return true;
}

void RealtimeClient::Session::BuildInTurn() {
    objectsLeft = client->objectsPerFrame;
    if (placed.empty() && queue.empty()) return;
    if (std::exchange(wasWaiting, false) || (client->isHidden && client->isHidden())) objectsLeft = INT32_MAX;
    while (client && !placed.empty() && objectsLeft > 0 && !IsWaiting()) {
        auto turn = placed.upper_bound(lastTurn);
        if (turn == placed.end()) turn = placed.begin();
        lastTurn = turn->first;
        const Placed next = std::move(turn->second.front());
        turn->second.pop_front();
        if (turn->second.empty()) placed.erase(turn);
        if (next.site) {
            objectsLeft -= next.objects;
            next.site->Finish();
        } else if (placedViews.contains(next.view)) {
            const auto message = waiting.Has(next.view) ? waiting.TakeFirst(next.view) : Connection::Message{{0}, 0};
            if (FromRoom(message.data[0]) != FromRoom::Instantiated) {
                ForgetPlaced(next.view);  // dropped, as too many messages were waiting
                continue;
            }
            placedViews.erase(next.view);
            objectsLeft -= next.objects;
            isBuildingInTurn = true;
            ReadRoom(message);
            isBuildingInTurn = false;
        }
    }
}

void RealtimeClient::Session::ForgetPlaced(int first) {
    const auto views = placedViews.find(first);
    if (views == placedViews.end()) return;
    const int end = first + views->second;
    placedViews.erase(views);
    for (int view = first; view < end; ++view) waiting.Forget(view);
}

BuildingSite::BuildingSite(NetworkView& view) : view(view) { ++view.buildingSites; }

BuildingSite::~BuildingSite() {
    if (!view || --view->buildingSites > 0) return;
    auto& session = *Realtime().session;
    // While the object was built, it may have been moved out of others. Without its new place, other devices would
    // first show it inside of these.
    if (session.state == ClientState::InRoom && view->IsMine() && session.mayTell > 0)
        session.Tell(*view, Time().RealNow());
    if (session.waiting.Has(view->Id())) session.due.insert(view->Id());
}

Task<> BuildingSite::Turn(int objects) const {
    const TaskSource<> turn;
    auto& session = *Realtime().session;
    if (!view || session.state != ClientState::InRoom || session.MayBuild(view->Creator(), objects))
        turn.Finish();
    else
        session.placed[view->Creator()].push_back({view->Id(), objects, turn});
    return turn.GetTask();
}

bool BuildingSite::IsPlanned(int view) {
    const auto& session = *Realtime().session;
    return !protocol::IsOfScene(view) && !session.Find(view) && session.IsAwaited(view);
}

int ObjectsIn(const GameObject& root) {
    int count = 0;
    root.VisitTree(true, [&](const GameObject&) { return ++count > 0; });
    return count;
}

}  // namespace engine
