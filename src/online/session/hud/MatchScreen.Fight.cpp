// Builds the parts of the play screen for fights: signs for hits and kills, the warning when a gun runs dry, and the
// scope of a rifle. Also the notice of what is played, the black screen at the beginning, and the warning for a player
// who does nothing.

#include "online/session/hud/MatchScreen.h"
#include "engine/ui/CanvasBrush.h"
#include "online/session/hud/NetLimitsDrawer.h"
#include "online/session/hud/bl_AFK.h"
#include "online/session/hud/bl_AmmoIndicatorUI.h"
#include "online/session/hud/bl_Crosshair.h"
#include "online/session/hud/bl_LocalKillNotifier.h"
#include "online/session/hud/bl_MatchInformationDisplay.h"
#include "online/session/hud/bl_ScopeUI.h"
#include "online/session/hud/bl_UIReferences.h"
#include "player/DamageDirection.h"
#include "player/PlatedText.h"
#include "player/ViewController.h"

namespace game::TarnwickOnline::MatchScreen {

using namespace Widgets;

namespace {

Text& AddLine(GameObject& parent, const char* name, float size, float y, float width = 520) {
    auto& text = Label(parent, name, "", size);
    text.GetRect().Pin(top, {0, y}, {width, size * 1.4f});
    text.isTarget = false;
    text.outline = 1;
    return text;
}

CanvasGroup& AddGroup(GameObject& object) {
    auto& group = object.AddComponent<CanvasGroup>();
    group.alpha = 0;
    group.blocksPointers = false;
    return group;
}

// The picture of a scope: black but for a round hole in the middle, with a fine cross in it.
class ScopePicture : public Graphic {
public:
    void Paint(CanvasBrush& brush) override {
        const Rect all = GetRect().LocalRect();
        const Vector2 middle = all.Center();
        const float radius = all.height * 0.46f, far = all.width + all.height;
        constexpr int steps = 72;
        std::vector<PaintVertex> dark;
        const auto at = [&](int step, float distance) {
            const float angle = float(step) / steps * 6.2831853f;
            return middle + Vector2(std::sin(angle), std::cos(angle)) * distance;
        };
        const auto ring = [&](float inner, float outer, Color from, Color to) {
            for (int i = 0; i < steps; ++i) {
                const PaintVertex a{at(i, inner), {}, from}, b{at(i, outer), {}, to}, c{at(i + 1, outer), {}, to},
                    d{at(i + 1, inner), {}, from};
                dark.insert(dark.end(), {a, b, c, a, c, d});
            }
        };
        ring(radius * 0.93f, radius, Color(0, 0, 0, 0), Color::Black);
        ring(radius, far, Color::Black, Color::Black);
        brush.Triangles(nullptr, dark);
        brush.Quad(nullptr, {middle.x - radius, middle.y - 0.75f, 2 * radius, 1.5f}, {}, Color::Black);
        brush.Quad(nullptr, {middle.x - 0.75f, middle.y - radius, 1.5f, 2 * radius}, {}, Color::Black);
        brush.Quad(nullptr, {middle.x - 1.5f, middle.y - 1.5f, 3, 3}, {}, Danger);
    }
};

}  // namespace

void AddHitMarker(GameObject& crosshair) {
    auto& rect = Place(crosshair, "HitMarker");
    rect.Pin(middle, {}, {60, 60});
    rect.gameObject.AddComponent<bl_Crosshair>().isTarget = false;
}

void AddKillNotice(GameObject& screen) {
    auto& place = Place(screen, "KillNotice");
    place.Pin(middle, {0, -155}, {520, 120});
    auto& notice = place.gameObject.AddComponent<bl_LocalKillNotifier>([&](bl_LocalKillNotifier& made) {
        made.staticNotification = AddGroup(place.gameObject);
        made.ExtraText = AddLine(place.gameObject, "How", 18, 0);
        made.NameText = AddLine(place.gameObject, "Name", 28, -22);
        made.ValueText = AddLine(place.gameObject, "Score", 18, -60);
    });
    notice.ExtraText->color = Danger;
    notice.ValueText->GetRect().SetSizeDelta({520, 50});
    notice.ValueText->color = Accent;
}

// The arrow that points to an attacker stays longer than offline. The warning is hidden in vehicles, which have other
// guns.
void AddAmmoWarning(GameObject& screen) {
    if (auto* arrow = screen.GetComponentInChildren<DamageDirection>(true)) arrow->seconds = 3;
    auto& text = Label(screen, "AmmoWarning", "", 22);
    text.GetRect().Pin(middle, {0, -70}, {300, 32});
    text.isTarget = false;
    text.outline = 1;
    screen.AddComponent<bl_AmmoIndicatorUI>([&](bl_AmmoIndicatorUI& made) {
        made.indicatorText = text;
        made.m_warninColor = Accent;
        made.m_alertColor = Danger;
    });
    if (auto* view = FindComponent<ViewController>()) view->characterView.emplace_back(text.gameObject);
}

// The scope lies below all controls.
void AddScope(GameObject& screen) {
    auto& place = Place(screen, "Scope");
    place.Stretch(-400, 0, -400, 0);  // wider than the canvas, so that wide screens are covered, too
    place.transform.SetAsFirstSibling();
    place.gameObject.AddComponent<ScopePicture>().isTarget = false;
    auto& scope = screen.AddComponent<bl_ScopeUI>();
    scope.scopeAlpha = AddGroup(place.gameObject);
    scope.content = place.gameObject;
    auto& distance = Label(place.gameObject, "Distance", "", 20, {0, 0.5f});
    distance.GetRect().Pin(middle, {110, -22}, {160, 30});
    distance.isTarget = false;
    distance.outline = 1;
    place.gameObject.SetActive(false);
    screen.AddComponent<bl_SniperScope>().DistanceText = distance;
}

void AddMatchInformation(GameObject& screen) {
    auto& place = Place(screen, "MatchInformation");
    place.Pin(middle, {0, 132}, {520, 130});  // below the panels of all modes
    place.gameObject.AddComponent<bl_MatchInformationDisplay>([&](bl_MatchInformationDisplay& made) {
        made.RootAlpha = AddGroup(place.gameObject);
        made.MapNameText = AddLine(place.gameObject, "Map", 40, 0);
        made.GameModeText = AddLine(place.gameObject, "Mode", 22, -52);
        made.GameModeText->color = Accent;
        made.DateText = AddLine(place.gameObject, "Date", 18, -82);
        made.TeamText = AddLine(place.gameObject, "Team", 18, -104);
    });
}

void AddLimits(GameObject& screen) {
    auto& text = PlatedText::Add(screen, "NetLimits", 18, {0, 0.5f});
    text.GetRect().Pin({0, 1}, {110, -129}, {350, 26});
    screen.AddComponent<NetLimitsDrawer>()._label = text;
}

// The warning has a canvas of its own, as it counts and warns whatever screen is open.
void AddIdleWarning() {
    Canvas& canvas = CreateCanvas("IdleWarning", 25);
    auto& text = AddLine(canvas.gameObject, "Text", 28, -220, 900);
    text.color = Danger;
    canvas.gameObject.AddComponent<bl_AFK>([&](bl_AFK& made) { made.afkText = text; });
}

void AddBlackScreen() {
    Canvas& canvas = CreateCanvas("BlackScreen", 2);  // below the controls, which stay
    auto& black = Panel(canvas.gameObject, "Black", Color::Black, 1);
    black.GetRect().Stretch(-40, -40, -40, -40);
    black.isTarget = false;
    canvas.gameObject.AddComponent<bl_UIReferences>().blackScreen = black;
}

}  // namespace game::TarnwickOnline::MatchScreen
