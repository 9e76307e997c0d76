#include "online/lobby/NetDebug.h"

#include "core/Format.h"
#include "core/PlayLayer.h"
#include "engine/base/Coroutine.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyInviteCodeUtility.h"
#include "online/lobby/PerformanceChecker.h"
#include "player/PlatedText.h"

namespace game::TarnwickOnline {

std::string NetDebug::ResolveCurrentRoomCode() {
    using Codes = MultiplayerLobbyInviteCodeUtility;
    const Room* room = Realtime().CurrentRoom();
    if (!room) return {};
    for (const std::string& text :
         {room->Get<std::string>(MultiplayerLobbyConstants::InviteCodeRoomPropertyKey), room->Name()})
        if (Codes::IsInviteCodeFormatValid(text)) return Codes::NormalizeInviteCode(text);
    return {};
}

Routine NetDebug::Redraw() {
    constexpr float interval = 0.5f;  // real seconds
    for (;;) {
        co_await RealSeconds(interval);
        const std::string code = ResolveCurrentRoomCode();
        label->SetText(Format("PING: {0} ms | FPS: {1}{2}", *PerformanceChecker::PING, int(*PerformanceChecker::FPS),
                              code.empty() ? "" : " | Room Code: " + code));
    }
}

namespace {

void BuildNetDebug(Scene&) {
    Canvas& canvas = CreateCanvas("NetDebug", 11);
    Text& label = PlatedText::Add(canvas.gameObject, "Line", 14);
    label.GetRect().Pin({0.5f, 1}, {22, -2}, {280, 22});  // beside the coins, above the scores of matches
    canvas.gameObject.AddComponent<PerformanceChecker>();
    canvas.gameObject.AddComponent<NetDebug>([&](NetDebug& made) { made.label = label; });
}

const PlayLayer line(330, "NetDebug", BuildNetDebug);

}  // namespace

}  // namespace game::TarnwickOnline
