#pragma once

#include "modes/roleplay/quests/BusRoute.h"
#include "modes/roleplay/quests/QuestBase.h"

namespace game {

// The player drives a bus along one of the city's routes and stops wherever passengers wait. Only the driver sees them.
class BusDriverQuest : public QuestBase {
public:
    Ref<GameObject> _passengerPrefab;  // children 1 and 2 are two variants of the person
    std::vector<Ref<BusStopPoint>> _busStopPoints;
    std::vector<Ref<GameObject>> _passengers;  // the same ones are moved from stop to stop

    static bool ReachedTarget(Vector3 position);
    static bool VehicleStopped();
    static bool ReachedBusStop(Vector3 position) { return ReachedTarget(position) && VehicleStopped(); }
    static std::vector<Vector3> GetPassengersPositions(const BusStopPoint& stop);

    void OnDestroy() override { TidyUp(); }

protected:
    void OnQuestStarted() override;
    void OnObjectiveChanged(const QuestObjectiveRef& objective) override;
    void OnQuestCompleted() override { TidyUp(); }
    void OnQuestFailed() override { TidyUp(); }

private:
    void SpawnPassengers(const BusStopPoint& stop);
    void MovePassengersToBusStop(const BusStopPoint& stop);
    void TidyUp();
};

}  // namespace game
