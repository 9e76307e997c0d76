#include "economy/events/newyear/AirdropsHandler.h"

#include "core/GameStatus.h"
#include "economy/events/newyear/Airdrop.h"
#include "economy/events/newyear/AirdropButton.h"
#include "economy/events/newyear/AirdropPanel.h"
#include "economy/events/newyear/NYEventHandler.h"
#include "engine/base/World.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/PhysicsWorld.h"
#include "menu/CurrentGameData.h"
#include "scene/Map.h"
#include "scene/MapBounds.h"
#include "services/GameMapEventsSender.h"

namespace game::NYEvent2025 {

AirdropsHandler::AirdropsHandler(const NYEventConfig& config, Object& owner) : _nyEventConfig(config) {
    GameMapEventsSender::OnMapLoaded->Add(owner, [this] { OnMapLoaded(); });
    GameMapEventsSender::OnMapUnloaded->Add(owner, [this] { OnMapUnloaded(); });
    NYEventHandler::OnEventActivatedByConfig->Add(owner, [this] {
        if (!_airdropTimer.IsRunning()) StartNewTimer();
    });
    NYEventHandler::OnEventFinished->Add(owner, [this] { OnEventFinished(); });
    _airdropTimer.OnTimerFinished.Add(owner, [this] { OnTimerFinished(); });
}

void AirdropsHandler::SetAirdropButton(AirdropButton& button) { _airdropButton = button; }
void AirdropsHandler::SetAirdropPanel(AirdropPanel& panel) { _airdropPanel = panel; }

// --- The countdown ---

void AirdropsHandler::Tick() {
    _airdropTimer.Tick();
    if (_airdropButton) _airdropButton->RedrawTimerUI(_airdropTimer.CurrentTime);
    if (_isDue && Navigation().IsBuilt()) Drop();
}

void AirdropsHandler::StartNewTimer() {
    if (!NYEventHandler::IsRunning() || !_onMap) return;
    _airdropTimer.StartNew(_nyEventConfig.AirdropTimerMinutes * 60);
    if (_airdropButton) {
        _airdropButton->Show();
        _airdropButton->EnableTimerActiveUI();
        _airdropButton->RedrawTimerUI(_airdropTimer.CurrentTime);
    }
    if (Preferences().GetInt("FirstInstantAirdrop") == 1) return;
    FinishTimerInstantly();
    Preferences().SetInt("FirstInstantAirdrop", 1);
    Preferences().Save();
}

void AirdropsHandler::FinishTimerInstantly() {
    if (!_airdropTimer.IsRunning() || _airdropTimer.Finished()) return;
    _airdropTimer.Stop();
    OnTimerFinished();
}

void AirdropsHandler::OnTimerFinished() {
    if (_airdropButton) _airdropButton->EnableTimerFinishedUI();
    _isDue = true;
}

// --- The crate ---

// Finds a place for maps with a roof, where crates can't fall from the sky: below the ceiling, a few steps from the
// player's starting point. It tries the places behind the player first, so that he doesn't run into the crate.
static Vector3 FindPointIndoors(Vector3 start, Quaternion view, float height) {
    constexpr float away = 5, crate = 0.6f;  // metres
    for (int yaw = 180; yaw < 540; yaw += 30) {
        const auto ground =
            Navigation().Nearest(start + view * Quaternion::Euler(0, float(yaw), 0) * Vector3::Forward * away, 1);
        if (!ground || !Navigation().CanReach(start, *ground)) continue;
        const RaycastHit ceiling =
            Physics().Raycast({*ground + Vector3::Up * crate, Vector3::Up}, height, QueryLayers, Triggers::Ignore);
        return ceiling ? ceiling.point + Vector3::Down * crate : ground->WithY(height);
    }
    return start.WithY(height);
}

// Returns a point in the sky above ground that the player can walk to, so not above a roof.
static Vector3 FindDropPoint() {
    const auto map = Map::Instance();
    const MapBounds* bounds = FindComponent<MapBounds>();
    if (!bounds) return Vector3::One;
    const bool hasStart = map && !map->PlayerSpawnPoints().empty();
    const Vector3 start = hasStart ? map->PlayerSpawnPoints().front()->Position() : Vector3::Zero;
    for (int i = 0; i < 30; ++i) {
        const Vector3 point = bounds->GetRandomPoint();
        const auto ground = Physics().Raycast({point, Vector3::Down});
        if (ground && Navigation().FindPath(start, ground.point).status == PathStatus::Complete) return point;
    }
    return FindPointIndoors(start, hasStart ? map->PlayerSpawnPoints().front()->Rotation() : Quaternion::Identity,
                            bounds->_defaultHeight);
}

void AirdropsHandler::Drop() {
    _isDue = false;
    const GameObject* crate = Resources().Load<GameObject>("Prefabs/Events/Airdrop");
    _airdrop = Instantiate(*crate, FindDropPoint(), Quaternion::Identity).GetComponent<Airdrop>();
    _airdrop->Initialize(_nyEventConfig.AirdropLootAmountMax, _airdropPanel);
}

void AirdropsHandler::ShowPointer(float duration) {
    if (_airdrop) _airdrop->ShowPointer(duration);
}

void AirdropsHandler::HidePointer() {
    if (_airdrop) _airdrop->HidePointer();
}

// --- What goes on around it ---

// Starts the countdown, except in rooms and in the arena, where no player walks about who could open a crate.
void AirdropsHandler::OnMapLoaded() {
    if (GameStatus::IsOnline() || *CurrentGameData::SingleModType == SingleModType::PvpArena) return;
    _onMap = true;
    StartNewTimer();
}

void AirdropsHandler::OnMapUnloaded() {
    _airdropTimer.Stop();
    _onMap = _isDue = false;
    _airdropPanel = {};
    _airdropButton = {};
}

void AirdropsHandler::OnEventFinished() {
    _isDue = false;
    _airdropTimer.Stop();
    if (_airdropButton) _airdropButton->Hide();
    if (_airdropPanel) _airdropPanel->Hide();
    if (_airdrop) _airdrop->Remove();
    _airdrop = {};
}

}  // namespace game::NYEvent2025
