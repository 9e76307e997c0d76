#pragma once

namespace game {

// The modes of the tool gun: what it does to the thing that it hits. Buttons are found by these names.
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

}  // namespace game
