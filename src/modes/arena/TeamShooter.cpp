#include "actors/CombatActorBase.h"
#include "catalogue/ChooseButton.h"
#include "modes/RoomModeRules.h"

namespace game {

namespace {

// Two teams of players and actors shoot at each other.
class TeamShooter : public BuildersRules<GameMode::Shooter5x5> {
public:
    bool FightsInTeams() const override { return true; }
    bool KeepsActors() const override { return true; }
    bool HasTab(ChapterType tab) const override { return tab != ChapterType::Bombs && BuildersRules::HasTab(tab); }
    bool HasItem(ChapterType tab, const ChooseButton& item) const override {
        return BuildersRules::HasItem(tab, item) &&
               (tab != ChapterType::Vehicles || item.gameObjectType == GameObjectType::Buggy);
    }
    bool MayErase(const GameObject& thing) const override { return !thing.GetComponent<CombatActorBase>(); }
};

const ModeRules::Registration<TeamShooter> teamShooter;

}  // namespace

}  // namespace game
