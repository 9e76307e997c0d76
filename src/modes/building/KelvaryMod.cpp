#include "modes/RoomModeRules.h"

namespace game {

namespace {

// Free building with friends, with everything that is available offline.
class KelvaryMod : public RoomModeRules<GameMode::KelvaryMod> {
public:
    bool KeepsInRooms(ChapterType tab) const override { return tab == ChapterType::Vehicles; }
};

const ModeRules::Registration<KelvaryMod> kelvaryMod;

}  // namespace

}  // namespace game
