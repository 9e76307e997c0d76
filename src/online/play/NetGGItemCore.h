#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// Something that players drive in a room.
class IVehicle {
public:
    enum class VehicleType { Car, Tank, Ship };

    virtual ~IVehicle() = default;
    virtual VehicleType Type() const = 0;
};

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
