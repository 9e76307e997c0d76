#include "core/ServiceLocator.h"

#include "engine/base/Log.h"

namespace game::detail {

void WarnOfService(const std::string& text) { Log::Error("You have been warned that: " + text); }

}  // namespace game::detail
