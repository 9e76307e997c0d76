#include "vehicles/control/DisplaySwitches.h"

#include "core/Format.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"
#include "engine/render/FrameLimit.h"
#include "engine/render/Graphics.h"

namespace game::Trundor {

static const char* const qualityKey = "Quality";

void QualitySwitch::Start() { Apply(Preferences().GetInt(qualityKey, Graphics().Quality())); }

void QualitySwitch::OnPointerClick(Pointer&) {
    const int next = (Graphics().Quality() + 1) % int(Graphics().QualityNames().size());
    Preferences().SetInt(qualityKey, next);
    Apply(next);
}

void QualitySwitch::Apply(int quality) {
    Graphics().SetQuality(quality);
    if (CurrentFpsText)
        CurrentFpsText->SetText(Format("Quality: {0}", Graphics().QualityNames()[Graphics().Quality()]));
}

void TargetFrameSwitch::Start() { Apply(Platform().device.kind == DeviceKind::Computer ? 60 : 30); }

void TargetFrameSwitch::OnPointerClick(Pointer&) { Apply(FrameLimit::perSecond == 60 ? 30 : 60); }

void TargetFrameSwitch::Apply(int framesPerSecond) {
    FrameLimit::perSecond = framesPerSecond;
    if (CurrentFpsText) CurrentFpsText->SetText(Format("Max FPS: {0}", framesPerSecond));
}

}  // namespace game::Trundor
