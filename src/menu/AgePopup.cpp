/*
 * Asks for the age with a slider and stores the answer. Wake prepares the slider and shows the
 * popup unless an answer is already stored. SliderChanged keeps the number that Confirm later
 * saves and sends to analytics.
 */
#include "menu/AgePopup.h"

#include "core/Format.h"
#include "engine/base/Log.h"
#include "engine/data/Preferences.h"
#include "engine/math/MathHelpers.h"
#include "scene/AlphaSwitcher.h"
#include "services/AnalticsManager.h"
#include "services/AnalyticsConstants.h"

namespace game {

void AgePopup::Wake() {
    _ageSlider->SetRange(0, float(_maxAge));
    _ageSlider->SetWholeNumbers(true);
    // Slider, text and _currentAge all start at 0, so confirming without moving the slider stores
    // 0.
    _ageSlider->SetSilently(0);
    _ageSlider->OnValueChanged.Add(*this, &AgePopup::SliderChanged);
    _confirmButton->OnClick.Add(*this, &AgePopup::Confirm);
    _ageText->SetText("0");
    // A separate flag is needed because 0 is a possible age and can't stand for "not asked yet".
    if (Preferences().GetInt(AgeSavedKey) == 1)
        Close();
    else
        Open();
}

void AgePopup::Open() {
    _content->SetActive(true);
    if (!_alphaSwitcher) return;
    _alphaSwitcher->SetAlpha(0);
    _alphaSwitcher->Switch(true);
}

void AgePopup::Close() { _content->SetActive(false); }

void AgePopup::SliderChanged(float value) {
    _currentAge = Math::RoundToInt(value);
    _ageText->SetText(std::to_string(_currentAge));
}

void AgePopup::Confirm() {
    Preferences().SetInt(AgeSavedKey, 1);
    Preferences().SetInt(SavedAgeKey, _currentAge);
    Preferences().Save();
    const std::string event = std::string(AnalyticsConstants::PLAYER_AGE) + std::to_string(_currentAge);
    Log::Info(Format("Send analytics event with age: {0}", _currentAge));
    AnalticsManager::SendEvent(event);
    Close();
}

}  // namespace game
