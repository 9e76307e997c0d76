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

// What is kept of the statue from one run to the next.
struct StatueMobData {
    std::vector<int> FallenPieceIndexes;

    RECORD_FIELDS(FallenPieceIndexes)
};

// The pieces of the event's statue. They fall from the top down, as many as the time that has passed, also while the
// game was closed.
class StatueMobEvent_ShatteringModel : public Component {
public:
    static constexpr std::string_view DataPath = "/StatueMobData.json";
    static constexpr int RandomSelectionPoolSize = 10;  // the next one is among the highest
    static constexpr float OutwardForce = 5;            // newton seconds

    Ref<Transform> _targetObject;  // its children are the pieces
    Ref<Transform> _center;        // debris flies away from here
    Ref<FightSoundsManager> _stoneCrackSounds;
    Ref<GameObject> _debrisObject;
    Ref<ParticleSystem> _debrisFX;

    void Initialize(float timeMinutes, float timeLeftSeconds);

    void OnEnable() override;
    void OnDisable() override;

private:
    struct PieceData {
        int OriginalIndex;  // from the lowest to the highest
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
