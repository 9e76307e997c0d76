#pragma once

#include <string>

#include "catalogue/InteractableGravyObject.h"
#include "world/MapBuilder.h"

namespace game {

// Adds a loose thing as a map has it, and not the catalogue.
inline InteractableGravyObject& AddThingOfMap(const std::string& model, float mass, Vector3 place) {
    MapData map;
    map.ground.land = false;
    MapData::Thing& thing = map.things.emplace_back();
    thing.model = thing.name = model;
    thing.mass = mass;
    thing.at = {place.x, place.y, place.z};
    MapBuilder().Build(map);
    return *GameObject::Find(model)->GetComponent<InteractableGravyObject>();
}

}  // namespace game
