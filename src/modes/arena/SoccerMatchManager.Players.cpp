#include <algorithm>
#include <cmath>
#include <utility>

#include "catalogue/IGravityGun.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/TellPlayer.h"
#include "engine/base/Clock.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "modes/arena/SoccerMatchManager.h"
#include "modes/arena/SoccerPlacementBlockZone.h"
#include "modes/arena/SoccerPlayerSpawnPoint.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/chat/Chat.h"
#include "player/MessageOnTheScreen.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"

// Effects of the match on the local player: it keeps him from placing things on the pitch, and sends him to his side.
namespace game {

using TarnwickOnline::bl_Extensions;
using TarnwickOnline::Team;

// --- Placing ---

bool SoccerMatchManager::CanPlaceObjectAt(Vector3 position, bool consumeCooldown, std::string& reason) {
    reason.clear();
    if (!_restrictPlayerPlacement) return true;
    if (_autoFindPlacementBlockZones &&
        std::ranges::none_of(_placementBlockZones, [](auto& zone) { return bool(zone); })) {
        _placementBlockZones.clear();
        for (auto* zone : FindComponents<SoccerPlacementBlockZone>()) _placementBlockZones.emplace_back(zone);
    }
    if (std::ranges::any_of(_placementBlockZones, [&](const auto& zone) {
            return zone && zone->IsActiveAndEnabled() && zone->Contains(position);
        })) {
        reason = "You cannot place objects in this soccer zone.";
        return false;
    }
    if (_playerPlacementCooldownSeconds <= 0) return true;
    const double now = Time().RealNow();
    if (now < _nextLocalPlacementAllowedTime) {
        reason = Format("Placement cooldown: {0}s.", int(std::ceil(_nextLocalPlacementAllowedTime - now)));
        return false;
    }
    if (consumeCooldown) _nextLocalPlacementAllowedTime = now + _playerPlacementCooldownSeconds;
    return true;
}

void SoccerMatchManager::ShowPlacementDeniedMessage(const std::string& reason) {
    using TarnwickOnline::Chat;
    if (Time().RealNow() < _nextPlacementMessageAllowedTime) return;
    _nextPlacementMessageAllowedTime = Time().RealNow() + _placementMessageCooldownSeconds;
    const bool isBlank = reason.find_first_not_of(" \t\n") == reason.npos;
    const std::string text = isBlank ? "You cannot place an object here." : reason;
    if (const auto chat = Chat::Instance()) {
        chat->SendLocalChatMessage("Server", text, Chat::MessageType::Error);
        chat->ShowQuickChatTemp();
    } else if (MessageOnTheScreen* message = MessageOnTheScreen::Instance()) {
        message->ShowMesage(text);
    }
}

// --- Spawn points ---

void SoccerMatchManager::ResolvePlayerSpawnPoints() {
    using Points = std::vector<Ref<SoccerPlayerSpawnPoint>>;
    const auto isEmpty = [](const Points& points) {
        return std::ranges::none_of(points, [](auto& each) { return bool(each); });
    };
    for (auto [points, team] :
         {std::pair(&_teamASpawnPoints, SoccerTeam::TeamA), {&_teamBSpawnPoints, SoccerTeam::TeamB}}) {
        if (_autoFindSpawnPoints && isEmpty(*points)) {
            points->clear();
            for (auto* point : FindComponents<SoccerPlayerSpawnPoint>())
                if (point->Team() == team) points->emplace_back(point);
        }
        std::erase_if(*points, [](const auto& point) { return !point; });
        std::ranges::stable_sort(*points, {},
                                 [](const auto& point) { return std::pair(point->Order(), point->Name()); });
    }
}

// Number of players of this team who joined before the local player.
int SoccerMatchManager::GetLocalTeamMemberIndex(Team team) const {
    const Room* room = Realtime().CurrentRoom();
    int before = 0;
    for (const Player* player : room ? room->Players() : std::vector<Player*>()) {
        if (player->IsMe()) return before;
        Team own = bl_Extensions::GetPlayerTeam(*player);
        if (own != Team::Team1 && own != Team::Team2)
            own = _autoAssignTeamIfMissing ? GetSoccerRealtimeTeamByJoinOrder(*player) : Team::Team1;
        before += own == team;
    }
    return 0;
}

void SoccerMatchManager::TeleportLocalPlayerToTeamSpawn() {
    ResolvePlayerSpawnPoints();
    ApplyWeaponCamera();
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player) return LoggerHelper::LogWarning("Soccer player spawn skipped: local NetPlayer is not ready.");
    const bool first = LocalTeam() == SoccerTeam::TeamA;
    const Team team = first ? Team::Team1 : Team::Team2;
    const auto& points = first ? _teamASpawnPoints : _teamBSpawnPoints;
    const char* const name = first ? "Alpha" : "Delta";
    if (points.empty())
        return LoggerHelper::LogWarning(Format("Soccer player spawn skipped: no spawn points for {0}.", name));

    // Extra players stand beside the spawn points: right, left, further right and so on.
    const int member = GetLocalTeamMemberIndex(team), count = int(points.size());
    const Transform& point = points[size_t(member % count)]->transform;
    const int row = member / count;
    const float aside = _spawnOverflowSpacing * float((row + 1) / 2) * (row % 2 ? 1.0f : -1.0f);
    // The beam would drag the held thing after the player, over the whole pitch.
    if (IGravityGun* gun = player->GravityGun()) gun->Throw();
    player->MoveTo(point.Position() + Vector3::Up * _spawnVerticalOffset + point.Right() * aside);
    player->LookAlong(point.Rotation());
    LoggerHelper::Log(Format("Soccer local player spawned at {0} as {1}.", point.gameObject.name, name));
}

void SoccerMatchManager::ScheduleLocalPlayerTeleportToTeamSpawn() {
    if (!_teleportPlayersOnMatchStart) return;
    teleport.Stop();
    teleport = StartRoutine(TeleportWhenReady());
}

static bool IsOnFoot() {
    const ViewController* view = ViewController::Instance();
    return LocalPlayer::Instance() && !(view && view->vehicle);
}

// Makes the player get out of a vehicle first.
Routine SoccerMatchManager::TeleportWhenReady() {
    const double latest = Time().Now() + _localPlayerSpawnWaitSeconds;
    if (ViewController* view = ViewController::Instance()) view->ActivateCharacter(false);
    while (!IsOnFoot() && Time().Now() < latest) co_await NextFrame();
    TeleportLocalPlayerToTeamSpawn();
}

// Also sends players who joined late, or who have died, to their team's side.
void SoccerMatchManager::OnSpawned(LocalPlayer&) {
    if (Realtime().InRoom()) ScheduleLocalPlayerTeleportToTeamSpawn();
    if (!HasEnoughPlayers()) TellThatItWaits();
}

void SoccerMatchManager::TellThatItWaits() { TellPlayer("The match begins as soon as a second player is here"); }

void SoccerMatchManager::TransferBallOwnershipFromLocalUnavailablePlayer() {
    const auto match = Instance();
    if (SoccerBall* ball = match ? match->Ball() : nullptr) ball->TransferOwnershipFromLocalUnavailablePlayer();
}

// --- The weapon camera ---

Routine SoccerMatchManager::SetUpWeaponCamera() {
    const double latest = Time().Now() + _localPlayerSpawnWaitSeconds;
    while (!weaponCamera && Time().Now() < latest) {
        ApplyWeaponCamera();
        co_await NextFrame();
    }
}

// Gives the weapon camera the depth range of the player's camera: only then can their depths be compared.
void SoccerMatchManager::ApplyWeaponCamera() {
    const auto* parts = TarnwickOnline::bl_PlayerReferences::LocalPlayer();
    if (!_useWorldDepthForWeaponCamera || !parts || !parts->weaponCamera || !parts->playerCamera) return;
    if (parts->weaponCamera == weaponCamera) return;
    RestoreWeaponCamera();
    weaponCamera = parts->weaponCamera;
    weaponCameraBefore = {std::exchange(weaponCamera->clear, Camera::Clear::Nothing),
                          std::exchange(weaponCamera->nearDistance, parts->playerCamera->nearDistance),
                          std::exchange(weaponCamera->farDistance, parts->playerCamera->farDistance)};
}

void SoccerMatchManager::RestoreWeaponCamera() {
    if (weaponCamera) {
        weaponCamera->clear = weaponCameraBefore.clear;
        weaponCamera->nearDistance = weaponCameraBefore.near;
        weaponCamera->farDistance = weaponCameraBefore.far;
    }
    weaponCamera = {};
}

}  // namespace game
