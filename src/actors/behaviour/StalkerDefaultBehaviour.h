#pragma once

#include "actors/behaviour/DefaultActorBehaviour.h"

namespace game {

class Stalker;

// Hunts like the default behaviour and fights with lasers from afar. On devices that don't control the actor it only
// draws the beams.
class StalkerDefaultBehaviour : public DefaultActorBehaviour {
public:
    explicit StalkerDefaultBehaviour(Stalker& stalker);

    void Tick() override;

private:
    Stalker& _stalker;
};

}  // namespace game
