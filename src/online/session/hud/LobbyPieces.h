#pragma once

// No scene of the game has any of these components.

#include <map>
#include <string>
#include <vector>

#include "engine/base/Routine.h"
#include "engine/math/Curve.h"
#include "engine/net/RealtimeRecords.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "online/session/Team.h"
#include "online/session/ZarvekRoomInfo.h"
#include "online/session/hud/UIListHandler.h"

namespace game::TarnwickOnline {

// Small parts for the windows round a match. They know nothing of each other.

// Covers the lobby while something is being loaded. Each call returns the screen, so that calls can be chained.
class bl_LobbyLoadingScreen : public Component {
public:
    Ref<GameObject> content;
    Ref<CanvasGroup> canvasGroup;
    Ref<Text> loadingText;

    bl_LobbyLoadingScreen& SetActive(bool active);
    bl_LobbyLoadingScreen& SetText(const std::string& text);
    bl_LobbyLoadingScreen& HideIn(float delay, bool faded);

private:
    Routine HideLater(float delay, bool faded);
};

// Fades a canvas group along a curve.
class bl_CanvasGroupFader : public Component {
public:
    Curve fadeCurve = Curve::EaseInOut(0, 0, 1, 1);

    void FadeIn(float duration, std::function<void()> finished = {});
    void FadeOut(float duration, std::function<void()> finished = {});
    void SetAlpha(float value) { GetComponent<CanvasGroup>()->alpha = value; }

private:
    Routine Fade(bool in, float duration, std::function<void()> finished);
};

// One line of the list of rooms.
class bl_RoomListItemUI : public Component {
public:
    Ref<Text> RoomNameText, MapNameText, GameModeText, PlayersText, MaxKillText, PingText;
    Ref<GameObject> PrivateUI, JoinButton, FullText;

    void SetInfo(const RoomInfo& room);
    void JoinRoom();

private:
    RoomInfo cacheInfo;
};

// The list of all rooms that can be entered.
class bl_LobbyRoomList : public Component {
public:
    UIListHandler roomListHandler;
    Ref<Text> NoRoomText;

    void SetRoomList(const std::vector<RoomInfo>& changes);
    void ClearList();

private:
    std::map<std::string, RoomInfo> cachedRoomList;
};

// The text for an empty list: hidden if the list has anything else.
class bl_EmptyPanelText : public Component {
public:
    void Start() override { gameObject.SetActive(transform.Parent() && transform.Parent()->ChildCount() < 2); }
};

// Lets the player choose his class.
class bl_LoadoutDropdown : public Component {
public:
    Ref<DropDown> dropdown;

    void Wake() override;
};

// An area on which the player drags. The direction counts for one frame.
class bl_UIInputAxis : public Component, public HandlesDrag {
public:
    bool isDown = false;
    Vector2 Direction;

    void OnBeginDrag(Pointer&) override { isDown = true; }
    void OnDrag(Pointer& pointer) override { Direction = pointer.delta.Normalized(); }
    void OnEndDrag(Pointer&) override;
    void LateUpdate() override { Direction = {}; }
};

// A picture or text in a team's colour.
class bl_GraphicTeamColor : public Component {
public:
    game::TarnwickOnline::Team team = Team::All;
    bool applyColor = true, applyTeamName = false, toUpper = true;

    void OnEnable() override;
};

// Warns while the connection to the server is slow.
class bl_PingTracker : public Component {
public:
    float fetchPingEach = 5;  // seconds
    int maxPingAllowed = 1000;
    std::string displayFormat = "PING: {0}";
    Ref<Text> pingText;
    Ref<GameObject> highPingIndicator;
    int CurrentPing = 0;  // milliseconds

    void Start() override;

private:
    Routine FetchPing();
};

}  // namespace game::TarnwickOnline
