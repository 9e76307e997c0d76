#include "online/session/hud/LobbyPieces.h"

#include "core/Format.h"
#include "core/Lower.h"
#include "core/ShownName.h"
#include "engine/base/Clock.h"
#include "engine/base/EnumNames.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_Extensions.h"

namespace game::TarnwickOnline {

// --- The loading screen ---

bl_LobbyLoadingScreen& bl_LobbyLoadingScreen::SetActive(bool active) {
    StopAllRoutines();
    content->SetActive(active);
    if (active) canvasGroup->alpha = 1;
    return *this;
}

bl_LobbyLoadingScreen& bl_LobbyLoadingScreen::SetText(const std::string& text) {
    loadingText->SetText(text);
    return *this;
}

bl_LobbyLoadingScreen& bl_LobbyLoadingScreen::HideIn(float delay, bool faded) {
    StopAllRoutines();
    StartRoutine(HideLater(delay, faded));
    return *this;
}

Routine bl_LobbyLoadingScreen::HideLater(float delay, bool faded) {
    co_await Seconds(delay);
    for (float left = 1; faded && left > 0; left -= 2 * Time().Delta()) {
        canvasGroup->alpha = left;
        co_await NextFrame();
    }
    content->SetActive(false);
}

// --- Fading ---

void bl_CanvasGroupFader::FadeIn(float duration, std::function<void()> finished) {
    gameObject.SetActive(true);
    StopAllRoutines();
    StartRoutine(Fade(true, duration, std::move(finished)));
}

void bl_CanvasGroupFader::FadeOut(float duration, std::function<void()> finished) {
    StopAllRoutines();
    StartRoutine(Fade(false, duration, std::move(finished)));
}

Routine bl_CanvasGroupFader::Fade(bool in, float duration, std::function<void()> finished) {
    for (float part = 0; part < 1;) {
        part = duration > 0 ? std::min(part + Time().Delta() / duration, 1.0f) : 1;
        SetAlpha(fadeCurve(in ? part : 1 - part));
        if (part < 1) co_await NextFrame();
    }
    if (finished) finished();
}

// --- The list of rooms ---

void bl_RoomListItemUI::SetInfo(const RoomInfo& room) {
    using Keys = PropertiesKeys;
    cacheInfo = room;
    const auto read = [&](const char* key) { return AsTyped(room.properties.Get<std::string>(key)); };
    const auto mode = EnumFromName<GameModeSettings::GameMode>(room.properties.Get<std::string>(Keys::GameModeKey));
    const GameModeSettings* rules = mode ? bl_Extensions::GetModeInfo(*mode) : nullptr;
    RoomNameText->SetText(ShownRoomName(room.name, "Room"));
    MapNameText->SetText(read(Keys::CustomSceneName));
    GameModeText->SetText(read(Keys::GameModeKey));
    PlayersText->SetText(Format("{0}/{1}", room.players, room.capacity));
    MaxKillText->SetText(Format("{0} {1}", room.properties.Get<int>(Keys::RoomGoal), rules ? rules->GoalName : ""));
    PingText->SetText(Format("{0} ms", room.properties.Get<int>(Keys::MaxPing)));
    const bool isFull = room.capacity > 0 && room.players >= room.capacity;
    PrivateUI->SetActive(room.hasPassword);
    JoinButton->SetActive(!isFull);
    FullText->SetActive(isFull);
}

void bl_RoomListItemUI::JoinRoom() {
    const bool isFull = cacheInfo.capacity > 0 && cacheInfo.players >= cacheInfo.capacity;
    const int maxPing = cacheInfo.properties.Get(PropertiesKeys::MaxPing, 999999);
    NetCore* session = NetCore::Instance();
    if (session && !isFull && Realtime().RoundTripTime() < maxPing) session->JoinRoom(cacheInfo.name, {});
}

void bl_LobbyRoomList::SetRoomList(const std::vector<RoomInfo>& changes) {
    for (const RoomInfo& room : changes)
        if (room.removed)
            cachedRoomList.erase(room.name);
        else
            cachedRoomList[room.name] = room;
    roomListHandler.PoolList = false;
    roomListHandler.Clear();
    for (const auto& [name, room] : cachedRoomList) roomListHandler.InstatiateAndGet<bl_RoomListItemUI>().SetInfo(room);
    NoRoomText->SetText(cachedRoomList.empty() ? "There are no rooms yet" : "");
}

void bl_LobbyRoomList::ClearList() {
    cachedRoomList.clear();
    roomListHandler.Clear();
}

// --- Class, drag area and team colour ---

void bl_LoadoutDropdown::Wake() {
    if (!dropdown) dropdown = Ref<DropDown>(GetComponent<DropDown>());
    dropdown->SetOptions({"Assault", "Recon", "Support", "Engineer"});
    dropdown->SetSilently(int(bl_Extensions::GetSavePlayerClass()));
    dropdown->OnValueChanged.Add(*this, [](int chosen) {
        bl_Extensions::SavePlayerClass(PlayerClass(chosen));
        bl_EventHandler::onPlayerClassChanged->Raise();
    });
}

void bl_UIInputAxis::OnEndDrag(Pointer&) {
    isDown = false;
    Direction = {};
}

void bl_GraphicTeamColor::OnEnable() {
    auto* graphic = GetComponent<Graphic>();
    if (graphic && applyColor) graphic->color = bl_Extensions::GetTeamColor(team);
    auto* text = applyTeamName ? GetComponent<Text>() : nullptr;
    const std::string name = bl_Extensions::GetTeamName(team);
    if (text) text->SetText(toUpper ? Upper(name) : name);
}

// --- The connection ---

void bl_PingTracker::Start() {
    const Room* room = Realtime().CurrentRoom();
    if (room) maxPingAllowed = bl_Extensions::GetRoomInfo(*room).maxPing;
    StartRoutine(FetchPing());
}

Routine bl_PingTracker::FetchPing() {
    for (;;) {
        CurrentPing = Realtime().RoundTripTime();
        if (pingText) pingText->SetText(Format(displayFormat, CurrentPing));
        if (highPingIndicator) highPingIndicator->SetActive(CurrentPing >= maxPingAllowed);
        co_await Seconds(fetchPingEach);
    }
}

}  // namespace game::TarnwickOnline
