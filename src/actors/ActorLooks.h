#pragma once

#include <utility>
#include <vector>

#include "engine/Forward.h"
#include "engine/base/Ref.h"
#include "engine/base/Routine.h"
#include "engine/render/Material.h"

namespace engine {
class Renderer;
}

namespace game {

class CombatActorBase;

// The visible parts of an actor: its materials, which ice, lava and its end replace, and the signs of its behaviour.
class ActorLooks {
public:
    explicit ActorLooks(CombatActorBase& actor) : _actor(actor) {}
    ActorLooks(const ActorLooks&) = delete;

    std::vector<Ref<Renderer>> renderers;  // without effects

    void FindRenderers();
    // Stores the current materials as the usual ones. Call it again after the body was put together from parts.
    void SetupRenderersMats();
    void CoverWith(const MaterialRef& material);  // replaces all materials until Uncover is called
    void Uncover();
    Routine Disolve();                 // fades the actor out in two seconds
    void ShowLivingParts(bool shown);  // parts that dead and frozen actors lack

    Ref<AudioSource> AngelMusic;
    void ShowAngelDecor();
    void HideAngelDecor();
    void ShowLonerFlag(bool shown);

private:
    void FindAngelDecor();

    CombatActorBase& _actor;
    std::vector<std::pair<Ref<Renderer>, std::vector<MaterialRef>>> defaultMats;  // the usual materials
    Ref<GameObject> AngelWings, AngelNimbus, lonerFlag;
};

}  // namespace game
