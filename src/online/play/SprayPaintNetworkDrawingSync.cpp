#include "online/play/SprayPaintNetworkDrawingSync.h"

#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"

namespace game {

void SprayPaintNetworkDrawingSync::SendDrawing(const DrawingData& stroke) {
    if (stroke.Points.size() < 2 || !Realtime().CurrentRoom()) return;
    Realtime().RaiseEvent(SprayPaintDrawingEventCode,
                          ValueList{stroke.Points, stroke.ViewDirection, stroke.ColorHtml, Realtime().Me().Number()});
}

void SprayPaintNetworkDrawingSync::SendClearDrawings() {
    if (Realtime().CurrentRoom()) Realtime().RaiseEvent(SprayPaintClearEventCode, ValueList{Realtime().Me().Number()});
}

void SprayPaintNetworkDrawingSync::Start() {
    Realtime().Receive(SprayPaintDrawingEventCode, Caller::Anybody, *this, &SprayPaintNetworkDrawingSync::OnDrawing);
    Realtime().Receive(SprayPaintClearEventCode, Caller::Anybody, *this, &SprayPaintNetworkDrawingSync::OnClear);
}

// Whether a message names another painter than its sender, which is ignored. Trains and vehicles use the same event
// codes, but their messages have other shapes.
static bool NamesAnother(const ValueList& message, size_t place, int sender) {
    const auto painter = message.size() > place ? message[place].To<int>() : std::nullopt;
    return painter && *painter != sender;
}

void SprayPaintNetworkDrawingSync::OnDrawing(const RoomEvent& event) {
    const auto* message = event.data.If<ValueList>();
    if (!message || message->size() < 3 || NamesAnother(*message, 3, event.sender)) return;
    const auto points = (*message)[0].To<std::vector<Vector3>>();
    if (!points || points->size() < 2 || points->size() > MostPoints) return;
    DrawingData stroke{*points, (*message)[1].To<Vector3>().value_or(Vector3::Forward).Normalized(),
                       (*message)[2].To<std::string>().value_or("")};
    if (stroke.ViewDirection == Vector3::Zero) stroke.ViewDirection = Vector3::Forward;
    auto& own = paint[event.sender];
    if (!own) own = std::make_shared<SurfaceDrawing>();
    own->AddDrawing(stroke);
    KeepNewest(*own);
}

void SprayPaintNetworkDrawingSync::KeepNewest(SurfaceDrawing& paint) {
    size_t all = 0;
    for (const DrawingData& each : paint.GetDrawingsData()) all += each.Points.size();
    while (all > MostPoints || paint.GetDrawingsData().size() > MostStrokes) {
        all -= paint.GetDrawingsData().front().Points.size();
        paint.RemoveOldest();
    }
}

void SprayPaintNetworkDrawingSync::OnClear(const RoomEvent& event) {
    const auto* message = event.data.If<ValueList>();
    if (!message || message->size() != 1 || !(*message)[0].To<int>() || NamesAnother(*message, 0, event.sender)) return;
    const auto own = paint.find(event.sender);
    if (own == paint.end()) return;
    own->second->RemoveAllDrawings();
    paint.erase(own);
}

}  // namespace game
