/*
 * Gets a list of announced items from the remote config or from a stored copy, then loads the pack
 * of each item. Control runs from Initialize to FetchList, which passes the text to
 * LoadItemsFromJson, and that starts LoadBundles. The lookups further down turn a loaded pack into
 * AnnouncementData when they are asked. All of them share the static list, whose content can be
 * replaced while a download is still waiting. Failed fetches and downloads are repeated after a
 * pause, so readiness is reported by status and event, not by a return value.
 */
#include "content/Announcements.h"

#include <algorithm>

#include "core/LoggerHelper.h"
#include "core/Lower.h"
#include "core/RemoteConfig.h"
#include "core/iOSManager.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"

namespace game::Veltro::Services::PSA {

namespace {

constexpr float retryDelay = 5, remoteConfigDelay = 2;  // seconds

struct AnnouncementConfig {
    std::vector<AnnouncementItemPreset> Items;

    RECORD_FIELDS(Items)
};

// AnnouncementData as it is stored in the pack, where object and icon are names.
struct AnnouncementFile {
    std::string Name, Prefab, Icon;
    TarnwickOnline::GameObjectCategory Category = TarnwickOnline::GameObjectCategory::Vorlims;
    AnnouncementData::PriceType Price = AnnouncementData::PriceType::Free;

    RECORD_FIELDS(Name, Prefab, Category, Price, Icon)
};

Files::Path CachedList() { return Files::Root() / "psa.json"; }

}  // namespace

}  // namespace game::Veltro::Services::PSA

// A specialization has to stand in a namespace that encloses engine, so game's is closed before it
// and opened again after it. It must also come before GetBundleData, whose Load and LoadAll calls
// use it.
template <> struct engine::ResourceFile<game::Veltro::Services::PSA::AnnouncementFile> {
    static std::vector<std::string_view> Endings() { return {".asset"}; }
    static auto Read(const std::string& bytes, std::string& problem) {
        using File = game::Veltro::Services::PSA::AnnouncementFile;
        auto file = GeneralJson::Read<File>(bytes, &problem);
        return file ? std::make_shared<File>(std::move(*file)) : nullptr;
    }
};

namespace game::Veltro::Services::PSA {

void Announcements::Log(std::string_view message) {
    engine::Log::Info("<color=#ed34b6>[Announcements]</color> " + std::string(message));
}
void Announcements::LogWarning(std::string_view message) {
    engine::Log::Warning("<color=#ed34b6>[Announcements]</color> " + std::string(message));
}
void Announcements::LogError(std::string_view message) {
    engine::Log::Error("<color=#ed34b6>[Announcements]</color> " + std::string(message));
}

// --- The list ---

void Announcements::Initialize(ModeType newMode) {
    // Set before the early return so that a later call still changes the mode, and before
    // FetchList, which picks its key by it.
    mode = newMode;
    if (std::exchange(*IsInitialized, true)) return;
    FetchList();
    if (newMode != ModeType::Development) return;
    GameObject& label = GameObject::Create("DevModeIndicator");
    label.KeepAcrossScenes();
    label.AddComponent<DevModeIndicator>();
}

Task<> Announcements::FetchList() {
    status = StatusType::FetchingRemoteConfig;
    // Read once, before the loop: this text is the fallback of every try and the list in test
    // mode. A missing file counts as an empty one.
    const std::string kept = Files::Read(CachedList()).value_or("");
    if (!kept.empty()) Log("Found saved config file.");
    // The wait stands in the loop's last clause, so the first try runs at once and each continue
    // costs five seconds.
    for (;; co_await RealSeconds(retryDelay)) {
        if (!Web().IsReachable()) {
            Log("No internet connection.");
            if (!kept.empty()) {
                Log("Using cached data.");
                LoadItemsFromJson(kept);
                co_return;
            }
            Log("No cached data available. Waiting for internet...");
            continue;
        }
        if (!RemoteConfig::IsReady()) {
            Log("Remote config not ready. Waiting...");
            co_await RealSeconds(remoteConfigDelay);
            // If the config is still not ready after these two seconds, the next look at the
            // connection comes 2 + 5 = 7 seconds after the last.
            if (!RemoteConfig::IsReady()) continue;
        }
        const std::string key = *mode == ModeType::Development ? "DEV_PSA_ITEMS" : "PSA_ITEMS";
        Log("Getting remote config, key: " + key);
        const auto value = RemoteConfig::GetValue<std::string>(key, "");
        if (!value.empty()) {
            Log(value != kept ? "Saving new remote config data..." : "Remote config data unchanged.");
            std::string problem;
            // The order of the conditions matters: the text is stored only after it was parsed
            // without a problem, so a broken remote value can't replace the stored list. Test mode
            // loads the stored text and writes nothing.
            if (LoadItemsFromJson(*Test ? kept : value) && !*Test && !Files::Write(CachedList(), value, &problem))
                Log("Failed to save remote config: " + problem);
            if (*hasList) Log("Remote config loaded successfully.");
            co_return;
        }
        LogWarning("Remote config is empty or key not found.");
        if (!kept.empty()) {
            Log("Using cached data instead.");
            LoadItemsFromJson(kept);
            co_return;
        }
        Log("No cached data available. Retrying...");
    }
}

bool Announcements::LoadItemsFromJson(const std::string& json) {
    std::string problem;
    auto config = GeneralJson::Read<AnnouncementConfig>(json, &problem);
    // Replaces the whole list, so references into the old one become invalid. A text that can't be
    // read leaves an empty list, and hasList is set all the same.
    items = config ? std::move(config->Items) : std::vector<AnnouncementItemPreset>();
    *hasList = true;
    if (!config) LogError("Failed to parse JSON: " + (problem.empty() ? json : problem));
    if (!problem.empty()) return false;
    for (const AnnouncementItemPreset& item : *items) Log("Config Loaded " + item.Pack + " item");
    // Not awaited: the result speaks of the text alone, and downloads go on after the return.
    LoadBundles();
    return config.has_value();
}

// --- The packs ---

Task<> Announcements::LoadBundles() {
    Log("Loading bundles started.");
    status = StatusType::LoadingBundles;
    for (size_t i = 0; i < items->size(); ++i) {
        // A copy, because the list may be replaced during the download and a reference into it
        // would dangle.
        const std::string name = (*items)[i].Pack;
        PackRef pack;
        if (*Test) {
            const Files::Path path =
                Files::Asset("LoadedBundles") / (Files::PlainName(name).value_or("") + Pack::extension);
            Log("[TEST MODE] Loading bundle from local path: " + path.string());
            pack = Packs().Open(path);
            if (!pack) Log("[TEST MODE] Failed to load local bundle: " + path.string());
        } else {
            pack = co_await AnnouncementsServer::DownloadBundle(name);
        }
        // The list may have become shorter during the wait, so the index is checked again before
        // the item is touched.
        if (i >= items->size()) break;
        AnnouncementItemPreset& item = (*items)[i];
        item.LoadedBundle = pack;
        if (!pack) {
            LogError("Failed to load bundle for " + name);
            continue;
        }
        Log("Bundle " + name + " loaded and stored successfully!");
        const AnnouncementData* data = item.GetBundleData();
        if (!data)
            LogError("Could not load AnnouncementData from bundle " + name);
        else if (!data->Prefab)
            Log("Prefab is null in AnnouncementData " + name);
        else
            Log("Prefab loaded: " + data->Prefab->name);
    }
    // Set before the event so that its handlers see Ready. Both steps are also reached if the list
    // is empty or some packs failed.
    status = StatusType::Ready;
    OnAnnouncementsReady->Raise();
    Log("All bundles loaded.");
}

std::string AnnouncementsServer::AddressOf(const std::string& bundleName) {
    std::string address = Platform().Setting("announcementServer");
    while (address.ends_with('/')) address.pop_back();
    if (address.empty()) return address;
    // The name is put in lower case before it is encoded, so a pack listed as Siren is requested
    // as announcement_siren.
    return address + "/" + Platform().device.applicationId + (iOSManager::IsIOS() ? "/ios" : "/android") +
           "/announcement_" + WebEncode(Lower(bundleName)) + Pack::extension;
}

Task<PackRef> AnnouncementsServer::DownloadBundle(std::string bundleName) {
    // The loop ends only with a pack, so LoadBundles doesn't go on to its next item before this
    // one has arrived.
    for (;; co_await RealSeconds(retryDelay)) {
        while (!Web().IsReachable()) co_await RealSeconds(0.5f);
        WebRequest request(AddressOf(bundleName));
        request.secrets = {{"Authorization", "Bearer " + Platform().Setting("announcementToken")}};
        request.secretsFor = request.address;
        Announcements::Log("Try to download bundle " + bundleName + ": " + request.address);
        const PackAnswer answer = co_await Packs().Download(std::move(request));
        if (answer.pack) {
            Announcements::Log("Bundle " + bundleName + " loaded successfully!");
            co_return answer.pack;
        }
        Announcements::LogError("Server return error: " + answer.error);
    }
}

void Announcements::UnloadBundles(bool unloadAllLoadedObjects) {
    for (AnnouncementItemPreset& item : *items) {
        if (!item.LoadedBundle) continue;
        Log("Unloading bundle: " + item.Pack);
        item.Unload(unloadAllLoadedObjects);
    }
}

// --- The content of packs ---

const AnnouncementData* AnnouncementItemPreset::GetBundleData() const {
    if (!LoadedBundle) {
        Log::Error("[Announcements] GetBundleData() Bundle with id '" + Pack + "' is not loaded.");
        return nullptr;
    }
    // Once built, the description stays in data, and further calls return the same pointer until
    // Unload or a new list.
    if (data) return data.get();
    auto file = LoadedBundle->Load<AnnouncementFile>(Files::PlainName(Pack).value_or(""));
    if (!file) {
        // A description that isn't named like its pack is accepted too: the first one in the pack
        // then counts.
        const auto all = LoadedBundle->LoadAll<AnnouncementFile>();
        if (all.empty()) return nullptr;
        file = all.front();
    }
    data = std::make_shared<AnnouncementData>();
    data->Name = file->Name;
    // The stored record holds only names, which become objects of the same pack here. Prefab can
    // be null afterwards, so callers check it.
    data->Prefab = Ref<GameObject>(LoadedBundle->Load<GameObject>(file->Prefab));
    data->Category = file->Category;
    data->Price = file->Price;
    data->Icon = LoadedBundle->Load<Sprite>(file->Icon);
    return data.get();
}

void AnnouncementItemPreset::Unload(bool withTemplate) {
    // The template has to go first, as it is reached through data. Pointers that GetBundleData
    // returned must not be used after an unload.
    if (withTemplate && data && data->Prefab) Destroy(*data->Prefab);
    data = nullptr;
    LoadedBundle = nullptr;
}

GameObject* Announcements::GetObjectPrefab(const std::string& id) {
    // Before there is a list, a missing item is no error, so nothing is logged.
    if (!*hasList) return nullptr;
    const auto item = std::ranges::find(*items, id, &AnnouncementItemPreset::Pack);
    if (item == items->end()) {
        LoggerHelper::LogError("[Announcements] AnnouncementItemPreset with id '" + id + "' is not found.");
        return nullptr;
    }
    const AnnouncementData* data = item->GetBundleData();
    if (!data)
        LoggerHelper::LogError("[Announcements] BundleData for AnnouncementItemPreset with id '" + id +
                               "' is not loaded.");
    else if (!data->Prefab)
        LoggerHelper::LogError("[Announcements] Prefab with name '" + id + "' is not found in bundle.");
    return data ? data->Prefab.Get() : nullptr;
}

const AnnouncementData* Announcements::GetAnnouncementData(const std::string& packName) {
    const auto item = std::ranges::find(*items, packName, &AnnouncementItemPreset::Pack);
    return item == items->end() ? nullptr : item->GetBundleData();
}

const AnnouncementData* Announcements::GetAnnouncementData(int index) {
    // An empty list gives null for index 0 as well, and so does GetLatestAnnouncementData.
    return index < 0 || index >= int(items->size()) ? nullptr : (*items)[size_t(index)].GetBundleData();
}

void DevModeIndicator::Start() {
    Canvas& canvas = CreateCanvas("DevMode", 200);
    // As a child, the canvas shares the life of this object, which Initialize keeps across scenes.
    canvas.transform.SetParent(&transform);
    Text& label = Widgets::Label(canvas.gameObject, "Label", "DEV MODE", 14, {0, 0});
    label.GetRect().Pin({0, 0}, {10, 5}, {150, 25});
    label.outline = 1;
    label.outlineColor = Color::Black;
}

}  // namespace game::Veltro::Services::PSA
