#pragma once

#include "core/Layers.h"
#include "engine/physics/BoxCollider.h"
#include "online/session/NetCore.h"

namespace game {

// Lets the current world play online, on level ground of this width in metres.
inline void PlayOnline(float width = 60) {
    SetUpCollisionLayers();
    TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
    GameObject::Create("NetCore").AddComponent<TarnwickOnline::NetCore>();
    GameObject& ground = GameObject::Create("Ground");
    ground.GetTransform().SetPosition({0, -0.5f, 0});
    ground.AddComponent<BoxCollider>().SetSize({width, 1, width});
}

}  // namespace game
