#pragma once

// No scene of the game has any of these.

#include <string>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Who is watched by a player who has been killed, and with what.
struct KillCamInfo {
    std::string TargetName;
    Ref<GameObject> Target;
    int GunID = 0;
};

// Tells him so until he comes back.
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
