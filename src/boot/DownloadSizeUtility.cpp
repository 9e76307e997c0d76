#include "boot/DownloadSizeUtility.h"

#include "core/Format.h"
#include "engine/math/MathHelpers.h"

namespace game {

float DownloadSizeUtility::GetLoadedMb(float progress, float totalSizeMb) {
    return Math::Clamp01(progress) * totalSizeMb;
}

float DownloadSizeUtility::GetRemainingMb(float progress, float totalSizeMb) {
    return totalSizeMb - GetLoadedMb(progress, totalSizeMb);
}

std::string DownloadSizeUtility::GetProgressText(float progress, float totalSizeMb) {
    return Format("{0:F1}M/{1:F1}M", GetLoadedMb(progress, totalSizeMb), totalSizeMb);
}

std::string DownloadSizeUtility::GetRemainingText(float progress, float totalSizeMb) {
    return Format("{0:F1} MB left", GetRemainingMb(progress, totalSizeMb));
}

}  // namespace game
