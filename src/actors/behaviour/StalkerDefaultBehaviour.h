#pragma once

#include "actors/behaviour/DefaultActorBehaviour.h"

namespace game {

class Stalker;

// Hunts like the others and fights by laser from afar. On the other devices of a room it draws the beams.
class StalkerDefaultBehaviour : public DefaultActorBehaviour {
public:
    explicit StalkerDefaultBehaviour(Stalker& stalker);

    void Tick() override;

private:
    Stalker& _stalker;
};

}  // namespace game
