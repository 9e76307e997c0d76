#pragma once

#include <map>
#include <memory>

#include "core/Singleton.h"
#include "engine/net/RealtimeRecords.h"
#include "weapons/SurfaceDrawing.h"

namespace game {

// Shows what other players paint in a room. The paint sticks to its surface, as one's own does. Of each painter only
// the newest strokes stay, on all devices.
class SprayPaintNetworkDrawingSync : public Singleton<SprayPaintNetworkDrawingSync> {
public:
    static constexpr uint8_t SprayPaintDrawingEventCode = 91, SprayPaintClearEventCode = 93;
    static constexpr size_t MostPoints = 20000, MostStrokes = 1000;  // of one painter

    static void SendDrawing(const DrawingData& stroke);
    static void SendClearDrawings();
    static void KeepNewest(SurfaceDrawing& paint);  // removes the older strokes of one painter

    void Start() override;

private:
    void OnDrawing(const RoomEvent& event);
    void OnClear(const RoomEvent& event);

    std::map<int, std::shared_ptr<SurfaceDrawing>> paint;  // by the number of the painter
};

}  // namespace game
