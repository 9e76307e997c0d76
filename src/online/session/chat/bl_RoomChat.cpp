#include "online/session/chat/bl_RoomChat.h"

#include "core/Format.h"
#include "core/ShownName.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/platform/Platform.h"
#include "engine/ui/CanvasSystem.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameInput.h"
#include "online/session/bl_GameTexts.h"
#include "online/session/bl_InputData.h"
#include "online/session/bl_RealtimeNetwork.h"

namespace game::TarnwickOnline {

static constexpr double fadeIn = 0.3;  // seconds

void bl_RoomChat::Wake() {
    bl_GameInput::isChating = false;
    Realtime().Receive(PropertiesKeys::ChatEvent, Caller::Anybody, *this, &bl_RoomChat::OnEvent);
    chatInputField->OnSubmit.Add(*this, [this](const std::string&) { OnSubmit(); });
    chatInputField->OnEndEdit.Add(*this, [this](const std::string&) { StopWriting(); });
    SetActiveUI(false);
}

void bl_RoomChat::Start() {
    if (Platform().device.kind != DeviceKind::Computer) return;  // other devices have no keys
    SetChatLocally(bl_GameTexts::OpenChatStart);
    Refresh();
    ShowLines();
}

void bl_RoomChat::Update() {
    ShowWaiting();
    // The dead, and players who choose a team, see another screen. The lines wait for them.
    if (!chatUIRoot->gameObject.ActiveInHierarchy()) {
        hiddenAt += Time().Delta();
        return StopWriting();
    }
    const double now = Time().Now();
    chatUIRoot->alpha = Math::Clamp01(float(std::min((now - shownAt) / fadeIn, 1 - (now - hiddenAt) / 2)));
    if (!CanUseTheChat || *bl_GameInput::isChating) return;
    const bool toAll = bl_GameInput::GeneralChat(GameInputType::Down);
    if (!toAll && !bl_GameInput::TeamChat(GameInputType::Down)) return;
    messageTarget = toAll ? MessageTarget::All : MessageTarget::Team;
    OnSubmit();
}

// --- Writing ---

void bl_RoomChat::OnSubmit() {
    if (!*bl_GameInput::isChating) {
        bl_GameInput::isChating = true;
        SetActiveUI(true);
        chatInputField->SetText("");
        chatInputField->placeholder->SetText(messageTarget == MessageTarget::Team ? "To your team" : "To all");
        StartRoutine(WriteNextFrame());
        return;
    }
    const std::string text = chatInputField->GetText();
    StopWriting();
    SetChat(text);
}

// Waits a frame, so that the letter of the key that opened the field does not get into it.
Routine bl_RoomChat::WriteNextFrame() {
    co_await NextFrame();
    Canvases().Select(&chatInputField->gameObject);
}

void bl_RoomChat::StopWriting() {
    if (!*bl_GameInput::isChating) return;
    bl_GameInput::isChating = false;
    SetActiveUI(false);
}

void bl_RoomChat::OnDisable() { StopWriting(); }

void bl_RoomChat::SetChat(const std::string& text) {
    if (!Realtime().InRoom() || !CanUseTheChat || text.empty()) return;
    bl_RealtimeNetwork::SendDataOverNetwork(PropertiesKeys::ChatEvent,
                                            {{"sender", Realtime().Me()}, {"target", messageTarget}, {"chat", text}});
}

// --- Reading ---

// The sender is the one that the server tells, whatever name the message has.
void bl_RoomChat::OnEvent(const RoomEvent& event) {
    const auto data = event.data.To<ValueTable>();
    const Room* room = Realtime().CurrentRoom();
    const Player* sender = room ? room->Find(event.sender) : nullptr;
    if (!data || !sender) return;
    constexpr size_t longest = longestLine * 4;  // bytes, as a picture takes four
    const auto text = data->Get<std::string>("chat");
    const bool toTeam = data->Get<int>("target") == int(MessageTarget::Team);
    if (text.empty() || text.size() > longest || (toTeam && !bl_Extensions::isTeamMate(*sender))) return;
    constexpr size_t mostWaiting = 7;
    std::deque<std::string>& lines = waiting[event.sender];
    if (lines.size() >= mostWaiting) return;
    lines.push_back(Format("[{0}] [{1}]:{2}", toTeam ? "TEAM" : "ALL", ShownName(*sender), AsTyped(text)));
    ShowWaiting();
}

void bl_RoomChat::ShowWaiting() {
    for (auto& [player, lines] : waiting) {
        while (!lines.empty() && pace.Take(player)) {
            SetChatLocally(lines.front());
            lines.pop_front();
            Refresh();
            ShowLines();
        }
    }
}

void bl_RoomChat::SetChatLocally(const std::string& line) {
    messages.push_back(line);
    if (messages.size() > messageBufferLenght) messages.erase(messages.begin());
}

void bl_RoomChat::Refresh() {
    const bl_InputData& keys = bl_InputData::Instance();
    const std::string hint =
        Format(bl_GameTexts::OpenChatStart, keys.GetButtonName("GeneralChat"), keys.GetButtonName("TeamChat"));
    std::string all;
    for (const std::string& line : messages) all += (line == bl_GameTexts::OpenChatStart ? hint : line) + "\n";
    chatText->SetText(all);
}

void bl_RoomChat::ShowLines() {
    const double now = Time().Now();
    if (now > hiddenAt) shownAt = now - fadeIn * chatUIRoot->alpha;  // goes on from what is still seen
    hiddenAt = now + 5;
}

void bl_RoomChat::HideChat() { hiddenAt = Time().Now(); }

}  // namespace game::TarnwickOnline
