// The score of a soccer match on the play screen, and the pictures shown to winners and losers.
#include <map>

#include "core/GameStatus.h"
#include "core/PlayLayer.h"
#include "engine/base/Scenes.h"
#include "engine/render/Palette.h"
#include "engine/render/PictureMaker.h"
#include "modes/arena/SoccerUI.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/session/NetCore.h"
#include "player/HudBuilder.h"

namespace game {

namespace {

using namespace Widgets;
using namespace HudBuilder;

Color Blue() { return *PaletteColor("blue"); }
Color Red() { return *PaletteColor("red"); }

// Two coloured halves; the half of the player's team has a frame.
SpriteRef DrawScoreBoard(bool ownIsLeft) {
    PictureMaker board(480, 120);
    const auto half = [](float side) { return PictureShape::Box({side * 1.98f, 0}, {3.9f, 1.9f}, 0.3f); };
    board.Paint(half(-1), {Shade(Blue(), -1), Blue()});
    board.Paint(half(1), {Shade(Red(), -1), Red()});
    board.Paint(half(ownIsLeft ? -1 : 1).Outline(0.16f), Color::White);
    return MakeSprite(board.Picture());
}

// Capital letters as lines, in a box of width 1 and height 2.
const std::map<char, std::vector<std::vector<Vector2>>> letters{
    {'Y', {{{0, 2}, {0.5f, 1}, {1, 2}}, {{0.5f, 1}, {0.5f, 0}}}},
    {'O', {{{0, 0.3f}, {0, 1.7f}, {0.3f, 2}, {0.7f, 2}, {1, 1.7f}, {1, 0.3f}, {0.7f, 0}, {0.3f, 0}, {0, 0.3f}}}},
    {'U', {{{0, 2}, {0, 0.3f}, {0.3f, 0}, {0.7f, 0}, {1, 0.3f}, {1, 2}}}},
    {'W', {{{0, 2}, {0.2f, 0}, {0.5f, 1.2f}, {0.8f, 0}, {1, 2}}}},
    {'I', {{{0.5f, 2}, {0.5f, 0}}}},
    {'N', {{{0, 0}, {0, 2}, {1, 0}, {1, 2}}}},
    {'L', {{{0, 2}, {0, 0}, {0.9f, 0}}}},
    {'S',
     {{{1, 1.7f}, {0.7f, 2}, {0.3f, 2}, {0, 1.7f}, {0, 1.3f}, {1, 0.7f}, {1, 0.3f}, {0.7f, 0}, {0.3f, 0}, {0, 0.3f}}}},
    {'E', {{{0.9f, 2}, {0, 2}, {0, 0}, {0.9f, 0}}, {{0, 1}, {0.7f, 1}}}},
};

void Write(PictureMaker& picture, std::string_view text, Color color) {
    constexpr float size = 0.25f, step = 1.45f * size;
    float x = -step * float(text.size()) / 2 + (step - size) / 2;
    for (const char letter : text) {
        if (const auto known = letters.find(letter); known != letters.end())
            for (auto line : known->second) {
                for (Vector2& point : line) point = Vector2(x, -0.86f) + point * size;
                const auto stroke = PictureShape::Stroke(line, 0.12f, false);
                picture.Paint(stroke.Grown(0.05f), OnAccent);
                picture.Paint(stroke, color);
            }
        x += step;
    }
}

SpriteRef DrawVictory() {
    PictureMaker picture(560, 360);
    picture.Paint(PictureShape::Circle({0, 0.2f}, 0.95f), Accent.WithAlpha(0.35f), 0.7f);
    const auto cup = PictureShape::Polygon({{-0.36f, 0.85f}, {0.36f, 0.85f}, {0.2f, 0.2f}, {-0.2f, 0.2f}}) |
                     PictureShape::Ellipse({0, 0.3f}, {0.27f, 0.2f}) | PictureShape::Box({0, 0.06f}, {0.1f, 0.3f}) |
                     PictureShape::Box({0, -0.1f}, {0.46f, 0.13f}, 0.04f);
    const auto handle = PictureShape::Ellipse({0.38f, 0.58f}, {0.17f, 0.2f}).Outline(0.07f);
    const auto all = handle | handle.Mirrored() | cup;
    picture.Paint(all.Grown(0.05f), OnAccent);
    picture.Paint(all, {Shade(Accent, -1), Accent});
    Write(picture, "YOU WIN", Accent);
    return MakeSprite(picture.Picture());
}

// Draws a ball without air.
SpriteRef DrawDefeat() {
    PictureMaker picture(560, 360);
    const auto ball =
        PictureShape::Ellipse({0, 0.22f}, {0.62f, 0.4f}) - PictureShape::Ellipse({0.1f, 0.72f}, {0.36f, 0.26f});
    picture.Paint(PictureShape::Ellipse({0, -0.16f}, {0.75f, 0.1f}), OnAccent.WithAlpha(0.6f), 0.1f);
    picture.Paint(ball.Grown(0.05f), OnAccent);
    picture.Paint(ball, {*PaletteColor("grey"), Color::White});
    for (const Vector2 patch : {Vector2(-0.3f, 0.22f), {0.28f, 0.1f}, {-0.02f, 0.02f}})
        picture.Paint(PictureShape::Ellipse(patch, {0.13f, 0.09f}) & ball, *PaletteColor("navy"));
    Write(picture, "YOU LOSE", Color::White);
    return MakeSprite(picture.Picture());
}

bool IsSoccerPlayed() {
    const auto& room = TarnwickOnline::NetCore::LastSelectedRoom();
    return GetScenes().Find("SoccerPlay") ||
           (GameStatus::IsOnline() &&
            TarnwickOnline::MultiplayerRoomPlayerLimits::IsSoccerRoom(room.Mode, room.MapName));
}

GameObject& AddTeamMark(GameObject& parent, const char* name, const char* text, Color color) {
    auto& mark = Panel(parent, name, color.WithAlpha(0.9f), 8);
    mark.GetRect().Pin({0.5f, 0}, {0, -22}, {132, 24});
    mark.isTarget = false;
    auto& label = Label(mark.gameObject, "Text", text, 15);
    label.GetRect().Stretch();
    label.isTarget = false;
    return mark.gameObject;
}

void BuildScore(Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen || !IsSoccerPlayed()) return;
    auto& board = Picture(*hud->mainPlayScreen, "SoccerScore", nullptr);
    board.isTarget = false;
    board.GetRect().Pin(top, {12, -30}, {256, 64});  // beside the coins
    const auto addGoals = [&](const char* name, float x) -> Text& {
        auto& text = Label(board.gameObject, name, "0", 42);
        text.GetRect().Pin(middle, {x, 0}, {110, 60});
        text.isTarget = false;
        return text;
    };
    if (Transform* message = hud->mainPlayScreen->GetTransform().Find("Message")) {
        auto& window = *message->GetComponent<CanvasRect>();
        window.SetAnchoredPosition(window.AnchoredPosition() + Vector2(0, -26));  // below the mark of the player's team
    }
    // The ring that shows how long the player stays a monster.
    if (Transform* ring = hud->mainPlayScreen->GetTransform().Find("MorphTimer"))
        ring->GetComponent<CanvasRect>()->SetAnchoredPosition({196, -16});  // beside the score
    auto& result = Picture(*hud->mainPlayScreen, "SoccerResult", nullptr);
    result.isTarget = false;
    result.GetRect().Pin(middle, {0, 60}, {560, 360});
    board.gameObject.AddComponent<SoccerUI>([&](SoccerUI& score) {
        score._scoreBackground = board;
        score._backScoreLeft = DrawScoreBoard(true);
        score._backScoreRight = DrawScoreBoard(false);
        score._teamAScoreText = addGoals("TeamA", -62);
        score._teamBScoreText = addGoals("TeamB", 62);
        score._teamBlue = AddTeamMark(board.gameObject, "TeamBlue", "You are blue", Blue());
        score._teamRed = AddTeamMark(board.gameObject, "TeamRed", "You are red", Red());
        score._winLosePanel = result.gameObject;
        score._winLoseImage = result;
        score._youWin = DrawVictory();
        score._youLose = DrawDefeat();
        board.sprite = score._backScoreLeft;
    });
}

const PlayLayer score(396, "Soccer Score", BuildScore);

}  // namespace

}  // namespace game
