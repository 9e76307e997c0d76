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

// What is seen of an actor: its surfaces, which ice, lava and the end of its owner change, and what tells its
// behaviour.
class ActorLooks {
public:
    explicit ActorLooks(CombatActorBase& actor) : _actor(actor) {}
    ActorLooks(const ActorLooks&) = delete;

    std::vector<Ref<Renderer>> renderers;  // without effects

    void FindRenderers();
    // Takes what the actor looks like now as its usual looks. Again after its body was put together.
    void SetupRenderersMats();
    void CoverWith(const MaterialRef& material);  // all over, until Uncover
    void Uncover();
    Routine Disolve();                 // two seconds
    void ShowLivingParts(bool shown);  // those that the dead and the frozen lack

    Ref<AudioSource> AngelMusic;
    void ShowAngelDecor();
    void HideAngelDecor();
    void ShowLonerFlag(bool shown);

private:
    void FindAngelDecor();

    CombatActorBase& _actor;
    std::vector<std::pair<Ref<Renderer>, std::vector<MaterialRef>>> defaultMats;  // the usual looks
    Ref<GameObject> AngelWings, AngelNimbus, lonerFlag;
};

}  // namespace game
