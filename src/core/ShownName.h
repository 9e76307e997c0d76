#pragma once

#include <string>
#include <string_view>

namespace engine {
class Player;
}

namespace game {

// Names that others gave themselves, their bots and their rooms, as everybody may see them: on one line, no longer than
// the menu lets a name be, and as they may stand in a text with markup (see AsTyped). Whoever compares names or keeps
// something by them takes them as they are.

std::string ShownName(const engine::Player& player);       // "Player 5" if nothing of it can be seen
std::string ShownName(std::string_view name, int player);  // the same, with his number in the room
std::string ShownName(std::string_view name, std::string_view otherwise);
std::string ShownRoomName(std::string_view name, std::string_view otherwise);

}  // namespace game
