#include "online/session/settings/bl_PostProcessEffects.h"

#include "online/session/bl_EventHandler.h"

namespace game::TarnwickOnline {

void bl_PostProcessEffects::OnEnable() {
    before = Graphics().effects;
    bl_EventHandler::onEffectChange->Add(*this, &bl_PostProcessEffects::OnEffectChange);
}

void bl_PostProcessEffects::OnDisable() {
    bl_EventHandler::onEffectChange->Remove(*this, &bl_PostProcessEffects::OnEffectChange);
    Graphics().effects = before;
}

// Antialiasing is left out, as it is a setting of the whole game.
void bl_PostProcessEffects::OnEffectChange(bool aberration, bool, bool bloom, bool occlusion, bool motionBlur) {
    Graphics().effects = {bloom, occlusion, aberration, motionBlur};
}

}  // namespace game::TarnwickOnline
