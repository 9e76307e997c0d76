#pragma once

#include <set>
#include <string_view>
#include <vector>

#include "actors/FightSoundsManager.h"
#include "core/JSONDataService.h"
#include "core/StoredRecord.h"
#include "engine/base/Routine.h"
#include "engine/render/ParticleSystem.h"

namespace game {

// The part of the statue's state that is stored.
struct StatueMobData {
    std::vector<int> FallenPieceIndexes;

    RECORD_FIELDS(FallenPieceIndexes)
};

// The stone pieces of the event's statue. They fall one after the other from the top down, in proportion to the time
// that has passed. Time while the game was closed counts too.
class StatueMobEvent_ShatteringModel : public Component {
public:
    static constexpr std::string_view DataPath = "/StatueMobData.json";
    static constexpr int RandomSelectionPoolSize = 10;  // the next piece to fall is one of this many highest ones
    static constexpr float OutwardForce = 5;            // impulse on a falling piece, in newton seconds

    Ref<Transform> _targetObject;  // parent of the pieces
    Ref<Transform> _center;        // the debris effect points away from here
    Ref<FightSoundsManager> _stoneCrackSounds;
    Ref<GameObject> _debrisObject;
    Ref<ParticleSystem> _debrisFX;

    void Initialize(float timeMinutes, float timeLeftSeconds);

    void OnEnable() override;
    void OnDisable() override;

private:
    struct PieceData {
        int OriginalIndex;  // number of the piece, counted from the lowest
        Ref<engine::GameObject> GameObject;
    };

    void RememberFallen();
    void ListPieces();
    void FallOffline(float timeLeftSeconds);
    void RemoveFallen();
    Routine Shatter(float timeLeftSeconds);
    Routine ShatterAll();
    void OnEventEnded();
    bool DropPiece(Vector3& place);
    void ShowDebris(Vector3 place);
    float Elapsed(float timeLeftSeconds) const;  // seconds

    std::vector<PieceData> _pieces;  // pieces that have not fallen yet
    std::set<int> _fallenPieceIndexes;
    StoredRecord<StatueMobData> _savedData{std::make_shared<JSONDataService>(), DataPath};
    float _totalTime = 0;  // minutes
    bool _initialized = false, _isEventFinished = false;
    RoutineHandle shattering;
};

}  // namespace game
