#pragma once

namespace game::Logic::BlackFridayEvent {

// How far an event is that lasts from one date to another.
enum class EventStatus { None, Waiting, Running, Ended };

}  // namespace game::Logic::BlackFridayEvent
