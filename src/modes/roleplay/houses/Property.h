#pragma once

#include <vector>

#include "modes/roleplay/PlayerZone.h"

namespace engine {
class MeshCollider;
}

namespace game {

class PropertyPlot;

// A house that somebody has bought. Its owner can change it for another one while he is in it.
class Property : public PlayerZone {
public:
    Ref<PropertyPlot> plot;  // that it stands on
    std::vector<Ref<MeshCollider>> meshColliders;

    bool isMine() const;

    void Wake() override;

protected:
    void OnPlayerEntered() override;
    void OnPlayerLeft() override;
};

}  // namespace game
