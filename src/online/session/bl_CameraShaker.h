#pragma once

#include <map>

#include "online/session/bl_CameraShakerBase.h"

namespace game::TarnwickOnline {

// Shakes the camera on which it sits. Each shake fades until it is over.
class bl_CameraShaker : public bl_CameraShakerBase {
public:
    void SetShake(const ShakerPresent& present, const std::string& key) override;
    void RemoveShake(const std::string& key) override { shakes.erase(key); }
    void Stop() override { shakes.clear(); }

    void LateUpdate() override;

private:
    struct Shake {
        ShakerPresent present;
        double began = 0;  // game time
    };
    std::map<std::string, Shake> shakes;
    bool turned = false;
};

}  // namespace game::TarnwickOnline
