/*
 * Runs a bus job on the driver's device: it picks a random route, turns its stops into objectives
 * and moves one group of passengers from stop to stop. Each objective has a single part that
 * checks the arrival, and QuestBase goes on to the next one when the bus stands close enough. That
 * change lights the mark of the new stop and brings the passengers there. Stops and objectives
 * have the same order, so the index of the current objective also finds the stop.
 */
#include "modes/roleplay/quests/BusDriverQuest.h"

#include <algorithm>
#include <cmath>

#include "core/Layers.h"
#include "engine/base/RandomSource.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"

namespace game {

// --- The route ---

void BusDriverQuest::OnQuestStarted() {
    auto routes = GameObject::FindAllWithTag("BusRoute");
    const auto* route = routes.empty() ? nullptr : Random().Pick(routes)->GetComponent<BusRoute>();
    if (!route || route->BusStopPoints.empty() || questData.objectives.empty()) {
        // The objectives stay empty here, so StartQuest announces none before the quest fails.
        StartRoutine(FailAtOnce());
        return;
    }
    _busStopPoints = route->BusStopPoints;
    for (const Ref<BusStopPoint>& stop : _busStopPoints) {
        const std::string& text = questData.objectives[0].target;
        const Vector3 place = stop->transform.Position();
        // The check sits in a part of the objective. The objective itself has no condition,
        // because QuestBase looks at the parts if there are some.
        const auto arrival = std::make_shared<QuestObjective>(
            text, [=] { return ReachedBusStop(place); }, place);
        objectives.push_back(std::make_shared<QuestObjective>(text, nullptr, place, true, true,
                                                              std::vector<QuestObjectiveRef>{arrival}));
    }
    // Has to come before the first OnObjectiveChanged, which StartQuest calls next and which moves
    // these passengers.
    SpawnPassengers(*_busStopPoints.front());
}

static const Trundor::CarController* DrivenCar() {
    const ViewController* view = ViewController::Instance();
    return view ? view->activeCarController.Get() : nullptr;
}

bool BusDriverQuest::ReachedTarget(Vector3 position) {
    const auto* car = DrivenCar();
    return car && Vector3::Distance(car->transform.Position(), position) < 4;
}

bool BusDriverQuest::VehicleStopped() {
    const auto* car = DrivenCar();
    // Without a body there is no speed to measure, and the bus doesn't count as stopped.
    return car && car->RB && car->RB->Velocity().Length() <= 0.6f;  // metres a second
}

void BusDriverQuest::OnObjectiveChanged(const QuestObjectiveRef& objective) {
    QuestBase::OnObjectiveChanged(objective);
    // TidyUp empties the list, and then no stop belongs to the index.
    if (_busStopPoints.empty()) return;
    const auto number = size_t(currentObjectiveIndex);
    // At index 0 there is no former stop. At index 2 the mark of stop 1 goes out and that of stop
    // 2 lights up.
    if (number > 0 && _busStopPoints[number - 1]) _busStopPoints[number - 1]->HideTargetFx();
    if (!_busStopPoints[number]) return;
    _busStopPoints[number]->ShowTargetFx();
    MovePassengersToBusStop(*_busStopPoints[number]);
}

void BusDriverQuest::TidyUp() {
    // The lists are emptied as they are read, so a second call, such as OnDestroy after
    // OnQuestCompleted, finds nothing left to do.
    for (const Ref<BusStopPoint>& stop : std::exchange(_busStopPoints, {}))
        if (stop) stop->HideTargetFx();
    for (const Ref<GameObject>& passenger : std::exchange(_passengers, {}))
        if (passenger) Destroy(*passenger);
}

// --- The passengers ---

static void ShowAnyLook(const GameObject& passenger) {
    // Range leaves out its upper end, so this gives 1 or 2. Child 0 is the mark, which stays
    // hidden for passengers.
    const int look = Random().Range(1, 3);
    for (const int each : {1, 2}) passenger.GetTransform().Child(each).gameObject.SetActive(each == look);
}

// Puts the passenger on the ground: the pavement is higher than the road, on whose level the stop is.
static Pose StandingAt(Vector3 place, const BusStopPoint& stop) {
    // The ray starts a metre above the place and ends two metres below it. If it hits nothing, the
    // place is used as it is.
    const RaycastHit ground =
        Physics().Raycast({place + Vector3::Up, Vector3::Down}, 3, Layer::Mask(Layer::Default), Triggers::Ignore);
    return {ground ? ground.point : place, stop.transform.Rotation()};
}

// Returns places in a row along the kerb.
std::vector<Vector3> BusDriverQuest::GetPassengersPositions(const BusStopPoint& stop) {
    const Vector3 forward = stop.transform.Forward();
    std::vector<Vector3> places;
    for (int i = 0; i < 4; ++i) {
        // Gives about -3.8, -1.6, 0.6 and 2.8. The random shift of up to 0.15 leaves neighbours at
        // least 1.9 apart.
        const float aside = -3.8f + 2.2f * float(i) + Random().Range(-0.15f, 0.15f);
        Vector3 place = forward * Random().Range(-2.0f, -1.2f);
        // The row follows the world axis that lies across the stop's direction: a stop that faces
        // along z gets its row along x.
        if (std::abs(forward.z) > std::abs(forward.x)) place.x += aside;
        if (std::abs(forward.x) > std::abs(forward.z)) place.z += aside;
        places.push_back(stop.transform.Position() + place);
    }
    return places;
}

void BusDriverQuest::SpawnPassengers(const BusStopPoint& stop) {
    for (const Vector3 place : GetPassengersPositions(stop)) {
        const Pose pose = StandingAt(place, stop);
        GameObject& passenger = Instantiate(*_passengerPrefab, nullptr, &pose);
        ShowAnyLook(passenger);
        _passengers.emplace_back(passenger);
    }
}

void BusDriverQuest::MovePassengersToBusStop(const BusStopPoint& stop) {
    const auto places = GetPassengersPositions(stop);
    for (size_t i = 0; i < _passengers.size() && i < places.size(); ++i) {
        // A passenger who is gone leaves his place in the row empty; the others keep theirs.
        if (!_passengers[i]) continue;
        GameObject& passenger = *_passengers[i];
        passenger.SetActive(false);
        const Pose pose = StandingAt(places[i], stop);
        passenger.GetTransform().SetPose(pose.position, pose.rotation);
        passenger.SetActive(true);
        ShowAnyLook(passenger);
    }
}

}  // namespace game
