#pragma once

#include <string_view>

#include "weapons/WeaponType.h"

namespace game::Ombrevo::Kestrune {

// The name as it stands in the enumeration. Preferences are stored by it.
std::string_view NameOf(WeaponType type);

}  // namespace game::Ombrevo::Kestrune
