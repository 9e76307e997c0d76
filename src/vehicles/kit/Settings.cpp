#include "vehicles/kit/Settings.h"

#include "engine/data/Resources.h"

namespace game::Trundor {

const GameBalance::Settings& B::Settings() {
    static const GameBalance::Settings none;
    const auto settings = Resources().Load<GameBalance::Settings>("Settings");
    return settings ? *settings : none;
}

}  // namespace game::Trundor
