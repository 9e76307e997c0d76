#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "modes/RoomModeRules.h"
#include "modes/roleplay/ATM_UI.h"
#include "player/MainUIManager.h"

namespace game {

static const PlayLayer cashMachinesScreen(421, "Cash Machines", [](Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    if (!IsRoomOf(GameMode::RolePlay) || !hud || !hud->mainPlayScreen) return;
    auto& offer = UIOffer::Build(*hud->mainPlayScreen, "CashMachineOffer", Glyph("coins"), "Cash machine",
                                 "Watch an ad and get 25 coins.", "25 coins");
    offer.gameObject.AddComponent<ATM_UI>()._atmOffer = offer;
});

}  // namespace game
