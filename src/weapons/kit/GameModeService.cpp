/*
 * Finds the character for the kit's components: the one above them in the hierarchy, or else a
 * cached player. Falling back to the player can be the first service request and so start the
 * kit's services.
 */
#include "weapons/kit/GameModeService.h"

#include "engine/base/World.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/kit/Bootstraper.h"

namespace game::Ombrevo::Kestrune {

CharacterBehaviour* GameModeService::GetPlayerCharacter() {
    // A search that finds nothing isn't remembered, so each call repeats it until a character
    // exists.
    if (!playerCharacter) playerCharacter = Ref<CharacterBehaviour>(FindComponent<CharacterBehaviour>(true));
    return playerCharacter.Get();
}

CharacterBehaviour* CharacterOf(const Component& part) {
    if (auto* character = part.GetComponentInParent<CharacterBehaviour>(true)) return character;
    return Bootstraper::Get<IGameModeService>().GetPlayerCharacter();
}

}  // namespace game::Ombrevo::Kestrune
