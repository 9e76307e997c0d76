#include "vehicles/VehicleSeats.h"

#include <algorithm>

#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/LoggerHelper.h"
#include "core/ModeRules.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/base/World.h"
#include "engine/net/NetworkView.h"
#include "engine/net/Player.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetPlayer.h"
#include "player/SeatOfPlayer.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/IVehicle.h"

namespace game::TarnwickOnline {

using SkinManagement::LoadCharacterSkin;

namespace {

const VehicleSeats::SeatPreset* FirstOf(const std::vector<VehicleSeats::SeatPreset>& seats, auto condition) {
    const auto found = std::ranges::find_if(seats, condition);
    return found == seats.end() ? nullptr : &*found;
}

// The avatar of this player; null once it is gone.
const NetworkView* AvatarOf(int playerId) {
    const NetworkView* view = playerId > 0 ? Realtime().FindView(playerId) : nullptr;
    return view && view->GetComponent<NetPlayer>() ? view : nullptr;
}

// Keeps the hidden avatars at the door of the vehicle, where players get out. Enemies look for them there, and the
// other players see them appear there. An avatar that appeared in its seat would push the vehicle over on its way out.
Routine TakeBodiesAlong(const VehicleSeats& seats) {
    while (true) {
        co_await NextFrame();
        for (const int player : seats.GetPlayersOnSeat()) {
            const NetworkView* avatar = AvatarOf(player);
            if (!avatar || avatar->gameObject.ActiveSelf()) continue;
            const auto* door = seats.GetComponentInChildren<CarEnterTrigger>(true);
            const bool hasExit = door && door->ExitPosition;
            avatar->transform.SetPosition((hasExit ? *door->ExitPosition : seats.transform).Position());
        }
    }
}

}  // namespace

MethodTable VehicleSeats::Methods() {
    return Component::Methods().With({{"TakeSeat", &VehicleSeats::TakeOwnSeat, Caller::Anybody},
                                      {"LeaveSeat", &VehicleSeats::LeaveOwnSeat, Caller::Anybody},
                                      {"LeaveSeatByActorNr", &VehicleSeats::FreeSeatOfLeaver, Caller::Host}});
}

void VehicleSeats::Wake() {
    if (!ModeRules::Current().HasGunSeats())
        std::erase_if(_seats, [](const SeatPreset& seat) { return seat.Type == SeatType::Rifleman; });
}

const VehicleSeats::SeatPreset* VehicleSeats::GetLastSeat() const { return FirstOf(_seats, &SeatPreset::Available); }

const VehicleSeats::SeatPreset* VehicleSeats::GetPlayerSeat(int playerId) const {
    return FirstOf(_seats, [&](const SeatPreset& seat) { return seat.PlayerId == playerId; });
}

const VehicleSeats::SeatPreset* VehicleSeats::IsThisSeatIsFree(SeatType type) const {
    return FirstOf(_seats, [&](const SeatPreset& seat) { return seat.Type == type && seat.PlayerId < 0; });
}

const VehicleSeats::SeatPreset* VehicleSeats::SeatOf(int actorNr) const {
    return FirstOf(_seats, [&](const SeatPreset& seat) { return seat.PlayerId >= 0 && seat.ActorNr == actorNr; });
}

std::vector<int> VehicleSeats::GetPlayersOnSeat() const {
    std::vector<int> players;
    for (const SeatPreset& seat : _seats)
        if (seat.PlayerId >= 0) players.push_back(seat.PlayerId);
    return players;
}

void VehicleSeats::AddSeat(GameObject* seatView, double since) {
    auto seat = std::ranges::find_if(_seats, &SeatPreset::awaited);
    const SeatPreset& own = _seats.front();
    if (_replaceSeat && std::ranges::count(_seats, false, &SeatPreset::awaited) == 1 &&
        (own.PlayerId < 0 || own.Since > since)) {
        replaced = {.Type = own.Type, .View = own.View};
        if (own.View) own.View->SetActive(false);
        seat = _seats.begin();
    }
    _replaceSeat = false;
    if (seat == _seats.end()) seat = _seats.insert(seat, {.Type = SeatType::Passenger});
    seat->View = Ref<GameObject>(seatView);
    seat->awaited = false;
    if (seat->PlayerId >= 0) Show(*seat);
}

void VehicleSeats::RemoveSeatOf(const GameObject& part) {
    const auto seat = std::ranges::find_if(_seats, [&](const SeatPreset& each) {
        return each.View && each.View->GetTransform().IsChildOf(part.GetTransform());
    });
    if (seat == _seats.end()) return;
    const int player = seat->PlayerId;
    LeaveSeat(player);
    _seats.erase(seat);
    if (_seats.empty()) {
        _seats.push_back(replaced);
        _replaceSeat = true;
    }
    _seats.front().Type = SeatType::Driver;
    ViewController* view = ViewController::Instance();
    if (view && player >= 0 && player == SeatOfPlayer::Id()) view->ActivateCharacter(false);
}

// Shows the figure in the seat, with the skin and the colours of the player's avatar.
void VehicleSeats::Show(const SeatPreset& seat) {
    if (!seat.View) return;
    seat.View->SetActive(true);
    auto* skin = seat.View->GetComponentInChildren<LoadCharacterSkin>(true);
    if (!skin || seat.Skin < 0) return;
    const NetworkView* avatar = Realtime().FindView(seat.PlayerId);
    if (const auto* figure = avatar ? avatar->GetComponentInChildren<LoadCharacterSkin>(true) : nullptr)
        skin->ownColors = figure->ownColors;
    skin->SetSkin(seat.Skin, 0);
}

// Hides the figure of a player who has left the seat. A computer driver takes its place again.
void VehicleSeats::Hide(const SeatPreset& seat) const {
    const auto* car = GetComponent<Trundor::CarController>();
    const bool drivesOn = car && car->HasComputerDriver() && seat.Type == SeatType::Driver;
    seat.View->SetActive(drivesOn);
    auto* skin = drivesOn ? seat.View->GetComponentInChildren<LoadCharacterSkin>(true) : nullptr;
    if (!skin) return;
    skin->ownColors.clear();
    skin->SetSkin(0, 0);
}

void VehicleSeats::TakeSeat(int playerId, int skinNum, int actorNr, double since) {
    const auto seat = std::ranges::find_if(_seats, &SeatPreset::Available);
    if (playerId < 0) return;
    if (seat != _seats.end()) {
        seat->PlayerId = playerId;
        seat->ActorNr = actorNr;
        seat->Skin = skinNum;
        seat->Since = since;
        Show(*seat);
    }
    OnAnswer(playerId);
}

void VehicleSeats::TakeOwnSeat(int playerId, int skinNum, int actorNr, const CallInfo& info) {
    const NetworkView* avatar = Realtime().FindView(playerId);
    if (actorNr != info.sender || (avatar && avatar->Owner() != actorNr)) return;
    if (SeatOf(actorNr)) return;
    // Frees the player's seats in other vehicles. Players who join later get the calls vehicle by vehicle: see
    // LeaveOutdatedSeats.
    if (!info.replayed)
        for (auto* others : FindComponents<VehicleSeats>()) others->LeaveSeatByActorNr(actorNr);
    auto* vehicle = GetComponent<IVehicle>();
    // Players who join later get this call before the parts with the seats are built.
    if (info.replayed && vehicle && vehicle->isPlatform && !IsAnySeatAvailable())
        _seats.push_back({.Type = SeatType::Passenger, .awaited = true});
    TakeSeat(playerId, skinNum, actorNr, info.serverTime);
    // Players who join later learn from the seat that somebody drives: of the calls of SetPlayerIn only the last one is
    // kept, and it may be about another player.
    const SeatPreset* seat = info.replayed ? SeatOf(actorNr) : nullptr;
    if (vehicle && seat && seat->Type == SeatType::Driver) vehicle->SetPlayerIn(true);
}

void VehicleSeats::LeaveOwnSeat(int playerId, const CallInfo& info) {
    const SeatPreset* seat = GetPlayerSeat(playerId);
    const bool clears = !AvatarOf(playerId) && (info.fromOwner || info.fromHost);
    if (seat && (seat->ActorNr == info.sender || clears)) LeaveSeat(playerId);
}

void VehicleSeats::Clear(auto condition) {
    const auto seat =
        std::ranges::find_if(_seats, [&](const SeatPreset& each) { return each.PlayerId >= 0 && condition(each); });
    if (seat == _seats.end()) return;
    seat->PlayerId = seat->ActorNr = -1;
    if (seat->View) Hide(*seat);
    // A player who has lost his connection can no longer tell the others that he has left the vehicle.
    auto* vehicle = seat->Type == SeatType::Driver ? GetComponent<IVehicle>() : nullptr;
    if (vehicle && vehicle->playerIn) vehicle->SetPlayerIn(false);
    while (_seats.back().awaited && _seats.back().PlayerId < 0) _seats.pop_back();
}

void VehicleSeats::LeaveSeat(int playerId) {
    Clear([&](const SeatPreset& seat) { return seat.PlayerId == playerId; });
}

void VehicleSeats::LeaveSeatByActorNr(int actorNr) {
    if (actorNr >= 0) Clear([&](const SeatPreset& seat) { return seat.ActorNr == actorNr; });
}

// Frees the seat of a player who has left the room. Players who are still there free their seats themselves.
void VehicleSeats::FreeSeatOfLeaver(int actorNr) {
    const Room* room = Realtime().CurrentRoom();
    if (!room || !room->Find(actorNr)) LeaveSeatByActorNr(actorNr);
}

void VehicleSeats::Start() {
    if (!IsShared(gameObject)) return;
    StartRoutine(CheckSeats());
    StartRoutine(TakeBodiesAlong(*this));
}

// Frees seats that no longer count. On the device of a player who has joined late, others may seem to sit in each
// vehicle that they ever took. Only the last of these seats counts, and none of players who have left.
void VehicleSeats::LeaveOutdatedSeats() {
    const Room* room = Realtime().CurrentRoom();
    if (!room) return;
    const auto vehicles = FindComponents<VehicleSeats>();
    Clear([&](const SeatPreset& seat) {
        return !room->Find(seat.ActorNr) || std::ranges::any_of(vehicles, [&](const VehicleSeats* vehicle) {
            const SeatPreset* other = vehicle->SeatOf(seat.ActorNr);
            return other && std::pair(other->Since, vehicle->Id()) > std::pair(seat.Since, Id());
        });
    });
}

Routine VehicleSeats::CheckSeats() {
    while (true) {
        co_await Seconds(1);
        LeaveOutdatedSeats();
        if (!DecidesFor(gameObject)) continue;
        for (const int player : GetPlayersOnSeat()) {
            if (AvatarOf(player)) continue;
            LoggerHelper::Log("no seat for " + std::to_string(player));
            CustomGameplayTools::InvokeActionForAllGameTypes(&VehicleSeats::LeaveOwnSeat, this, {player},
                                                             Target::All.Buffered().ViaServer());
        }
    }
}

void VehicleSeats::OnPlayerLeft(Player& player) {
    if (!Realtime().Me().IsHost()) return;
    const int number = player.Number();
    if (SeatOf(number))
        CustomGameplayTools::InvokeActionForAllGameTypes(&VehicleSeats::FreeSeatOfLeaver, this, {number},
                                                         Target::All.Buffered().ViaServer());
}

}  // namespace game::TarnwickOnline
