#include "engine/base/Scenes.h"
#include "modes/RoomModeRules.h"
#include "modes/arena/SoccerMatchManager.h"

namespace game {

namespace {

// Cars and players chase a ball. Nothing may be placed on the pitch.
class Soccer : public RoomModeRules<GameMode::Soccer> {
public:
    bool IsPlayed() const override {
        return RoomModeRules::IsPlayed() || SoccerMatchManager::Instance() || GetScenes().Find("SoccerPlay");
    }
    bool MayPlace(Vector3 place, Asks asks) const override {
        const Ref<SoccerMatchManager> match(SoccerMatchManager::Instance());
        std::string reason;
        if (!match || match->CanPlaceObjectAt(place, asks == Asks::ToAct, reason)) return true;
        if (asks == Asks::ToAct) match->ShowPlacementDeniedMessage(reason);
        return false;
    }
    bool ChangesView() const override { return false; }
    bool TankShotsAreAccidents() const override { return true; }
};

const ModeRules::Registration<Soccer> soccer;

}  // namespace

}  // namespace game
