#include "core/ModeRules.h"
#include "engine/base/Scenes.h"
#include "modes/party/steal/Brainrot.h"

namespace game {

namespace {

// The player and bots steal characters from each other, on foot and without weapons.
class StealMode : public ModeRules {
public:
    bool IsPlayed() const override { return GetScenes().Find("StealBrainrot"); }
    bool IsBareHanded() const override { return true; }
    bool HasJetpack() const override { return false; }
    bool MayRemove(const GameObject& thing, Asks) const override { return !TakesPart(thing); }
    bool MayErase(const GameObject& thing) const override { return !TakesPart(thing); }

private:
    static bool TakesPart(const GameObject& thing) {
        return thing.GetComponentInParent<Logic::StealMode::IStealModePlayer>() ||
               thing.GetComponentInParent<Logic::StealMode::Brainrot>();
    }
};

const ModeRules::Registration<StealMode> stealMode;

}  // namespace

}  // namespace game
