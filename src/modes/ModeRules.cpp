#include "modes/ModeRules.h"

namespace game {

// Made before main(), by modes in any order.
static std::vector<std::unique_ptr<ModeRules>>& Modes() {
    static std::vector<std::unique_ptr<ModeRules>> modes;
    return modes;
}

void ModeRules::Register(std::unique_ptr<ModeRules> mode) { Modes().push_back(std::move(mode)); }

const std::vector<std::unique_ptr<ModeRules>>& ModeRules::All() { return Modes(); }

const RulesInForce& ModeRules::Current() {
    static const RulesInForce current;
    return current;
}

// Nobody has to wait for what another mode refuses.
bool RulesInForce::Try(const std::function<bool(const ModeRules&, Asks)>& question) {
    for (const auto& mode : Modes())
        if (!question(*mode, Asks::ToKnow) && mode->IsPlayed()) return question(*mode, Asks::ToAct);
    for (const auto& mode : Modes())
        if (mode->IsPlayed()) question(*mode, Asks::ToAct);
    return true;
}

}  // namespace game
