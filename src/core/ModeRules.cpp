#include "core/ModeRules.h"

namespace game {

// A local variable, since modes of other files register themselves before main() in any order.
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

// Asks all rules before acting, so that no rule makes the player wait for something that another one refuses.
bool RulesInForce::Try(const std::function<bool(const ModeRules&, Asks)>& question) {
    for (const auto& mode : Modes())
        if (!question(*mode, Asks::ToKnow) && mode->IsPlayed()) return question(*mode, Asks::ToAct);
    for (const auto& mode : Modes())
        if (mode->IsPlayed()) question(*mode, Asks::ToAct);
    return true;
}

}  // namespace game
