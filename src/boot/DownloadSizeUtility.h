#pragma once

#include <string>

namespace game {

// Texts about the megabytes of a download. `progress` runs from 0 to 1.
struct DownloadSizeUtility {
    static float GetLoadedMb(float progress, float totalSizeMb);
    static float GetRemainingMb(float progress, float totalSizeMb);
    static std::string GetProgressText(float progress, float totalSizeMb);   // "20.0M/60.0M"
    static std::string GetRemainingText(float progress, float totalSizeMb);  // "40.0 MB left"
};

}  // namespace game
