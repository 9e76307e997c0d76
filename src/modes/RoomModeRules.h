#pragma once

#include "modes/ModeRules.h"
#include "online/lobby/GameMode.h"

namespace game {

bool IsRoomOf(GameMode mode);
// A mode of the tool gun that does more than change sizes and take things away.
bool IsStrongTool(const ChooseButton& item);

// The rules of a mode that is chosen for a room.
template <GameMode mode> class RoomModeRules : public ModeRules {
public:
    bool IsPlayed() const override { return IsRoomOf(mode); }
};

// A monster, an ally or an animal, whichever tab offers it.
bool IsSomebody(const ChooseButton& item);

// The same of a mode in which players build and fight, but spawn nobody.
template <GameMode mode> class BuildersRules : public RoomModeRules<mode> {
public:
    bool HasTab(ChapterType tab) const override {
        using enum ChapterType;
        return tab != Vorlims && tab != Enemies && tab != Allies && tab != Animals && tab != Composites;
    }
    bool HasItem(ChapterType, const ChooseButton& item) const override {
        return !IsStrongTool(item) && !IsSomebody(item);
    }
    ChapterType FirstTab(ChapterType) const override { return ChapterType::Buildings; }
    GameObjectType FirstObject(GameObjectType) const override { return GameObjectType::Dumptser; }
};

}  // namespace game
