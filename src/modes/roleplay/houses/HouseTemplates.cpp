// Templates of the houses that players can buy. Each is described by the file of its name in assets/maps/houses.
#include <algorithm>

#include "engine/data/Resources.h"
#include "modes/roleplay/houses/HouseDoor.h"
#include "modes/roleplay/houses/Property.h"
#include "modes/roleplay/houses/PropertyConfig.h"
#include "world/MapBuilder.h"

namespace game {

namespace {

// Makes a house whose colliders are off until it has risen; a single box stands in for them.
GameObject* MakeBoughtHouse(const std::string& name) {
    const auto& all = PropertyConfig::All();
    const auto config = std::ranges::find(all, name, &PropertyConfig::propertyName);
    GameObject* house = config == all.end() ? nullptr : MapBuilder().MakeHouse(name);
    if (!house) return nullptr;
    for (Transform* part : house->GetTransform().Children())
        for (Transform* child : part->Children())
            if (child->Name().starts_with("Door"))
                child->gameObject.AddComponent<HouseDoor>().leaf = child->GetComponent<Collider>();
    for (auto* solid : house->GetComponentsInChildren<Collider>(true)) solid->SetEnabled(false);
    auto& inside = *house->GetTransform().Find("Ceilings")->GetComponent<BoxCollider>();
    auto& box = house->AddComponent<BoxCollider>();
    box.SetSize(inside.Size());
    box.SetCenter(inside.transform.LocalPosition());
    auto& property = house->AddComponent<Property>();
    property.propertyId = config->propertyId;
    property.zone = inside;
    property.boxCollider = box;
    property.furnishing = house->GetTransform().Find("Furnishing")->gameObject;
    return house;
}

std::vector<std::string> HouseNames() {
    std::vector<std::string> names;
    for (const PropertyConfig& house : PropertyConfig::All()) names.push_back(house.propertyName);
    return names;
}

const ResourceMaker<GameObject> houseTemplates("Prefabs/Houses/", MakeBoughtHouse, HouseNames);

}  // namespace

}  // namespace game
