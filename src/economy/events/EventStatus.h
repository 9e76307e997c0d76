#pragma once

namespace game::Logic::BlackFridayEvent {

// The state of an event that lasts from one date to another.
enum class EventStatus { None, Waiting, Running, Ended };

}  // namespace game::Logic::BlackFridayEvent
