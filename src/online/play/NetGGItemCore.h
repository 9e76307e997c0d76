#pragma once

#include "engine/base/Component.h"
#include "vehicles/IVehicle.h"

namespace game::TarnwickOnline {

// Something in a room that the gravity gun may hold. The kinds differ in what the gun does with them.
class NetGGItemCore : public Component {
public:
    Ref<IVehicle> VehicleCore;

    void Wake() override { VehicleCore = Ref<IVehicle>(GetComponent<IVehicle>()); }
};

class GGItem_Actor : public NetGGItemCore {};            // a fighting character
class GGItem_Construction : public NetGGItemCore {};     // a part of a house
class GGItem_NewConstruction : public NetGGItemCore {};  // the same, not set down yet

}  // namespace game::TarnwickOnline
