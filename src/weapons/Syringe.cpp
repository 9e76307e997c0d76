#include "weapons/Syringe.h"

#include <strings.h>

#include <iterator>
#include <string>

namespace game {

namespace {
constexpr std::string_view names[] = {"Death",  "Resurrect",  "Immortal",  "MaxScale",     "MinScale",  "Virus",
                                      "Freeze", "Rope",       "Rod",       "Rail",         "EvilCar",   "BlackHole",
                                      "X5",     "Remover",    "Glue",      "StickyRocket", "Connector", "Lava",
                                      "Heal",   "Levitation", "LavaFreeze"};
}

std::string_view NameOf(Syringe syringe) { return names[int(syringe)]; }

std::optional<Syringe> SyringeFromName(std::string_view name) {
    for (size_t i = 0; i < std::size(names); ++i)
        if (names[i].size() == name.size() && strncasecmp(names[i].data(), name.data(), name.size()) == 0)
            return Syringe(i);
    return {};
}

}  // namespace game
