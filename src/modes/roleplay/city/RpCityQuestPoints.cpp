#include "engine/render/ParticleEffect.h"
#include "modes/roleplay/city/RpCityScene.h"
#include "modes/roleplay/quests/BusRoute.h"
#include "modes/roleplay/quests/BusSpawner.h"

namespace game::RpCity {

namespace {

// Adds a mark that shows the player where to go. A job switches it on.
GameObject& AddMark(GameObject& place, Vector3 at = {}) {
    GameObject& mark = place.AddChild("Mark");
    mark.GetTransform().SetAsFirstSibling();
    mark.GetTransform().SetLocalPosition(at);
    BuildEffect("target-place", mark);
    mark.SetActive(false);
    return mark;
}

void AddStops(GameObject& route) {
    auto& round = route.AddComponent<BusRoute>();
    const std::vector<Transform*> stops = route.GetTransform().Children();
    for (Transform* stop : stops) {
        auto& point = stop->gameObject.AddComponent<BusStopPoint>();
        point._fx = AddMark(stop->gameObject, Vector3::Forward * 2);  // in the middle of the lane
        round.BusStopPoints.emplace_back(point);
    }
}

}  // namespace

// Adds what jobs need: marks at the restaurants, bus routes and buses.
void AddQuestPoints(GameObject& city) {
    auto& buses = city.AddChild("Buses").AddComponent<BusSpawner>();
    const std::vector<Transform*> places = city.GetTransform().Children();
    for (Transform* place : places) {
        if (place->Name().starts_with("Restaurant_")) AddMark(place->gameObject);
        if (place->Name().starts_with("BusRoute_")) AddStops(place->gameObject);
        if (place->Name().starts_with("BusPoint_")) buses._busPoints.emplace_back(*place);
    }
}

}  // namespace game::RpCity
