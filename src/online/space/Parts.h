#pragma once

#include "engine/base/GameObject.h"

namespace game::TarnwickOnline {

// An empty part of something that is being built.
inline GameObject& AddPart(GameObject& parent, const char* name, Vector3 place = {}) {
    GameObject& part = GameObject::Create(name, &parent.GetTransform());
    part.GetTransform().SetLocalPosition(place);
    return part;
}

}  // namespace game::TarnwickOnline
