// Builds what the players of a room talk with: the button of the voice, the chat beside the game and the large one, and
// the short lines of the match.

#include "online/session/hud/MatchScreen.h"
#include "core/Glyphs.h"
#include "core/WindowOverGame.h"
#include "engine/platform/Platform.h"
#include "online/session/chat/Chat.h"
#include "online/session/chat/ChatView.h"
#include "online/session/chat/VoiceManager.h"
#include "online/session/chat/bl_RoomChat.h"
#include "player/HudBuilder.h"
#include "player/KeyCap.h"
#include "player/PanelWidgets.h"
#include "player/PlatedText.h"

namespace game::TarnwickOnline::MatchScreen {

using namespace Widgets;

namespace {

constexpr Vector2 smallChat{360, 120}, largeChat{440, 320};
constexpr Color chatGround{0.05f, 0.055f, 0.09f, 0.86f};  // dark, to keep red names readable

Text& AddChatLine(GameObject& view) {
    auto& line = Place(view, "Line");
    auto& text = Label(line.gameObject, "Text", "", 18, upperLeft);
    text.GetRect().Stretch();
    text.isTarget = false;
    text.outline = 1;
    line.gameObject.SetActive(false);
    return text;
}

// `whole` is the object that is shown and hidden: the panel itself, or an object that holds it.
ChatView& AddChatView(GameObject& whole, GameObject& panel, const char* field, const char* send) {
    auto& view = whole.AddComponent<ChatView>();
    view.M_CanvasGroup = whole.AddComponent<CanvasGroup>();
    view.chatItemPrefab = AddChatLine(panel);
    view._scroll = MakeScrollView(panel, "Messages");
    view._scroll->content->GetComponent<VerticalLayout>()->spacing = 2;

    auto& writing = Place(panel, "Writing");
    writing.SetAnchors({0, 0}, {1, 0});
    writing.SetPivot({0.5f, 0});
    writing.SetAnchoredPosition({0, 8});
    writing.SetSizeDelta({-16, 52});
    view.writing = writing.gameObject;
    auto& text = MakeInputField(writing.gameObject, field, "Say something");
    text.GetComponent<CanvasRect>()->Stretch(0, 0, 60, 0);
    text.label->SetFontSize(20);
    text.placeholder->SetFontSize(20);
    text.characterLimit = int(Chat::longestMessage);
    view._messageField = text;
    auto& button = MakeIconButton(writing.gameObject, send, Glyph("play"), Accent);
    button.GetComponent<CanvasRect>()->Pin({1, 0.5f}, {}, {52, 52});
    button.transform.Find("Icon")->GetComponent<Image>()->color = OnAccent;
    view._sendButton = button;
    text.confirm = button;
    whole.SetActive(false);
    return view;
}

// The full chat covers the game while it is open.
ChatView& AddFullChat() {
    Canvas& canvas = CreateCanvas("FullChat", 22);
    auto& shade = Panel(canvas.gameObject, "Shade", Color(0, 0, 0, 0.4f), 1);
    shade.GetRect().Stretch(-400, -100, -400, -100);
    shade.gameObject.AddComponent<WindowOverGame>();
    auto& panel = Panel(shade.gameObject, "Window", chatGround);
    panel.GetRect().Pin(middle, {}, {760, 560});
    ChatView& view = AddChatView(shade.gameObject, panel.gameObject, "FullChatField", "FullChatSendButton");
    view.SetLarge(true);
    view._scroll->GetComponent<CanvasRect>()->Stretch(16, 68, 16, 72);
    auto& title = Label(panel.gameObject, "Title", "Chat", 28, left);
    title.GetRect().Pin(upperLeft, {20, -8}, {300, 56});
    auto& close = MakeIconButton(panel.gameObject, "FullChatCloseButton", Glyph("close"), ControlColor);
    close.GetComponent<CanvasRect>()->Pin(upperRight, {-8, -8}, {56, 56});
    close.OnClick.Add([] { Chat::Instance()->SwitchFullChatVisibility(false); });
    return view;
}

}  // namespace

void AddChat(GameObject& screen) {
    auto& button = HudBuilder::AddCorner(screen, "ChatButton", "chat", "C", upperLeft, {20, -308});
    auto& panel = Panel(screen, "QuickChat", chatGround);
    panel.GetRect().Pin(upperLeft, {100, -160}, largeChat);
    ChatView& quick = AddChatView(panel.gameObject, panel.gameObject, "QuickChatField", "QuickChatSendButton");
    quick.M_ScaleSwitcher = quick.gameObject.AddComponent<ScaleSwitcher>();
    quick.M_ScaleSwitcher->openScale = largeChat;
    quick.M_ScaleSwitcher->closedScale = smallChat;
    auto& grow = MakeIconButton(quick.gameObject, "FullChatButton", Glyph("grow"), ControlColor);
    grow.GetComponent<CanvasRect>()->Pin(upperRight, {-4, -4}, {36, 36});
    // Only a chat that the player has opened needs a button to close it.
    auto& close = MakeIconButton(*quick.writing, "QuickChatCloseButton", Glyph("close"), ControlColor);
    close.GetComponent<CanvasRect>()->Pin({1, 0}, {-36, largeChat.y - 48}, {36, 36});
    ChatView& full = AddFullChat();

    auto& chat = GameObject::Create("Chat").AddComponent<Chat>([&](Chat& made) {
        made._quickChat = quick;
        made._fullChat = full;
        made.textMessageButtonIcon = button.transform.Find("Icon")->GetComponent<Image>();
        made.selectedButtonColor = Accent;
    });
    button.OnClick.Add(chat, [&chat] { chat.SwapQuickChatVisibility(true); });
    grow.OnClick.Add(chat, [&chat] { chat.SwitchFullChatVisibility(true); });
    close.OnClick.Add(chat, [&chat] { chat.SwapQuickChatVisibility(true); });
}

void AddVoice(GameObject& screen) {
    auto& ground = Panel(screen, "VoiceButton");
    ground.GetRect().Pin(upperLeft, {20, -236}, {64, 64});
    auto& toggle = ground.gameObject.AddComponent<Toggle>();
    const auto look = [&](const char* name, const char* glyph, Color color) -> GameObject& {
        auto& icon = Picture(ground.gameObject, name, Glyph(glyph));
        icon.GetRect().Stretch(10, 10, 10, 10);
        icon.color = color;
        icon.isTarget = false;
        return icon.gameObject;
    };
    GameObject& off = look("Off", "microphone off", Color::White);
    GameObject& on = look("On", "microphone", Accent);
    AddKey(ground.gameObject, "V");
    GameObject::Create("Voice").AddComponent<VoiceManager>([&](VoiceManager& voice) {
        voice.voiceToggle = toggle;
        voice._defaultView = off;
        voice._recordingView = on;
    });
}

void AddMatchChat(GameObject& screen) {
    auto& root = Place(screen, "MatchChat");
    const bool hasStick = Platform().device.kind != DeviceKind::Computer;
    const float width = hasStick ? 280 : 480;
    root.Pin(lowerLeft, {hasStick ? 244.0f : 20.0f, 16}, {width, 200});
    auto& lines = Place(root.gameObject, "Lines");
    lines.Stretch(0, 44, 0, 0);
    auto& group = lines.gameObject.AddComponent<CanvasGroup>();
    group.blocksPointers = false;
    auto& text = PlatedText::Add(lines.gameObject, "Text", 18, lowerLeft);
    text.GetRect().Stretch(10, -18, 10, 0);  // the last line of the text is empty
    TextStyle style = text.Style();
    style.rowIndent = 20;  // indents second rows, so that none looks like the line of another player
    text.SetStyle(style);
    auto& field = MakeInputField(root.gameObject, "MatchChatField", "");
    field.GetComponent<CanvasRect>()->Pin(lowerLeft, {}, {width, 40});
    field.label->SetFontSize(18);
    field.placeholder->SetFontSize(18);
    field.characterLimit = int(bl_RoomChat::longestLine);
    GameObject::Create("MatchChat").AddComponent<bl_RoomChat>([&](bl_RoomChat& chat) {
        chat.chatUIRoot = group;
        chat.chatText = text;
        chat.chatInputField = field;
    });
}

}  // namespace game::TarnwickOnline::MatchScreen
