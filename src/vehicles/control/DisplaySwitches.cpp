#include "vehicles/control/DisplaySwitches.h"

#include "core/Format.h"
#include "engine/platform/Platform.h"
#include "engine/render/Graphics.h"
#include "menu/ScreenSettings.h"
#include "online/session/bl_RuntimeSettingsProfile.h"

namespace game::Trundor {

using TarnwickOnline::bl_RuntimeSettingsProfile;

void QualitySwitch::OnEnable() {
    if (CurrentFpsText)
        CurrentFpsText->SetText(Format("Quality: {0}", Graphics().QualityNames()[Graphics().Quality()]));
}

void QualitySwitch::Start() {
    ScreenSettings::Apply();
    OnEnable();
}

void QualitySwitch::OnPointerClick(Pointer&) {
    const int next = (Graphics().Quality() + 1) % int(Graphics().QualityNames().size());
    bl_RuntimeSettingsProfile::Current().SetSettingOf("Quality", next, true);
    Start();
}

void TargetFrameSwitch::OnEnable() {
    const int most = Graphics().frameCap;
    if (CurrentFpsText) CurrentFpsText->SetText(most > 0 ? Format("Max FPS: {0}", most) : "Max FPS: screen");
}

void TargetFrameSwitch::Start() {
    const int usual = Platform().device.kind == DeviceKind::Computer ? 60 : 30;
    if (!bl_RuntimeSettingsProfile::Current().HasChosen("Frame Rate")) Set(usual, false);
    OnEnable();
}

void TargetFrameSwitch::OnPointerClick(Pointer&) { Set(Graphics().frameCap == 60 ? 30 : 60, true); }

void TargetFrameSwitch::Set(int framesPerSecond, bool save) {
    bl_RuntimeSettingsProfile::Current().SetSettingOf("Frame Rate", framesPerSecond, save);
    ScreenSettings::Apply();
    OnEnable();
}

}  // namespace game::Trundor
