#include "online/session/hud/bl_AFK.h"

#include "core/Format.h"
#include "engine/base/Clock.h"
#include "engine/input/Presses.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/LobbyHost.h"
#include "online/session/NetCore.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_GameTexts.h"
#include "player/LocalPlayer.h"

namespace game::TarnwickOnline {

void bl_AFK::Wake() {
    AFKTimeLimit = bl_GameData::Instance().AFKTimeLimit;
    lastInput = Time().Now();
    if (!bl_GameData::Instance().DetectAFK) gameObject.SetActive(false);
}

// Whether the player uses a finger, a key, the mouse or a stick.
bool bl_AFK::DoesSomething() {
    const InputDevices& input = Input();
    if (!input.Touches().empty() || !input.TypedKeys().empty() || input.MouseDelta() != Vector2::Zero) return true;
    constexpr int keys = 300;
    for (int key = 1; key < keys; ++key)
        if (input.IsDown(Key(key))) return true;
    for (const InputDevice* pad : input.Gamepads())
        for (const char* stick : {"leftStick", "rightStick"})
            if (Presses::Current().PushedOn(*pad).Read(stick).Length() > 0.2f) return true;
    return false;
}

bool bl_AFK::MayRest() { return !LocalPlayer::Instance() || IsLobbyHost(Realtime().Me()); }

void bl_AFK::Update() {
    const double now = Time().Now();
    if (DoesSomething() || MayRest()) lastInput = now;
    const double left = lastInput + AFKTimeLimit - now;
    constexpr double warning = 10;  // seconds
    afkText->gameObject.SetActive(left <= warning);
    if (left <= warning) afkText->SetText(Format(bl_GameTexts::AFKWarning, Format("{0:0.00}", std::max(left, 0.0))));
    if (left >= 0 || std::exchange(Leaving, true)) return;
    if (NetCore* session = NetCore::Instance()) session->ExitOnlineSessionToMainMenu("You were away for too long.");
}

}  // namespace game::TarnwickOnline
