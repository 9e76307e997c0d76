#pragma once

// No scene of the game has any of these components.

#include <string>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// The killer whom a killed player watches, and the gun that killed him.
struct KillCamInfo {
    std::string TargetName;
    Ref<GameObject> Target;
    int GunID = 0;
};

// Shows a killed player who killed him, until he comes back.
class bl_KillCamUI : public Singleton<bl_KillCamUI> {
public:
    Ref<GameObject> content;
    Ref<Image> GunImage;
    Ref<Text> GunNameText, KillerNameText, KillCamSpectatingText, KillerHealthText, RespawnCountText;

    void Show(const KillCamInfo& info);
    void Hide();

private:
    Routine CountDown();
};

}  // namespace game::TarnwickOnline
