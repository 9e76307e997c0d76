#pragma once

namespace game {

// What the player's play leaves on the map (balloons, puddles, portals, fires …) and its eraser takes away. A component
// that has this base needs nothing else.
class ErasedWithMap {
public:
    virtual ~ErasedWithMap() = default;
    virtual bool StaysOnErase() const { return false; }  // belongs to the map itself
};

}  // namespace game
