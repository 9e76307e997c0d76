#include "online/session/match/bl_FlagPoint.h"

#include "core/Format.h"
#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_GameTexts.h"
#include "online/session/bl_PlayerSettings.h"
#include "online/session/bl_RealtimeNetwork.h"
#include "online/session/match/bl_CaptureOfFlag.h"
#include "online/session/match/bl_KillFeed.h"
#include "player/LocalPlayer.h"

namespace game::TarnwickOnline {

using Command = bl_CaptureOfFlag::Command;

static void Send(const ValueTable& data) {
    bl_RealtimeNetwork::SendDataOverNetwork(PropertiesKeys::CaptureOfFlagMode, data);
}

static void Highlight(const std::string& message) {
    if (const auto feed = bl_KillFeed::Instance()) feed->SendTeamHighlightMessage(message);
}

void bl_FlagPoint::Wake() {
    home = {transform.Position(), transform.Rotation()};
    bl_EventHandler::onLocalPlayerDeath->Add(*this, &bl_FlagPoint::OnLocalPlayerDeath);
}

// --- This device's player ---

bool bl_FlagPoint::CanBePickedUpBy(const Player& player) const {
    return IsHome() ? bl_Extensions::GetPlayerTeam(player) == bl_Extensions::OppsositeTeam(flagTeam) : carrier == 0;
}

void bl_FlagPoint::OnTriggerEnter(Collider& other) {
    if (LocalPlayer::Is(other) && CanBePickedUpBy(Realtime().Me())) ChangeFlagState(FlagState::PickUp);
}

void bl_FlagPoint::ChangeFlagState(FlagState newState) const {
    const auto* body = LocalPlayer::Instance();
    Send({{"cmd", Command::StateChanged},
          {"team", flagTeam},
          {"state", newState},
          {"player", Realtime().Me()},
          {"viewID", body ? body->ViewId() : 0}});
}

void bl_FlagPoint::HandleFlagCapture() {
    const auto mode = bl_CaptureOfFlag::Instance();
    if (state != FlagState::PickUp || !IsCarriedBy(Realtime().Me().Number())) return;
    const bl_FlagPoint* opposite = mode->GetFlag(bl_Extensions::OppsositeTeam(flagTeam));
    if (!opposite || !opposite->IsHome() ||
        Vector3::Distance(transform.Position(), opposite->transform.Position()) > mode->captureAreaRange)
        return;
    ChangeFlagState(FlagState::Captured);
    state = FlagState::Captured;  // prevents that the capture is sent again
}

void bl_FlagPoint::OnLocalPlayerDeath() {
    if (IsCarriedBy(Realtime().Me().Number())) SendDrop();
}

void bl_FlagPoint::SendDrop() const {
    Send({{"cmd", Command::Dropped}, {"team", flagTeam}, {"pos", transform.Position()}});
}

// --- On all devices ---

bool bl_FlagPoint::IsCarriedBy(int player) const {
    const NetworkView* body = carrier ? Realtime().FindView(carrier) : nullptr;
    return body && body->Creator() == player;
}

// A player of the flag's own team does not carry it: the flag goes home as soon as the host says so.
void bl_FlagPoint::OnPickup(Player& player, int viewID) {
    const NetworkView* body = Realtime().FindView(viewID);
    if (!body || body->Creator() != player.Number() || !CanBePickedUpBy(player)) return;
    if (bl_Extensions::GetPlayerTeam(player) == flagTeam) {
        if (Realtime().IsHost()) ChangeFlagState(FlagState::InHome);
        return;
    }
    SetFlagToCarrier(viewID);
    if (!player.IsMe()) return;
    Highlight(Format(bl_GameTexts::ObtainedFlag, bl_Extensions::GetTeamName(flagTeam)));
    bl_CaptureOfFlag::Instance()->onPickUp();
}

void bl_FlagPoint::SetFlagToCarrier(int viewID) {
    carrier = viewID;
    state = FlagState::PickUp;
    asked = false;
}

void bl_FlagPoint::OnCapture(Player& player) {
    SetFlagToOrigin();
    if (!player.IsMe()) return;
    const auto mode = bl_CaptureOfFlag::Instance();
    Highlight(bl_GameTexts::CaptureTheFlag);
    if (const auto match = bl_GameManager::Instance())
        match->SetPoint(1, GameModeSettings::GameMode::CTF, bl_Extensions::GetPlayerTeam(player));
    bl_Extensions::PostScore(player, mode->scorePerCapture);
    mode->onCapture();
}

void bl_FlagPoint::Recover(Player& player) {
    SetFlagToOrigin();
    if (!player.IsMe()) return;
    const auto mode = bl_CaptureOfFlag::Instance();
    bl_Extensions::PostScore(player, mode->scorePerRecover);
    mode->onRecover();
}

void bl_FlagPoint::DropFlag(Vector3 place) {
    carrier = 0;
    state = FlagState::Dropped;
    transform.SetPose(place, home.rotation);
    CountAgain();
}

void bl_FlagPoint::CountAgain() {
    lies = Time().Now();
    asked = false;
}

void bl_FlagPoint::SetFlagToOrigin() {
    carrier = 0;
    state = FlagState::InHome;
    transform.SetPose(home.position, home.rotation);
}

// The flag follows its carrier without being a part of his body, and so stays when the body goes.
void bl_FlagPoint::LateUpdate() {
    if (const NetworkView* body = carrier ? Realtime().FindView(carrier) : nullptr) {
        const auto* settings = body->GetComponent<bl_PlayerSettings>();
        const Transform& hold = settings && settings->FlagPosition ? *settings->FlagPosition
                                                                   : static_cast<const Transform&>(body->transform);
        transform.SetPose(hold.Position(), hold.Rotation());
    }
    if (Realtime().IsHost() && !asked) WatchAsHost();
}

void bl_FlagPoint::WatchAsHost() {
    if (state == FlagState::Dropped && Time().Now() > lies + ReturnTime) {
        Send({{"cmd", Command::Returned}, {"team", flagTeam}});
        asked = true;
    } else if (carrier && !Realtime().FindView(carrier)) {
        SendDrop();
        asked = true;
    }
}

}  // namespace game::TarnwickOnline
