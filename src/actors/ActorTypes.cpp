#include "actors/ActorTypes.h"

#include <array>

namespace game {

namespace {

template <size_t count> std::string_view At(const std::array<std::string_view, count>& names, int number) {
    return number >= 0 && number < int(count) ? names[number] : std::string_view();
}

}  // namespace

std::string_view NameOf(TypeOfActor type) {
    static constexpr std::array<std::string_view, 7> names{"Player",  "Vorlims",  "Allias",  "Enemies",
                                                           "Animals", "Parasite", "Monsters"};
    return At(names, int(type));
}

std::string_view NameOf(ActorBehaviorType type) {
    static constexpr std::array<std::string_view, 8> names{"None",     "Default",    "OnFire", "Dancer",
                                                           "Civilian", "GangMember", "Angel",  "Loner"};
    return At(names, int(type));
}

std::string_view NameOf(AnimationType type) {
    static constexpr std::array<std::string_view, 5> names{"Idle", "Run", "Fight", "Death", "SuperPower"};
    return At(names, int(type));
}

std::string_view CombatActors::StatusEffects::NameOf(StatusEffectType type) {
    static constexpr std::array<std::string_view, 12> names{
        "None",    "Death", "Frozen", "GrabbedGravityGun", "Levitation",  "Fall", "ControlledByTornado",
        "Burning", "Virus", "Roped",  "Balloons",          "StickyRocket"};
    return At(names, int(type));
}

}  // namespace game
