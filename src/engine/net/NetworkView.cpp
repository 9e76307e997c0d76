#include "engine/net/NetworkView.h"

#include "engine/net/RealtimeSession.h"

namespace engine {

namespace {

void Collect(const GameObject& object, std::vector<Ref<Streamed>>& found) {
    for (Streamed* part : object.GetComponents<Streamed>()) found.emplace_back(part);
    for (Transform* child : object.GetTransform().Children())
        if (!child->gameObject.GetComponent<NetworkView>()) Collect(child->gameObject, found);
}

}  // namespace

NetworkView::NetworkView(const NetworkView& original)
    : Component(original), isFixed(original.isFixed), streaming(original.streaming), observed(original.observed) {}

void NetworkView::Wake() {
    if (observed.empty()) Collect(gameObject, observed);
    if (id) Realtime().session->Register(*this);
}

void NetworkView::OnDestroy() { Realtime().session->Unregister(*this); }

void NetworkView::SetId(int newId) {
    auto& session = *Realtime().session;
    session.Unregister(*this);
    id = newId;
    if (id) session.Register(*this);
}

int NetworkView::Controller() const {
    const Room* room = Realtime().CurrentRoom();
    for (const int number : {controller, owner})
        if (number && (!room || room->Find(number))) return number;
    return room ? room->Host().Number() : 0;
}

bool NetworkView::IsMine() const { return !id || !Realtime().InRoom() || Controller() == Realtime().Me().Number(); }

bool NetworkView::TakeOwnership() { return PassTo(Realtime().Me()); }

bool NetworkView::PassTo(const Player& player) {
    auto& client = Realtime();
    if (!id || !client.InRoom()) return false;
    WireWriter message;
    message.Byte(uint8_t(protocol::ToRoom::Own));
    message.Whole(id);
    message.Whole(player.Number());
    client.session->Send(message);
    askedFor |= &player == &client.Me();
    return true;
}

bool NetworkView::Lock(bool on) {
    auto& client = Realtime();
    if (!id || !client.InRoom()) return false;
    WireWriter message;
    message.Byte(uint8_t(protocol::ToRoom::Lock));
    message.Whole(id);
    message.Byte(on);
    client.session->Send(message);
    return true;
}

void NetworkView::SetOwnerHere(int player) {
    owner = player;
    TellServer();
}

void NetworkView::SetControllerHere(int player) {
    controller = player;
    TellServer();
}

void NetworkView::TellServer() const {
    auto& client = Realtime();
    if (!id || !client.IsHost() || !client.InRoom()) return;
    WireWriter message;
    message.Byte(uint8_t(protocol::ToRoom::NoteOwner));
    for (int number : {id, owner, controller}) message.Whole(number);
    client.session->Send(message);
}

bool NetworkView::CallWith(std::string_view method, const Target& target, const ValueList& args) {
    return Realtime().session->Call(*this, method, target, args);
}

NetworkView* ViewOf(const GameObject& object) { return object.GetComponentInParent<NetworkView>(true); }

NetworkView& NetworkComponent::View() const {
    if (NetworkView* view = ViewOf(gameObject)) return *view;
    throw MissingObject(typeid(NetworkView));
}

Target::Target(const Player& player) : group(Group::Listed), players{player.Number()} {}

}  // namespace engine
