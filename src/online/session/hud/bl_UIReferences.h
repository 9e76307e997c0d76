#pragma once

#include "core/Singleton.h"
#include "engine/ui/Image.h"

namespace game::TarnwickOnline {

// The black screen from which a match appears. Also tells the player how much a medical kit has healed him.
class bl_UIReferences : public Singleton<bl_UIReferences> {
public:
    Ref<Image> blackScreen;

    void FinalFade(bool fadeIn, float delay = 0);  // fades to black, or back to the game, within a second

    void OnEnable() override;
    void OnDisable() override;
    void Start() override { FinalFade(false); }

private:
    void OnPicUpMedKit(int amount);
};

}  // namespace game::TarnwickOnline
