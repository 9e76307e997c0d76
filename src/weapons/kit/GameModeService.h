#pragma once

#include "core/ServiceLocator.h"
#include "engine/base/Ref.h"

namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;

// Finds the player's character.
class IGameModeService : public IGameService {
public:
    virtual CharacterBehaviour* GetPlayerCharacter() = 0;  // null if there is none
};

// Returns the character that this component belongs to: the one above it, or else the offline kit's player. Null if
// there is none.
CharacterBehaviour* CharacterOf(const Component& part);

// Searches the character once and again when it is gone.
class GameModeService : public IGameModeService {
public:
    CharacterBehaviour* GetPlayerCharacter() override;

private:
    Ref<CharacterBehaviour> playerCharacter;
};

}  // namespace game::Ombrevo::Kestrune
