#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

struct RecoilData {
    float Amount = 0;  // degrees
    float Speed = 2;
};

// Kicks the weapon of this device's player up at every shot.
class bl_RecoilBase : public Component {
public:
    virtual void SetRecoil(const RecoilData& data) = 0;
};

}  // namespace game::TarnwickOnline
