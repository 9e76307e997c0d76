#pragma once

namespace game::TarnwickOnline {

// The kinds of what players of a room place by name, and of what is announced. These are no ChapterTypes.
enum class GameObjectCategory { Vorlims, Enemies, Allies, Constructions, Tools, Ships, Props, None };

}  // namespace game::TarnwickOnline
