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

// Looks the player's character up once in every scene.
class GameModeService : public IGameModeService {
public:
    CharacterBehaviour* GetPlayerCharacter() override;

private:
    Ref<CharacterBehaviour> playerCharacter;
};

}  // namespace game::Ombrevo::Kestrune
