#pragma once

#include <memory>
#include <string>
#include <vector>

#include "catalogue/GameObjectCategory.h"
#include "engine/base/Component.h"
#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "engine/base/GameObject.h"
#include "engine/base/Static.h"
#include "engine/data/Packs.h"
#include "engine/render/Texture.h"

namespace game {

namespace Veltro::Services::PSA {

// What a pack says about the item that it brings.
struct AnnouncementData {
    enum class PriceType { Free, Ad };
    std::string Name;  // also the item's id
    Ref<GameObject> Prefab;
    TarnwickOnline::GameObjectCategory Category = TarnwickOnline::GameObjectCategory::Vorlims;
    PriceType Price = PriceType::Free;
    SpriteRef Icon;
};

// One announced item, with the pack that brings it.
struct AnnouncementItemPreset {
    int64_t Date = 0;      // in seconds since 1970
    std::string Pack;      // its name, and the item's id
    PackRef LoadedBundle;  // null until it was downloaded

    engine::DateTime DateTime() const { return engine::DateTime::FromUnixSeconds(double(Date)); }
    // Null, with a line in the log, without the pack; null when the pack has none.
    const AnnouncementData* GetBundleData() const;
    void Unload(bool withTemplate);

    RECORD_FIELDS(Date, Pack)

private:
    mutable std::shared_ptr<AnnouncementData> data;
};

// Items that the maker announces and delivers while the game is out. Only the edition of iOSManager starts this. The
// list is a remote setting, kept for times without a connection; the packs come one after the other.
class Announcements {
public:
    enum class ModeType { Production = 0, Development = 1 };
    enum class StatusType { None, FetchingRemoteConfig, LoadingBundles, Ready };

    // Whether packs come from the game's own folder "LoadedBundles", and the list from what was kept.
    static inline Static<bool> Test{false};
    static inline Static<bool> IsInitialized{false};

    static void Initialize(ModeType newMode);  // once; later calls only change the mode
    static ModeType Mode() { return *mode; }
    static StatusType Status() { return *status; }
    static std::vector<AnnouncementItemPreset>& Items() { return *items; }
    // Answers whether it is a list. The packs of one come next.
    static bool LoadItemsFromJson(const std::string& json);
    static GameObject* GetObjectPrefab(const std::string& id);  // null, with a line in the log, for none
    static const AnnouncementData* GetAnnouncementData(const std::string& packName);
    static const AnnouncementData* GetAnnouncementData(int index);
    static const AnnouncementData* GetLatestAnnouncementData() { return GetAnnouncementData(0); }
    static void UnloadBundles(bool unloadAllLoadedObjects);
    static inline Static<Event<>> OnAnnouncementsReady;  // every pack was tried

    static void Log(std::string_view message);
    static void LogWarning(std::string_view message);
    static void LogError(std::string_view message);

private:
    static Task<> FetchList();
    static Task<> LoadBundles();

    static inline Static<ModeType> mode{ModeType::Production};
    static inline Static<StatusType> status{StatusType::None};
    static inline Static<std::vector<AnnouncementItemPreset>> items;
    static inline Static<bool> hasList{false};
};

// Where the packs come from.
class AnnouncementsServer {
public:
    // Empty while the settings name no server.
    static std::string AddressOf(const std::string& bundleName);
    // Goes on until it is there.
    static Task<PackRef> DownloadBundle(std::string bundleName);
};

// Says on the screen that the items are those for the maker's own tests.
class DevModeIndicator : public Component {
public:
    void Start() override;
};

}  // namespace Veltro::Services::PSA

}  // namespace game
