#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Routine.h"
#include "modes/Match.h"

namespace game {

class NetPlayer;

// The game of the owl's meadow: while the owl looks away and its tune plays, all run towards its nest. When the tune is
// over it turns its head, and who still moves is out. Between the runs all build.
//
// Each device watches only its own player. What light it is and until when is kept in the room.
class OwlMatch : public Singleton<OwlMatch, Match> {
public:
    enum class Phase { None, Preparation, Run, Building };
    static constexpr float PreparationTime = 90, RunTime = 220, BuildingTime = 300;  // seconds
    static constexpr float ShortestLook = 1.8f, LongestLook = 4;                     // seconds of red light

    Ref<GameObject> startWall;  // stands while all get ready
    Ref<Transform> head;        // of the owl
    Ref<AudioSource> song, shot;
    std::vector<AudioClipRef> songs;  // in their order; the last one is repeated

    bool IsRed() const { return Is(Phase::Run) && red; }
    bool HasFinished(int player) const { return finished.Of(player) > 0; }
    void ReachNest();  // the own player stands in it

    void Update() override;
    static MethodTable Methods();

protected:
    const Place& KeptAt() const override { return place; }
    void Begin() override { Enter(Phase::Preparation, PreparationTime); }
    void Decide() override;
    void OnTimeUp() override;
    void OnPhase() override;
    void OnCounted() override;

private:
    static inline const Place place{150, "rRgLst", "rRgLct", "rRgLkept"};

    void TurnGreen();
    void TurnRed();
    bool AllHaveFinished() const;
    void TurnHead();
    void WatchOwnPlayer(NetPlayer& own);
    void TellOfFinish();
    void Shoot(NetPlayer& own);
    Routine BeginAnew();
    Routine PutToolsAway();

    void PlaySoundOnShotRPC();
    void OnPlayerCrossedFinishLineRPC(const CallInfo& info);

    Kept<bool> red{*this, "Red"};
    Kept<double> lightEnds{*this, "LightEnds"};  // server time
    Kept<int> songNumber{*this, "Song", -1};
    Tally finished{*this, "Finished"};  // by actor number

    Phase seen = Phase::None;
    double heardUntil = 0;  // the end of the light that was last shown
    float turned = 0;       // degrees, of the head

    // --- The own player ---
    Ref<NetPlayer> body;  // a death ends what is known of him
    bool reachedNest = false, watched = false, moved = false;
    double watchedFrom = 0, nextReport = 0;  // real time
    Vector3 watchedPlace;
};

}  // namespace game
