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

// A pack's description of the item that it brings.
struct AnnouncementData {
    enum class PriceType { Free, Ad };
    std::string Name;  // name of the item, and its id
    Ref<GameObject> Prefab;
    TarnwickOnline::GameObjectCategory Category = TarnwickOnline::GameObjectCategory::Vorlims;
    PriceType Price = PriceType::Free;
    SpriteRef Icon;
};

// One announced item, with the pack that brings it.
struct AnnouncementItemPreset {
    int64_t Date = 0;      // in seconds since 1970
    std::string Pack;      // name of the pack, and id of the item
    PackRef LoadedBundle;  // null until it was downloaded

    engine::DateTime DateTime() const { return engine::DateTime::FromUnixSeconds(double(Date)); }
    // Returns null if the pack is not loaded (the log says so) or has no description.
    const AnnouncementData* GetBundleData() const;
    void Unload(bool withTemplate);

    RECORD_FIELDS(Date, Pack)

private:
    mutable std::shared_ptr<AnnouncementData> data;
};

// Items that the maker announces and delivers after the game's release. Only the edition of iOSManager starts this. The
// list is a remote setting and is stored for times without a connection. The packs are loaded one after the other.
class Announcements {
public:
    enum class ModeType { Production = 0, Development = 1 };
    enum class StatusType { None, FetchingRemoteConfig, LoadingBundles, Ready };

    // For tests: packs come from the game's own folder "LoadedBundles", and the list from the stored file.
    static inline Static<bool> Test{false};
    static inline Static<bool> IsInitialized{false};

    static void Initialize(ModeType newMode);  // only the first call starts; later ones just change the mode
    static ModeType Mode() { return *mode; }
    static StatusType Status() { return *status; }
    static std::vector<AnnouncementItemPreset>& Items() { return *items; }
    // Returns whether the text is a list. If so, its packs are loaded next.
    static bool LoadItemsFromJson(const std::string& json);
    static GameObject* GetObjectPrefab(const std::string& id);  // null if there is none; the log says so
    static const AnnouncementData* GetAnnouncementData(const std::string& packName);
    static const AnnouncementData* GetAnnouncementData(int index);
    static const AnnouncementData* GetLatestAnnouncementData() { return GetAnnouncementData(0); }
    static void UnloadBundles(bool unloadAllLoadedObjects);
    static inline Static<Event<>> OnAnnouncementsReady;  // raised after the game has tried to load every pack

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

// Downloads the packs.
class AnnouncementsServer {
public:
    // Returns an empty text if the settings name no server.
    static std::string AddressOf(const std::string& bundleName);
    // Tries again until the pack has arrived.
    static Task<PackRef> DownloadBundle(std::string bundleName);
};

// A label on the screen which says that the items are those for the maker's own tests.
class DevModeIndicator : public Component {
public:
    void Start() override;
};

}  // namespace Veltro::Services::PSA

}  // namespace game
