#include "content/Announcements.h"

#include "engine/base/Log.h"

namespace game::Veltro::Services::PSA {

GameObject* Announcements::GetObjectPrefab(const std::string& bundleId) {
    for (const AnnouncementItemPreset& item : *items) {
        if (item.Id != bundleId) continue;
        const AnnouncementData* data = item.GetBundleData();
        if (!data)
            Log::Error("[Announcements] BundleData for AnnouncementItemPreset with id '" + bundleId +
                       "' is not loaded.");
        else if (!data->Prefab)
            Log::Error("[Announcements] Prefab with name '" + bundleId + "' is not found in bundle.");
        return data ? data->Prefab.Get() : nullptr;
    }
    Log::Error("[Announcements] AnnouncementItemPreset with id '" + bundleId + "' is not found.");
    return nullptr;
}

}  // namespace game::Veltro::Services::PSA
