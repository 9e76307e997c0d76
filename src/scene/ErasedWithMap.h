#pragma once

namespace game {

// Base of everything that playing leaves on the map and the player's eraser removes: balloons, puddles, portals, fires.
// A component needs nothing but this base.
class ErasedWithMap {
public:
    virtual ~ErasedWithMap() = default;
    virtual bool StaysOnErase() const { return false; }  // true for things that belong to the map itself
};

}  // namespace game
