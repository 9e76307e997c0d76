#pragma once

#include "engine/ui/Widgets.h"

namespace game::TarnwickOnline {

// Builds what only players in rooms see on the play screen. Its parts are in files of their own.
namespace MatchScreen {

inline constexpr Vector2 lowerLeft{0, 0}, left{0, 0.5f}, upperLeft{0, 1}, upperRight{1, 1}, top{0.5f, 1},
    middle{0.5f, 0.5f};

// MatchScreen.Story.cpp
void AddKillFeed(GameObject& screen);
void AddNotices(GameObject& screen);
void AddInteraction(GameObject& screen);
void AddRoundFinish();
// MatchScreen.Fight.cpp
void AddHitMarker(GameObject& crosshair);
void AddKillNotice(GameObject& screen);
void AddAmmoWarning(GameObject& screen);
void AddScope(GameObject& screen);
void AddMatchInformation(GameObject& screen);
void AddLimits(GameObject& screen);
void AddIdleWarning();
void AddBlackScreen();
// MatchScreen.Talk.cpp
void AddChat(GameObject& screen);
void AddVoice(GameObject& screen);
void AddMatchChat(GameObject& screen);

}  // namespace MatchScreen

}  // namespace game::TarnwickOnline
