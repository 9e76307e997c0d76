#pragma once

#include "core/ServiceLocator.h"
#include "engine/base/Ref.h"

namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;

// Knows who the player is.
class IGameModeService : public IGameService {
public:
    virtual CharacterBehaviour* GetPlayerCharacter() = 0;  // null while there is none
};

// The character that a part of the kit belongs to: the one above it, else the player of the offline kit. Null for none.
CharacterBehaviour* CharacterOf(const Component& part);

// Looks the player's character up once in every scene.
class GameModeService : public IGameModeService {
public:
    CharacterBehaviour* GetPlayerCharacter() override;

private:
    Ref<CharacterBehaviour> playerCharacter;
};

}  // namespace game::Ombrevo::Kestrune
