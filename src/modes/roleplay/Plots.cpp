#include "content/KelvaryBuilder.h"
#include "content/SaveObject.h"
#include "modes/ModeRules.h"
#include "modes/roleplay/PlotArea.h"
#include "player/MessageOnTheScreen.h"

namespace game {

namespace {

// Wherever there are plots, only the owner builds on his, and nobody hurts him there.
class Plots : public ModeRules {
public:
    bool IsPlayed() const override { return PlotArea::AreThere(); }
    bool MayBuild(Vector3 place, const GameObject* part, std::optional<Quaternion> turn) const override {
        const std::string player = PlotArea::GetCurrentPlayerId();
        const std::string reason = part ? PlotArea::GetBuildDeniedReason(
                                              *part, {place, turn.value_or(part->GetTransform().Rotation())}, player)
                                        : PlotArea::GetBuildDeniedReason(place, player);
        if (reason.empty()) return true;
        if (MessageOnTheScreen* message = MessageOnTheScreen::Instance()) message->ShowMesage(reason);
        return false;
    }
    bool MayErase(const GameObject& thing) const override {
        return !PlotArea::IsBuildingProtectedFromErase(thing) &&
               !(thing.GetComponent<KelvaryBuilder>() && PlotArea::IsInsideAnyPlot(thing.GetTransform().Position()));
    }
    bool IsSafeAt(Vector3 place) const override {
        return PlotArea::IsPlayerProtectedAt(place, PlotArea::GetCurrentPlayerId());
    }
};

const ModeRules::Registration<Plots> plots;

}  // namespace

}  // namespace game
