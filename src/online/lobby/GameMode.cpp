#include "online/lobby/GameMode.h"

namespace game {

std::string_view LabelOf(GameMode mode) {
    switch (mode) {
        case GameMode::FreeMode: return "Free Mode";
        case GameMode::BuildBattle: return "Build Battle";
        case GameMode::KelvaryMod: return "Kelvary Mod";
        case GameMode::Shooter5x5: return "Shooter 5x5";
        case GameMode::KillOrDie: return "Kill Or Die";
        case GameMode::SquidGame: return "Red-Green";
        case GameMode::SprankMode: return "Sprank Mod";
        case GameMode::RolePlay: return "Roleplay";
        case GameMode::Soccer: return "Soccer";
    }
    return "";
}

}  // namespace game
