#include "modes/RoomModeRules.h"

namespace game {

namespace {

// Free building with friends: everything that there is offline.
class KelvaryMod : public RoomModeRules<GameMode::KelvaryMod> {
public:
    bool KeepsInRooms(ChapterType tab) const override { return tab == ChapterType::Vehicles; }
};

const ModeRules::Registration<KelvaryMod> kelvaryMod;

}  // namespace

}  // namespace game
