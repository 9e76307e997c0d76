#include "online/vehicles/RoomVehicles.h"

#include <algorithm>

namespace game {

static std::vector<RoomVehicle>& Registered() {
    static std::vector<RoomVehicle> all;
    return all;
}

RoomVehicle::RoomVehicle(std::string name, std::string title) : name(std::move(name)), title(std::move(title)) {
    auto& all = Registered();
    all.insert(std::ranges::upper_bound(all, this->name, {}, &RoomVehicle::name), *this);
}

const std::vector<RoomVehicle>& RoomVehicle::All() { return Registered(); }

}  // namespace game
