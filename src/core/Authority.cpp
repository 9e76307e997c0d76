#include "core/Authority.h"

#include "core/GameStatus.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "world/LooseThing.h"

namespace game {

bool DecidesForRoom() { return !GameStatus::IsOnline() || Realtime().IsHost(); }

bool MovesHere(const GameObject& thing) {
    if (!Realtime().InRoom()) return true;
    const NetworkView* view = ViewOf(thing);
    return !view || view->IsMine();
}

bool DecidesFor(const GameObject& thing) {
    if (!GameStatus::IsOnline()) return true;
    const NetworkView* view = ViewOf(thing);
    return view ? view->IsMine() : Realtime().IsHost();
}

void RunInto(const GameObject& thing) {
    if (!GameStatus::IsOnline()) return;
    if (auto* loose = thing.GetComponentInParent<LooseThing>()) loose->Touch();
}

bool IsShared(const GameObject& thing) { return GameStatus::IsOnline() && ViewOf(thing); }

void Remove(GameObject& thing) {
    if (!GameStatus::IsOnline()) return Destroy(thing);
    auto* shell = thing.GetComponentInParent<RealtimeAssetBundleHandler>(true);
    NetworkView* view = shell ? ViewOf(shell->gameObject) : ViewOf(thing);
    if (!view) return Destroy(thing);  // other devices never had it
    if (view->IsMine() || Realtime().IsHost()) Realtime().DestroyForAll(view->gameObject);
}

}  // namespace game
