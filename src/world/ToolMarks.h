#pragma once

#include <map>

#include "core/Singleton.h"
#include "engine/net/NetworkView.h"
#include "weapons/Pool.h"
#include "weapons/SurfaceDrawing.h"

namespace game {

// What the tools of players leave on the map: paint, portals and puddles. They belong to the map, for a tool sleeps
// until it is first held and ends with the body of its player. When the map is cleared, the player's own go on all
// devices.
class ToolMarks : public game::Singleton<ToolMarks, NetworkComponent> {
public:
    static constexpr size_t MostPuddles = 40;  // of one player of a room: then his oldest goes

    SurfaceDrawing paint;  // of the player on this device

    void LayPuddle(Vector3 position, Vector3 normal);  // for all, if there is a dry floor

    void Wake() override;

    static MethodTable Methods();

private:
    void Clear();
    void TellOfStroke(const DrawingData& stroke);
    void MakePuddle(Vector3 position, Vector3 normal, const CallInfo& info);
    void DryPuddles(const CallInfo& info);

    std::map<int, Ref<Pool>> puddles;  // by the number of who sprays them
    int laid = 0;
};

}  // namespace game
