#include "engine/net/RoomRights.h"

namespace engine {

void WriteRights(WireWriter& message, const RoomRights& rights) {
    message.Write(rights.ofHost);
    message.Count(rights.ofViews.size());
    for (auto& each : rights.ofViews) {
        message.Whole(each.view);
        message.Write(each.properties);
    }
    message.Count(rights.managers.size());
    for (auto& each : rights.managers)
        for (int view : {each.first, each.last}) message.Whole(view);
    message.Write(rights.away);
    message.Count(rights.removal.size());
    for (auto& method : rights.removal) message.Text(method);
}

RoomRights ReadRights(WireReader& message) {
    RoomRights rights;
    rights.ofHost = message.List();
    for (uint64_t left = message.Count(); left > 0; --left) {
        const int view = message.Int(1, INT32_MAX);
        rights.ofViews.push_back({view, message.List()});
    }
    for (uint64_t left = message.Count(); left > 0; --left) {
        const int first = message.Int(1, INT32_MAX);
        rights.managers.push_back({first, message.Int(first, INT32_MAX)});
    }
    rights.away = message.List();
    for (uint64_t left = message.Count(); left > 0; --left) rights.removal.push_back(message.Text());
    return rights;
}

}  // namespace engine
