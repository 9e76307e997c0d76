#pragma once

namespace game::TarnwickOnline {

// How far the match of a room is. The numbers are sent.
enum class MatchState { Starting, Playing, Waiting, Finishing };

// The same for its clock. The numbers are kept in the room's properties.
enum class RoomTimeState { None, Started, Countdown, Waiting, StartedAfterCountdown };

}  // namespace game::TarnwickOnline
