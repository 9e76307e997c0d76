#include "core/ModeRules.h"
#include "engine/base/Scenes.h"

namespace game {

namespace {

// An empty room in which the player combines several things into one.
class CompositionRoom : public ModeRules {
public:
    bool IsPlayed() const override { return GetScenes().Find("KelvaryRoom"); }
    bool BuildsCompositions() const override { return true; }
    bool HasTab(ChapterType tab) const override {
        using enum ChapterType;
        return tab != Morph && tab != Magic && tab != Modes && tab != Weapons;
    }
    ChapterType FirstTab(ChapterType) const override { return ChapterType::Buildings; }
};

const ModeRules::Registration<CompositionRoom> compositionRoom;

}  // namespace

}  // namespace game
