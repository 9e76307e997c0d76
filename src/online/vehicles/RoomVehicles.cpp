#include "online/vehicles/RoomVehicles.h"

#include <algorithm>

namespace game {

static std::vector<RoomVehicle>& Registered() {
    static std::vector<RoomVehicle> all;
    return all;
}

RoomVehicle::RoomVehicle(std::string name, std::string title, std::string folder)
    : name(std::move(name)), title(std::move(title)), folder(std::move(folder)) {
    auto& all = Registered();
    all.insert(std::ranges::upper_bound(all, this->name, {}, &RoomVehicle::name), *this);
}

const std::vector<RoomVehicle>& RoomVehicle::All() { return Registered(); }

const RoomVehicle* RoomVehicle::Find(std::string_view name) {
    const auto found = std::ranges::find(All(), name, &RoomVehicle::name);
    return found == All().end() ? nullptr : &*found;
}

}  // namespace game
