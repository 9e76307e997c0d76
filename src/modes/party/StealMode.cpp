#include "engine/base/Scenes.h"
#include "modes/ModeRules.h"

namespace game {

namespace {

// The player and bots steal from each other, on foot and with bare hands.
class StealMode : public ModeRules {
public:
    bool IsPlayed() const override { return GetScenes().Find("StealBrainrot"); }
    bool IsBareHanded() const override { return true; }
    bool HasJetpack() const override { return false; }
};

const ModeRules::Registration<StealMode> stealMode;

}  // namespace

}  // namespace game
