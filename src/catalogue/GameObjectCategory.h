#pragma once

namespace game::TarnwickOnline {

// Categories of the objects that rooms place by name, and of those that are announced as new. Not the same as
// ChapterType.
enum class GameObjectCategory { Vorlims, Enemies, Allies, Constructions, Tools, Ships, Props, None };

}  // namespace game::TarnwickOnline
