#include "content/KelvaryBuilder.h"
#include "content/SaveObject.h"
#include "modes/ModeRules.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "player/MessageOnTheScreen.h"

namespace game {

namespace {

// Wherever there are plots, only the owner builds on his, and nobody hurts him there.
class Plots : public ModeRules {
public:
    bool IsPlayed() const override { return PlotArea::AreThere(); }
    bool MayBuild(Vector3 place, const GameObject* part, std::optional<Quaternion> turn, Asks asks) const override {
        const std::string player = PlotArea::GetCurrentPlayerId();
        const std::string reason = part ? PlotArea::GetBuildDeniedReason(
                                              *part, {place, turn.value_or(part->GetTransform().Rotation())}, player)
                                        : PlotArea::GetBuildDeniedReason(place, player);
        return reason.empty() || Refuse(reason, asks);
    }
    bool MayRemove(const GameObject& thing, Asks asks) const override {
        return !PlotArea::IsBuildingProtectedFromErase(thing) || Refuse("This building is protected by plot.", asks);
    }
    bool MayErase(const GameObject& thing) const override {
        return !PlotArea::IsBuildingProtectedFromErase(thing) &&
               !(thing.GetComponent<KelvaryBuilder>() && PlotArea::IsInsideAnyPlot(thing.GetTransform().Position()));
    }
    bool IsSafeAt(Vector3 place) const override {
        return PlotArea::IsPlayerProtectedAt(place, PlotArea::GetCurrentPlayerId());
    }

private:
    static bool Refuse(const std::string& reason, Asks asks) {
        MessageOnTheScreen* message = MessageOnTheScreen::Instance();
        if (message && asks == Asks::ToAct) message->ShowMesage(reason);
        return false;
    }
};

const ModeRules::Registration<Plots> plots;

}  // namespace

}  // namespace game
