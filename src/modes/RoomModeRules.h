#pragma once

#include "core/ModeRules.h"
#include "online/lobby/GameMode.h"

namespace game {

bool IsRoomOf(GameMode mode);
// True for modes of the tool gun that do more than resize or remove things.
bool IsStrongTool(Syringe tool);
bool IsStrongTool(const ChooseButton& item);

// Base for the rules of a mode that is chosen for a room.
template <GameMode mode> class RoomModeRules : public ModeRules {
public:
    bool IsPlayed() const override { return IsRoomOf(mode); }
};

// True if the item is a monster, an ally or an animal, whichever tab it is in.
bool IsSomebody(const ChooseButton& item);

// Base for modes in which players build and fight, but can't spawn characters.
template <GameMode mode> class BuildersRules : public RoomModeRules<mode> {
public:
    bool HasTab(ChapterType tab) const override {
        using enum ChapterType;
        return tab != Vorlims && tab != Enemies && tab != Allies && tab != Animals && tab != Composites;
    }
    bool HasItem(ChapterType, const ChooseButton& item) const override {
        return !IsStrongTool(item) && !IsSomebody(item);
    }
    // The tool gun still has the mode that the player has chosen in his last room. Telekinesis, which is offered here,
    // is levitation.
    bool HasTool(Syringe tool) const override { return !IsStrongTool(tool) || tool == Syringe::Levitation; }
    ChapterType FirstTab(ChapterType) const override { return ChapterType::Buildings; }
    GameObjectType FirstObject(GameObjectType) const override { return GameObjectType::Dumptser; }
};

}  // namespace game
