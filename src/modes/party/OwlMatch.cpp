#include "modes/party/OwlMatch.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "catalogue/MainKelvaryPanel.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "modes/RoomModeRules.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "online/session/bl_SpawnPointManager.h"
#include "player/EraseMapButton.h"
#include "player/ViewController.h"

namespace game {

MethodTable OwlMatch::Methods() {
    return Match::Methods().With(
        {{"PlaySoundOnShotRPC", &OwlMatch::PlaySoundOnShotRPC, Caller::Anybody},
         {"OnPlayerCrossedFinishLineRPC", &OwlMatch::OnPlayerCrossedFinishLineRPC, Caller::Anybody}});
}

// --- Where it is decided ---

void OwlMatch::OnTimeUp() {
    switch (CurrentPhase<Phase>()) {
        case Phase::Preparation: Enter(Phase::Run, RunTime); return TurnGreen();
        case Phase::Run: return Enter(Phase::Building, BuildingTime);
        default: finished.Clear(); return Enter(Phase::Preparation, PreparationTime);
    }
}

void OwlMatch::Decide() {
    if (!Realtime().InRoom()) return;  // the own player has just left it
    // Who has died runs again.
    for (const auto& player : Realtime().CurrentRoom()->Players())
        if (const NetPlayer* each = NetPlayer::Of(player->Number()); each && !each->IsAlive())
            finished.Forget(player->Number());
    if (!Is(Phase::Run)) return;
    if (AllHaveFinished()) return Enter(Phase::Building, BuildingTime);
    if (Realtime().ServerTime() >= lightEnds) red ? TurnGreen() : TurnRed();
}

void OwlMatch::TurnGreen() {
    songNumber = std::min(songNumber + 1, int(songs.size()) - 1);
    red = false;
    lightEnds = Realtime().ServerTime() + songs[size_t(songNumber)]->Length();
}

void OwlMatch::TurnRed() {
    red = true;
    lightEnds = Realtime().ServerTime() + Random().Range(ShortestLook, LongestLook);
}

// Who decides has to be there himself; others count only while they have a body.
bool OwlMatch::AllHaveFinished() const {
    if (!HasFinished(Realtime().Me().Number())) return false;
    return std::ranges::all_of(Realtime().CurrentRoom()->Players(), [&](const Player* player) {
        return !NetPlayer::Of(player->Number()) || HasFinished(player->Number());
    });
}

// --- What all see and hear ---

void OwlMatch::OnPhase() {
    const Phase before = std::exchange(seen, CurrentPhase<Phase>());
    if (startWall) startWall->SetActive(Is(Phase::Preparation));
    if (!Is(Phase::Run) && song) song->Stop();
    NetPlayer* own = NetPlayer::Instance();
    if (before == Phase::Run && own && own->IsAlive() && !reachedNest) Shoot(*own);
    if (before == Phase::Building) StartRoutine(BeginAnew());
    if (Is(Phase::Preparation) && !IsRoomOf(GameMode::BuildBattle)) StartRoutine(PutToolsAway());
}

void OwlMatch::OnCounted() {
    if (!Is(Phase::Run) || std::exchange(heardUntil, double(lightEnds)) == lightEnds || !song) return;
    song->Stop();
    const int number = std::clamp(int(songNumber), 0, int(songs.size()) - 1);
    const double left = lightEnds - Realtime().ServerTime();
    if (red || left <= 0) return;
    song->clip = songs[size_t(number)];
    song->Play();
    // Who comes in the middle hears the rest.
    if (const double past = song->clip->Length() - left; past > 0.3) song->SetTime(float(past));
}

void OwlMatch::TurnHead() {
    constexpr float speed = 360;  // degrees a second
    turned = Math::MoveTowards(turned, IsRed() ? 180.0f : 0.0f, speed * Time().RealDelta());
    if (head) head->SetLocalRotation(Quaternion::Euler(0, turned, 0));
}

void OwlMatch::PlaySoundOnShotRPC() {
    if (shot) shot->PlayOneShot(shot->clip);
}

// --- The own player ---

void OwlMatch::Update() {
    TurnHead();
    NetPlayer* own = NetPlayer::Instance();
    if (!own || !own->IsAlive() || body != own) {
        body = Ref<NetPlayer>(own);
        reachedNest = watched = moved = false;
        return;
    }
    if (reachedNest) TellOfFinish();
    WatchOwnPlayer(*own);
}

void OwlMatch::WatchOwnPlayer(NetPlayer& own) {
    constexpr double reaction = 0.3;          // seconds to come to a halt
    constexpr float farthestSquared = 0.05f;  // square metres
    const double now = Time().RealNow();
    if (!IsRed() || reachedNest) {
        watched = moved = false;
        return;
    }
    if (!std::exchange(watched, true)) watchedFrom = now + reaction;
    const Vector3 here = own.transform.Position();
    if (now < watchedFrom) watchedPlace = here;
    const Vector3 way = here - watchedPlace;
    moved = moved || Vector3::Dot(way, way) > farthestSquared;
    if (moved) Shoot(own);
}

// Who has just come into the game is spared: then nobody hears a shot, and it is tried again.
void OwlMatch::Shoot(NetPlayer& own) {
    auto* health = own.GetComponent<TarnwickOnline::bl_PlayerHealthManager>();
    if (!health) return;
    health->KillInstant();
    if (!own.IsAlive()) View().Call("PlaySoundOnShotRPC", Target::All);
}

void OwlMatch::ReachNest() {
    const NetPlayer* own = NetPlayer::Instance();
    if (!own || !own->IsAlive() || body != own) return;
    reachedNest = true;
}

// Until it is counted: who decides may leave in this moment.
void OwlMatch::TellOfFinish() {
    if (HasFinished(Realtime().Me().Number()) || Time().RealNow() < nextReport) return;
    nextReport = Time().RealNow() + 1;
    View().Call("OnPlayerCrossedFinishLineRPC", Target::All);
}

void OwlMatch::OnPlayerCrossedFinishLineRPC(const CallInfo& info) {
    if (DecidesHere() && !HasFinished(info.sender)) finished.Add(info.sender);
}

Routine OwlMatch::PutToolsAway() {
    co_await Seconds(0.5f);
    if (NetPlayer* own = NetPlayer::Instance()) own->Take(HandTool::Melee);
}

// Out of his vehicle first, or he would end up where that stands.
Routine OwlMatch::BeginAnew() {
    reachedNest = false;
    if (const auto panel = MainKelvaryPanel::Instance()) panel->Hide();
    ViewController* view = ViewController::Instance();
    if (view && view->vehicle) view->ActivateCharacter(false);
    for (int frame = 0; frame < 60 && ViewController::Instance() && ViewController::Instance()->vehicle; ++frame)
        co_await NextFrame();
    const auto places = TarnwickOnline::bl_SpawnPointManager::Instance();
    if (NetPlayer* own = NetPlayer::Instance(); own && places) {
        Vector3 start;
        Quaternion unused;
        places->GetPlayerSpawnPosition(start, unused);
        own->MoveTo(start);
        own->LookAlong({});
    }
    if (auto* eraser = FindComponent<EraseMapButton>(true)) eraser->EraseInstant();
}

}  // namespace game
