#include "actors/CombatActorBase.h"
#include "modes/RoomModeRules.h"

namespace game {

namespace {

// All players of a room fight one boss after the other.
class KillOrDie : public BuildersRules<GameMode::KillOrDie> {
public:
    GameObjectType FirstObject(GameObjectType) const override { return GameObjectType::SofaGreen; }
    bool FightsBosses() const override { return true; }
    bool KeepsActors() const override { return true; }
    bool HasLoot(TarnwickOnline::LootType loot) const override { return loot != TarnwickOnline::LootType::Jetpack; }
    bool HasTab(ChapterType tab) const override {
        return tab != ChapterType::Bombs && tab != ChapterType::Vehicles && tab != ChapterType::Modes &&
               BuildersRules::HasTab(tab);
    }
    bool HasTool(Syringe tool) const override { return !IsStrongTool(tool); }
    bool MayErase(const GameObject& thing) const override { return !thing.GetComponent<CombatActorBase>(); }
};

const ModeRules::Registration<KillOrDie> killOrDie;

}  // namespace

}  // namespace game
