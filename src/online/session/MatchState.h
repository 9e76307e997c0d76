#pragma once

namespace game::TarnwickOnline {

// Phase of a room's match. The numbers are sent.
enum class MatchState { Starting, Playing, Waiting, Finishing };

// Phase of the clock of a match. The numbers are kept in the room's properties.
enum class RoomTimeState { None, Started, Countdown, Waiting, StartedAfterCountdown };

}  // namespace game::TarnwickOnline
