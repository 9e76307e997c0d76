#pragma once

#include <map>
#include <vector>

#include "core/FixedViews.h"
#include "core/Singleton.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeListener.h"
#include "modes/Match.h"
#include "modes/party/redlight/GreenRedLightPlayer.h"
#include "modes/party/redlight/PlayerColliderTrigger.h"
#include "modes/party/redlight/RedGreenLightDoll.h"
#include "scene/AudioClipStorage.h"

namespace game {

class NetPlayer;

enum class GreenRedLightGameState { None, Preparation, Game, Break };

// The game of red and green light. While the doll looks away and its song plays, all players run towards it. When the
// song ends it turns its head, and players who still move are shot. In the break all may build.
//
// Each device watches only its own player. The colour of the light and its end are kept in the room.
class SquidGameHandler_GreenRedLightRoom : public Singleton<SquidGameHandler_GreenRedLightRoom, Match>,
                                           public RealtimeListener {
public:
    using State = GreenRedLightGameState;
    static constexpr float RedLightMinDuration = 1.8f, RedLightMaxDuration = 4;  // seconds
    static float StateDuration(State state);                                     // seconds

    Ref<GameObject> _startWall;  // closed while the players get ready
    Ref<PlayerColliderTrigger> _playerTrigger;
    Ref<RedGreenLightDoll> _doll;
    Ref<AudioSource> _dollSong;
    std::vector<Ref<AudioSource>> _shotSounds;
    Ref<AudioClipStorage> _songClips;  // played in this order; the last one is repeated

    Ref<GreenRedLightPlayer> LocalPlayer;

    static bool IsGameAvailable();  // false in rooms of team battles and boss fights
    State GameState() const { return CurrentPhase<State>(); }
    bool RedLightEnabled() const { return Is(State::Game) && red; }
    bool HasFinished(int player) const { return finished.Of(player) > 0; }

    void Start() override;
    void Update() override;
    void OnPlayerLeft(Player&) override { EndIfNobodyRuns(); }
    static MethodTable Methods();

protected:
    const Place& KeptAt() const override { return place; }
    void Begin() override { EnterState(State::Preparation); }
    void Decide() override;
    void OnTimeUp() override;
    void OnTakenOver() override;
    void OnPhase() override;
    void OnCounted() override;

private:
    static inline const Place place{FixedView::RedLight, "rRgLst", "rRgLend", "rRgLkept"};

    void EnterState(State next) { Enter(next, StateDuration(next)); }
    void WriteTimeLeft();
    void TurnGreen();
    void TurnRed();
    bool DoesAnybodyRun() const;
    void EndIfNobodyRuns();
    void BindLocalPlayer(NetPlayer& own);
    void Shoot();
    void OnPlayerCrossedFinishLine();
    Routine BeginAnew();
    Routine PutToolsAway();

    void PlaySoundOnShotRPC(const CallInfo& info);
    void OnPlayerCrossedFinishLineRPC(const CallInfo& info);

    Kept<bool> red{*this, "Red"};
    Kept<double> lightEnds{*this, "LightEnds"};  // server time
    Kept<int> songNumber{*this, "Song", -1};
    Tally finished{*this, "Finished"};  // by player number
    double lastRun = 0;                 // server time at which this device last saw somebody run

    // Body of the local player that was shot last; it counts as alive until the server confirms the death.
    Ref<GreenRedLightPlayer> lastShot;
    int _lastTimerValue = -1;  // last remaining time written to the room, in whole seconds
    State seen = State::None;
    double heardUntil = 0;           // `lightEnds` of the light for which this device last changed the music
    double nextReport = 0;           // real time before which the finish isn't reported again
    std::map<int, double> nextShot;  // real time before which another shot of this player isn't played
};

}  // namespace game
