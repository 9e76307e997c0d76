#pragma once

#include <array>

// The network views that stand in a map from its start. Their ids are the same on all devices, and for ever: games of
// different age meet in rooms. A new one takes a free number below 1000.
namespace game::FixedView {

inline constexpr int Match = 1, Ownership = 2, Clock = 3, ToolMarks = 4, Houses = 31;
inline constexpr int TeamKills = 130;
inline constexpr int KillOrDie = 140, KillOrDieScreen = 141;
inline constexpr int Missions = 150, RedLight = 150;  // in space and on Earth: they never meet
inline constexpr int Prison = 300;
inline constexpr int GoodVoices = 600, EvilVoices = 650;  // the first of each; the others follow it

// What can be moved on a map is counted from here on, and leaves out these.
inline constexpr int FirstLooseThing = 7000;
inline constexpr int Teams = 10000, Soccer = 12010, SoccerBall = 12011;
inline constexpr std::array amongLooseThings{Teams, Soccer, SoccerBall};

}  // namespace game::FixedView
