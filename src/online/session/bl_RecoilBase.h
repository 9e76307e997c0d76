#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

struct RecoilData {
    float Amount = 0;  // degrees
    float Speed = 2;
};

// Kicks the own player's weapon up at every shot.
class bl_RecoilBase : public Component {
public:
    virtual void SetRecoil(const RecoilData& data) = 0;
};

}  // namespace game::TarnwickOnline
