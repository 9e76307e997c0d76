#pragma once

#include <string>
#include <string_view>

namespace engine {
class Player;
}

namespace game {

// Names that other players gave themselves, their bots and their rooms, in the form that is safe to show: on one line,
// no longer than the menu allows, and without effect on the markup around them (see AsTyped). To compare names or store
// something under them, use the names themselves.

std::string ShownName(const engine::Player& player);       // "Player 5" if the name has nothing visible
std::string ShownName(std::string_view name, int player);  // the same; `player` is the player's number in the room
std::string ShownName(std::string_view name, std::string_view otherwise);
std::string ShownRoomName(std::string_view name, std::string_view otherwise);

}  // namespace game
