#pragma once

#include <array>

// Ids of the network views that are part of a map. They must never change, since different versions of the game meet in
// rooms. A new one takes a free number below 1000.
namespace game::FixedView {

inline constexpr int Match = 1, Ownership = 2, Clock = 3, ToolMarks = 4, Houses = 31;
inline constexpr int TeamKills = 130;
inline constexpr int KillOrDie = 140, KillOrDieScreen = 141;
inline constexpr int Missions = 150, RedLight = 150;  // on different maps, so they can share a number
inline constexpr int Prison = 300;
inline constexpr int GoodVoices = 600, EvilVoices = 650;  // the first ids; further voices take the numbers after them

// The movable things of a map are numbered from here on. The three views of amongLooseThings lie in that range, and the
// numbering leaves them out.
inline constexpr int FirstLooseThing = 7000;
inline constexpr int Teams = 10000, Soccer = 12010, SoccerBall = 12011;
// Enemies of space missions that are fought again are numbered from here on.
inline constexpr int LaterEnemies = 20000;
inline constexpr std::array amongLooseThings{Teams, Soccer, SoccerBall};

}  // namespace game::FixedView
