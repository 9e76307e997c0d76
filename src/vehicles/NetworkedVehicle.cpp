#include "vehicles/NetworkedVehicle.h"

#include "core/Authority.h"
#include "vehicles/kit/Car.h"
#include "vehicles/kit/Trailer.h"

namespace game::Trundor {

template <class Kind> bool NetworkedVehicle<Kind>::IsSimulatedHere() const { return DecidesFor(this->gameObject); }

template class NetworkedVehicle<Car>;
template class NetworkedVehicle<Trailer>;

}  // namespace game::Trundor
