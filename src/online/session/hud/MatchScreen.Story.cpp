// Builds the parts of the play screen that tell how the match goes: who killed whom, notices, what can be done here,
// and the end of a round.

#include "online/session/hud/MatchScreen.h"
#include "core/Glyphs.h"
#include "online/session/hud/bl_InputInteractionIndicator.h"
#include "online/session/hud/bl_KillFeedUI.h"
#include "online/session/hud/bl_RoomNotificationsUI.h"
#include "online/session/hud/bl_RoundFinishScreen.h"

namespace game::TarnwickOnline::MatchScreen {

using namespace Widgets;

namespace {

// A dark strip that is as wide as its contents.
GameObject& AddLine(GameObject& list, const char* name) {
    auto& line = Panel(list, name, PanelColor, 8);
    line.isTarget = false;
    auto& row = line.gameObject.AddComponent<HorizontalLayout>();
    row.controlsWidth = row.controlsHeight = true;
    row.left = row.right = 10;
    row.top = row.bottom = 4;
    row.spacing = Step;
    row.alignment = middle;
    line.gameObject.SetActive(false);
    return line.gameObject;
}

Text& AddWord(GameObject& line, const char* name) {
    auto& word = Label(line, name, "", 18);
    word.isTarget = false;
    TextStyle style = word.Style();
    style.wraps = false;
    word.SetStyle(style);
    return word;
}

Image& AddSign(GameObject& line, const char* name, SpriteRef sprite, Vector2 size) {
    auto& sign = Picture(line, name, std::move(sprite));
    sign.isTarget = false;
    sign.preserveAspect = true;
    sign.gameObject.AddComponent<LayoutElement>().preferredSize = size;
    return sign;
}

VerticalLayout& AddList(GameObject& screen, const char* name, Vector2 corner, Vector2 place, Vector2 size) {
    auto& rect = Place(screen, name);
    rect.Pin(corner, place, size);
    auto& column = rect.gameObject.AddComponent<VerticalLayout>();
    column.controlsWidth = column.controlsHeight = true;
    column.spacing = 4;
    column.alignment = corner;
    return column;
}

}  // namespace

// The list lies below the buttons of the events.
void AddKillFeed(GameObject& screen) {
    GameObject& list = AddList(screen, "KillFeed", upperRight, {-20, -248}, {460, 200}).gameObject;
    GameObject& line = AddLine(list, "Line");
    auto& binding = line.AddComponent<bl_KillFeedUIBinding>();
    binding.Alpha = line.AddComponent<CanvasGroup>();
    binding.Alpha->blocksPointers = false;
    binding.KillerText = AddWord(line, "Killer");
    binding.WeaponIconImg = AddSign(line, "Weapon", nullptr, {52, 24});
    binding.WeaponText = AddWord(line, "WeaponName");
    binding.WeaponText->color = Color::White.WithAlpha(0.75f);
    binding.KillTypeImage = AddSign(line, "HeadShot", Glyph("skull"), {20, 20}).gameObject;
    binding.KilledText = AddWord(line, "Killed");
    list.AddComponent<bl_KillFeedUI>().KillfeedPrefab = line;
}

void AddNotices(GameObject& screen) {
    GameObject& list = AddList(screen, "Notices", left, {104, -70}, {360, 120}).gameObject;
    GameObject& line = AddLine(list, "Notice");
    line.AddComponent<bl_UILeftNotifier>().text = AddWord(line, "Text");
    auto& notices = list.AddComponent<bl_RoomNotificationsUI>();
    notices.listHandler.PoolCount = 4;
    notices.listHandler.Prefab = line;
    notices.listHandler.Panel = list.GetTransform();
}

void AddInteraction(GameObject& screen) {
    auto& button = MakeButton(screen, "InteractButton", "", PanelColor);
    button.GetComponent<CanvasRect>()->Pin(middle, {0, -105}, {300, 52});
    auto& indicator = screen.AddComponent<bl_InputInteractionIndicator>();
    auto& key = Panel(button.gameObject, "Key", Accent, 8);
    key.isTarget = false;
    key.GetRect().Pin(left, {8, 0}, {48, 36});
    indicator.inputNameText = Label(key.gameObject, "Text", "", 20);
    indicator.inputNameText->GetRect().Stretch(2, 0, 2, 0);
    indicator.inputNameText->smallestSize = 10;
    indicator.inputNameText->color = OnAccent;
    indicator.descriptionText = button.transform.Find("Label")->GetComponent<Text>();
    indicator.descriptionText->GetRect().Stretch(64, 0, 12, 0);
    indicator.descriptionText->smallestSize = 12;
    indicator.content = button.gameObject;
    button.OnClick.Add(indicator, &bl_InputInteractionIndicator::OnClick);
    button.gameObject.SetActive(false);
}

// The screen at the end of a round has a canvas of its own, and so stays while the play screen is hidden.
void AddRoundFinish() {
    Canvas& canvas = CreateCanvas("RoundFinish", 24);
    auto& panel = Panel(canvas.gameObject, "Content");
    panel.GetRect().Pin(middle, {0, 40}, {560, 200});
    const auto line = [&](const char* name, float size, float y) -> Text& {
        auto& text = Label(panel.gameObject, name, "", size);
        text.GetRect().Pin(top, {0, y}, {528, size * 1.4f});
        text.smallestSize = 14;
        return text;
    };
    auto& finish = canvas.gameObject.AddComponent<bl_RoundFinishScreen>();
    finish.FinalWinnerText = line("Winner", 32, -16);
    finish.FinalWinnerText->color = Accent;
    finish.FinalUIText = line("Next", 22, -76);
    finish.FinalCountText = line("Count", 48, -112);
    finish.content = panel.gameObject;
    panel.gameObject.SetActive(false);
}

}  // namespace game::TarnwickOnline::MatchScreen
