#include "world/ToolMarks.h"

#include "core/FixedViews.h"
#include "core/Layers.h"
#include "core/PlayLayer.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/play/SprayPaintNetworkDrawingSync.h"
#include "player/EraseMapButton.h"
#include "world/MapBuilder.h"
#include "world/Portal.h"
#include "world/Puddle.h"

namespace game {

MethodTable ToolMarks::Methods() {
    return Component::Methods().With({{"MakePuddle", &ToolMarks::MakePuddle, Caller::Anybody},
                                      {"DryPuddles", &ToolMarks::DryPuddles, Caller::Anybody}});
}

void ToolMarks::Wake() {
    EraseMapButton::OnErase->Add(*this, &ToolMarks::Clear);
    paint.DrawingFinished.Add(*this, &ToolMarks::TellOfStroke);
}

// Removes this player's marks. When he plays alone, the eraser itself removes portals and puddles.
void ToolMarks::Clear() {
    paint.RemoveAllDrawings();
    if (!Realtime().CurrentRoom()) return;
    SprayPaintNetworkDrawingSync::SendClearDrawings();
    for (Portal* portal : FindComponents<Portal>())
        if (const NetworkView* view = ViewOf(portal->gameObject); view && view->IsMine())
            Realtime().DestroyForAll(portal->gameObject);
    View().Call(&ToolMarks::DryPuddles, Target::All.LatestOnly(std::to_string(Realtime().Me().Number())));
}

void ToolMarks::TellOfStroke(const DrawingData& stroke) {
    if (!Realtime().CurrentRoom()) return;
    SprayPaintNetworkDrawingSync::SendDrawing(stroke);
    SprayPaintNetworkDrawingSync::KeepNewest(paint);
}

// --- Puddles ---

static bool IsFloor(Vector3 normal) { return normal.IsFinite() && normal.y > 0.6f; }

void ToolMarks::LayPuddle(Vector3 position, Vector3 normal) {
    constexpr float close = 0.09f;  // metres
    if (!IsFloor(normal) ||
        !Physics().OverlapSphere(position, close, Layer::Mask(Layer::Puddle), Triggers::Include, 1).empty())
        return;
    if (!Realtime().CurrentRoom()) return MakePuddle(position, normal, {});
    const std::string about = std::to_string(Realtime().Me().Number()) + " " + std::to_string(laid++ % MostPuddles);
    View().Call(&ToolMarks::MakePuddle, Target::All.LatestOnly(about), position, normal);
}

// For players who join later the puddle is as old as for the others.
void ToolMarks::MakePuddle(Vector3 position, Vector3 normal, const CallInfo& info) {
    if (!position.IsFinite() || !IsFloor(normal)) return;
    Ref<Pool>& own = puddles[info.sender];
    if (!own)
        own = gameObject.AddChild("Puddles").AddComponent<Pool>([&](Pool& pool) {
            pool.orig = Resources().Load<GameObject>("Prefabs/World/Puddle");
            pool.capacity = 8;
            if (info.sender) pool.most = MostPuddles;
        });
    const float age = info.replayed ? float(Realtime().ServerTime() - info.serverTime) : 0;
    if (age > own->orig->GetComponent<Puddle>()->lifeTime) return;
    GameObject& puddle = own->GetFromPool();
    const RaycastHit floor =
        Physics().Raycast({position + normal * 0.1f, -normal}, 0.2f, Layer::Mask(Layer::Default), Triggers::Ignore);
    const float boards = floor ? MapBuilder::BoardsOn(*floor.collider) : 0;
    puddle.GetTransform().SetPose(position + normal * boards, Quaternion::LookRotation(normal));
    puddle.SetActive(true);
    puddle.GetComponent<Puddle>()->SetAge(age);
}

void ToolMarks::DryPuddles(const CallInfo& info) {
    const auto own = puddles.find(info.sender);
    if (own == puddles.end() || !own->second) return;
    for (const Puddle* puddle : own->second->GetComponentsInChildren<Puddle>())
        own->second->BackToPool(puddle->gameObject);
}

static const PlayLayer marks(410, "Tool Marks", [](Scene& layer) {
    GameObject& object = GameObject::Create("ToolMarks");
    if (PlayLayer::IsInRoom(layer)) {
        auto& view = object.AddComponent<NetworkView>();
        view.SetId(FixedView::ToolMarks);
        view.streaming = false;
        object.AddComponent<SprayPaintNetworkDrawingSync>();
    }
    object.AddComponent<ToolMarks>();
});

}  // namespace game
