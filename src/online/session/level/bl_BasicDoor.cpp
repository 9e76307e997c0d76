#include "online/session/level/bl_BasicDoor.h"

#include <algorithm>

#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/math/Curve.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetPlayer.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_InputData.h"
#include "online/session/bl_RealtimeNetwork.h"
#include "online/session/hud/bl_InputInteractionIndicator.h"

namespace game::TarnwickOnline {

using State = bl_BasicDoor::State;

// --- This device's player ---

void bl_BasicDoor::OnRayDetectedByPlayer() {
    if (const auto prompt = bl_InputInteractionIndicator::Instance())
        prompt->ShowIndication(bl_InputData::Instance().GetButtonName("Interact"),
                               state == State::Close ? "Open door" : "Close door",
                               [self = Ref(*this)] { self->SwithState(); });
}

void bl_BasicDoor::OnUnDetectedByPlayer() {
    const auto prompt = bl_InputInteractionIndicator::Instance();
    if (!prompt) return;
    prompt->SetActiveIfSame(false, "Open door");
    prompt->SetActiveIfSame(false, "Close door");
}

void bl_BasicDoor::SwithState() {
    if (const auto doors = bl_DoorManager::Instance())
        doors->SentDoorStateToAll(*this, state == State::Close ? GetOpenDirection() : State::Close);
}

State bl_BasicDoor::GetOpenDirection() const {
    auto* player = LocalPlayer::Instance();
    if (!player) return State::Close;
    const float along = Vector3::Dot(player->TargetTransform().Forward(), transform.Forward());
    return along > 0.1f ? State::OpenToOutside : State::OpenToInside;
}

// --- On all devices ---

Quaternion bl_BasicDoor::Turn() const {
    const Vector3 angles = state == State::Close           ? CloseRotation
                           : state == State::OpenToOutside ? OpenOutsideRotation
                                                           : OpenInsideRotation;
    return Quaternion::Euler(angles.x, angles.y, angles.z);
}

void bl_BasicDoor::SetDoorState(State newState) {
    if (!gameObject.ActiveInHierarchy()) return SetDoorStateInstantly(newState);
    state = newState;
    // The prompt offers the opposite from now on.
    if (const auto ray = bl_CameraRay::Instance(); ray && ray->Sees(*this)) OnRayDetectedByPlayer();
    if (const AudioClipRef& sound = state == State::Close ? CloseSound : OpenSound)
        AudioSource::PlayAt(sound, doorPivot->Position());
    motion.Stop();
    motion = StartRoutine(DoTransition());
}

void bl_BasicDoor::SetDoorStateInstantly(State newState) {
    motion.Stop();
    state = newState;
    doorPivot->SetLocalRotation(Turn());
}

Routine bl_BasicDoor::DoTransition() {
    static const Curve easing = Curve::EaseInOut(0, 0, 1, 1);
    const Quaternion origin = doorPivot->LocalRotation(), target = Turn();
    for (float progress = 0; progress < 1;) {
        progress = std::min(progress + Time().Delta() / TransitionDuration, 1.0f);
        doorPivot->SetLocalRotation(Quaternion::Slerp(origin, target, easing(progress)));
        co_await NextFrame();
    }
}

// --- All doors ---

enum Command { Snapshot, Switch };

void bl_DoorManager::Wake() {
    Realtime().Receive(PropertiesKeys::DoorSystem, Caller::Anybody, *this, &bl_DoorManager::OnEvent);
}

void bl_DoorManager::SentDoorStateToAll(const bl_BasicDoor& door, State state) {
    const auto place = std::ranges::find(allDoors, &door, [](const auto& each) { return each.Get(); });
    if (place == allDoors.end()) return Log::Warning("This door is not listed in bl_DoorManager -> All Doors.");
    bl_RealtimeNetwork::SendDataOverNetwork(
        PropertiesKeys::DoorSystem, {{"cmd", int(Switch)}, {"id", int(place - allDoors.begin())}, {"state", state}});
}

static bool IsState(int number) { return number >= int(State::Close) && number <= int(State::OpenToInside); }

void bl_DoorManager::OnEvent(const RoomEvent& event) {
    const Room* room = Realtime().CurrentRoom();
    const Player* sender = room ? room->Find(event.sender) : nullptr;
    const auto data = event.data.To<ValueTable>();
    if (!sender || !data) return;
    if (const int command = data->Get("cmd", -1); command == Snapshot && sender->IsHost())
        return PrepareAllDoors(data->Get<std::string>("data"));
    else if (command != Switch)
        return;
    constexpr float reach = 8;  // metres: the player's copy here may lag behind
    const int id = data->Get("id", -1), state = data->Get("state", -1);
    const NetPlayer* body = NetPlayer::Of(event.sender);
    if (id < 0 || id >= int(allDoors.size()) || !IsState(state) || !body || !allDoors[size_t(id)]) return;
    bl_BasicDoor& door = *allDoors[size_t(id)];
    if (Vector3::Distance(body->transform.Position(), door.transform.Position()) < reach)
        door.SetDoorState(State(state));
}

void bl_DoorManager::PrepareAllDoors(const std::string& states) {
    for (size_t i = 0; i < allDoors.size() && 2 * i < states.size(); ++i)
        if (const int state = states[2 * i] - '0'; IsState(state) && allDoors[i])
            allDoors[i]->SetDoorStateInstantly(State(state));
}

void bl_DoorManager::OnPlayerEntered(Player& newcomer) {
    if (!Realtime().IsHost()) return;
    std::string states;
    for (const auto& door : allDoors) states += std::to_string(int(door ? door->DoorState() : State::Close)) + "|";
    bl_RealtimeNetwork::SendDataOverNetworkToPlayer(PropertiesKeys::DoorSystem,
                                                    {{"cmd", int(Snapshot)}, {"data", states}}, newcomer);
}

}  // namespace game::TarnwickOnline
