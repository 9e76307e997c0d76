#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/GameObject.h"
#include "engine/base/Static.h"
#include "engine/data/Packs.h"
#include "engine/render/Texture.h"

namespace game {

namespace TarnwickOnline {
// What an announced item is. These are no ChapterTypes.
enum class GameObjectCategory { Vorlims, Enemies, Allies, Constructions };
}  // namespace TarnwickOnline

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
    std::string Id;
    PackRef LoadedBundle;  // null until it was downloaded
    std::shared_ptr<AnnouncementData> data;

    const AnnouncementData* GetBundleData() const { return LoadedBundle ? data.get() : nullptr; }
    template <class T> Resource<T> LoadAsset(std::string_view name) const {
        return LoadedBundle ? LoadedBundle->Load<T>(name) : Resource<T>();
    }
    template <class T> std::vector<Resource<T>> LoadAllAssets() const {
        return LoadedBundle ? LoadedBundle->LoadAll<T>() : std::vector<Resource<T>>();
    }
};

// Items that the maker announces and delivers while the game is out.
class Announcements {
public:
    enum class ModeType { Production = 0, Development = 1 };
    enum class StatusType { None, FetchingRemoteConfig, LoadingBundles, Ready };

    static void Initialize(ModeType newMode) { mode = newMode; }
    static ModeType Mode() { return *mode; }
    static StatusType Status() { return *status; }
    static std::vector<AnnouncementItemPreset>& Items() { return *items; }
    static GameObject* GetObjectPrefab(const std::string& bundleId);  // null, with a line in the log, for none
    static inline Static<Event<>> OnAnnouncementsReady;

private:
    static inline Static<ModeType> mode{ModeType::Production};
    static inline Static<StatusType> status{StatusType::None};
    static inline Static<std::vector<AnnouncementItemPreset>> items;
};

}  // namespace Veltro::Services::PSA

}  // namespace game
