#pragma once

#include <optional>
#include <string_view>

#include "engine/Forward.h"

namespace game {

// What the tool gun does to what it hits. Buttons are found by these names.
enum class Syringe {
    Death,
    Resurrect,
    Immortal,
    MaxScale,
    MinScale,
    Virus,
    Freeze,
    Rope,
    Rod,
    Rail,
    EvilCar,
    BlackHole,
    X5,
    Remover,
    Glue,
    StickyRocket,
    Connector,
    Lava,
    Heal,
    Levitation,
    LavaFreeze
};

std::string_view NameOf(Syringe syringe);
std::optional<Syringe> SyringeFromName(std::string_view name);  // in upper or lower case

}  // namespace game
