#include "online/session/hud/MatchScreen.h"

#include "core/PlayLayer.h"
#include "online/session/hud/NamePlates.h"
#include "player/MainUIManager.h"

namespace game::TarnwickOnline::MatchScreen {

namespace {

void AddNamePlates() {
    Canvas& canvas = CreateCanvas("NamePlates", 1);  // below all controls
    auto& rect = Widgets::Place(canvas.gameObject, "Plates");
    rect.Stretch();
    rect.gameObject.AddComponent<NamePlates>().isTarget = false;
}

void BuildMatchScreen(Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen) return;
    GameObject& screen = *hud->mainPlayScreen;
    AddNamePlates();
    AddKillFeed(screen);
    AddNotices(screen);
    AddRoundFinish();
    if (hud->crossHair) AddHitMarker(*hud->crossHair);
    AddKillNotice(screen);
    AddInteraction(screen);
    AddAmmoWarning(screen);
    AddScope(screen);
    AddMatchInformation(screen);
    AddLimits(screen);
    AddIdleWarning();
    AddBlackScreen();
    AddVoice(screen);
    AddChat(screen);
    AddMatchChat(screen);
}

const PlayLayer layer(410, "Match Screen", BuildMatchScreen);

}  // namespace

}  // namespace game::TarnwickOnline::MatchScreen
