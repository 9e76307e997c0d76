#include "player/PanelWidgets.h"

#include <cmath>

#include "core/Format.h"
#include "core/GlobalSettings.h"
#include "core/LoggerHelper.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"

namespace game {

void ScaleSwitcher::SwitchScale(bool open) {
    Tweens::Resize(*GetComponent<CanvasRect>(), open ? openScale : closedScale, transitionTime).Ease(Ease::Linear);
}

// --- A long text ---

Routine TextScroller::Measure() {
    co_await Seconds(1);
    const float longer = txtRect->Size().x - maskRect->Size().x;
    if (longer <= 0) co_return;
    defaultPosition = {longer / 2, 0, 0};
    Scroll();
}

void TextScroller::Scroll() {
    txtRect->transform.SetLocalPosition(defaultPosition);
    Tweens::MoveLocal(txtRect->transform, -defaultPosition, 2).Delay(1).RealTime().BindTo(*this).OnComplete([this] {
        Scroll();
    });
}

// --- Values ---

void SliderHandlerController::Update() {
    if (!slider || !handlerTxt) return;
    const double value = std::nearbyint(double(slider->Value()) * 10) / 10;
    handlerTxt->SetText(Format("{0}", value) + (addPersentageSymbol ? "%" : ""));
}

void SliderController::Update() {
    if (slider && minTxt) minTxt->SetText(Format("{0}", slider->Min()));
    if (slider && maxTxt) maxTxt->SetText(Format("{0}", slider->Max()));
    SliderHandlerController::Update();
}

void CheckBox::OnClick(bool fromButton) {
    LoggerHelper::Log("check");
    if (secondBox && fromButton) secondBox->OnClick(false);
    if (checkMark) checkMark->SetActive(!checkMark->ActiveSelf());
}

void VolumeManager::Start() {
    if (!slider) slider = GetComponent<Slider>();
    if (!slider) return;
    slider->OnValueChanged.Add(*this, &VolumeManager::SetVolume);
    slider->SetSilently(GlobalSettings::MainVolume());
    SetVolume(slider->Value());
}

void VolumeManager::SetVolume(float volume) {
    GlobalSettings::SetMainVolume(volume);  // sets the volume of all sounds
    Preferences().SetFloat("Volume", volume);
}

void ButtonLink::OpenLink(const std::string& link) { Platform().OpenLink(link); }

void ButtonLink::Wake() {
    if (Button* button = GetComponent<Button>()) button->OnClick.Add(*this, [this] { OpenLink(page); });
}

}  // namespace game
