#include "online/session/hud/MatchScreen.h"

#include "core/PlayLayer.h"
#include "player/MainUIManager.h"

namespace game::TarnwickOnline::MatchScreen {

namespace {

void BuildMatchScreen(Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen) return;
    GameObject& screen = *hud->mainPlayScreen;
    AddKillFeed(screen);
    AddNotices(screen);
    AddInteraction(screen);
    AddRoundFinish();
}

const PlayLayer layer(410, "Match Screen", BuildMatchScreen);

}  // namespace

}  // namespace game::TarnwickOnline::MatchScreen
