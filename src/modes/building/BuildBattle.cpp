#include "modes/RoomModeRules.h"

namespace game {

namespace {

// Each player builds alone, and the others judge the result.
class BuildBattle : public BuildersRules<GameMode::BuildBattle> {
public:
    bool HasTab(ChapterType tab) const override { return tab != ChapterType::Bombs && BuildersRules::HasTab(tab); }
    bool KeepsThingsApart() const override { return true; }
    bool HasGuns() const override { return false; }
    bool HasCraftGuns() const override { return false; }
    bool HasLoot(TarnwickOnline::LootType) const override { return false; }
};

const ModeRules::Registration<BuildBattle> buildBattle;

}  // namespace

}  // namespace game
