#pragma once

#include <map>

#include "core/Singleton.h"
#include "engine/net/NetworkView.h"
#include "weapons/Pool.h"
#include "weapons/SurfaceDrawing.h"

namespace game {

// Keeps what players' tools leave on the map: paint, portals and puddles. The tools can't, as a tool sleeps until it is
// first held and ends with its player's body. When a player clears the map, his own marks disappear on all devices.
class ToolMarks : public game::Singleton<ToolMarks, NetworkComponent> {
public:
    static constexpr size_t MostPuddles = 40;  // limit for each player of a room; then his oldest puddle disappears

    SurfaceDrawing paint;  // paint of this device's player

    void LayPuddle(Vector3 position, Vector3 normal);  // shows a puddle on all devices, if there is a dry floor

    void Wake() override;

    static MethodTable Methods();

private:
    void Clear();
    void TellOfStroke(const DrawingData& stroke);
    void MakePuddle(Vector3 position, Vector3 normal, const CallInfo& info);
    void DryPuddles(const CallInfo& info);

    std::map<int, Ref<Pool>> puddles;  // keys are the numbers of the players who spray them
    int laid = 0;
};

}  // namespace game
