#include "actors/CombatActorBase.h"
#include "content/KelvaryBuilder.h"
#include "core/Format.h"
#include "core/ModeRules.h"
#include "engine/base/Log.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "online/session/Belongings.h"
#include "player/MessageOnTheScreen.h"

namespace game {

namespace {

// Rules of maps with plots: only the owner of a plot can build on it, and nobody can hurt him there.
class Plots : public ModeRules {
public:
    bool IsPlayed() const override { return PlotArea::AreThere(); }
    bool MayBuild(Vector3 place, const GameObject* part, std::optional<Quaternion> turn, Asks asks) const override {
        const std::string player = PlotArea::GetCurrentPlayerId();
        std::string reason;
        const bool isDenied = part ? PlotArea::TryGetBuildDeniedReason(
                                         *part, {place, turn.value_or(part->GetTransform().Rotation())}, player, reason)
                                   : PlotArea::TryGetBuildDeniedReason(place, player, reason);
        if (isDenied && asks == Asks::ToAct) LogDenied(place, player, reason);
        return !isDenied || Refuse(reason, asks);
    }
    bool MayRemove(const GameObject& thing, Asks asks) const override {
        return !PlotArea::IsBuildingProtectedFromErase(thing) || Refuse("This building is protected by plot.", asks);
    }
    // Clearing the map doesn't remove what the player has placed on his own plot.
    bool MayErase(const GameObject& thing) const override {
        const bool staysNowhere = thing.GetComponentInParent<CombatActorBase>(true) || thing.GetComponent<Wreckage>();
        if (!staysNowhere && IsSafeAt(thing.GetTransform().Position())) return false;
        return !PlotArea::IsBuildingProtectedFromErase(thing) &&
               !(thing.GetComponent<KelvaryBuilder>() && PlotArea::IsInsideAnyPlot(thing.GetTransform().Position()));
    }
    bool IsSafeAt(Vector3 place) const override {
        return PlotArea::IsPlayerProtectedAt(place, PlotArea::GetCurrentPlayerId());
    }

private:
    static void LogDenied(Vector3 place, const std::string& player, const std::string& reason) {
        if (PlotArea * plot; PlotArea::TryGetPlotAt(place, plot))
            Log::Info(Format("[PlotArea] Build denied. plot={0}, owner={1}, player={2}, reason={3}", plot->_plotId,
                             plot->_ownerId, player, reason));
    }
    static bool Refuse(const std::string& reason, Asks asks) {
        MessageOnTheScreen* message = MessageOnTheScreen::Instance();
        if (message && asks == Asks::ToAct) message->ShowMesage(reason);
        return false;
    }
};

const ModeRules::Registration<Plots> plots;

}  // namespace

}  // namespace game
