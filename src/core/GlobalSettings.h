#pragma once

#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// The player's settings for the whole game. Every change is announced at once and stored with the other preferences.
class GlobalSettings {
public:
    static float LookSensitivity() { return current->lookSensitivity; }  // 0 to 1
    static float MainVolume() { return current->mainVolume; }            // 0 to 1
    static bool Vibration() { return current->vibration; }
    static void SetLookSensitivity(float value);
    static void SetMainVolume(float value);
    static void SetVibration(bool on);

    static inline Static<Event<>> OnLookSensitivityChanged, OnMainVolumeChanged, OnVibrationChanged;

private:
    struct Values {
        Values();  // reads the stored settings
        float lookSensitivity, mainVolume;
        bool vibration;
    };
    static inline Static<Values> current;
};

}  // namespace game
