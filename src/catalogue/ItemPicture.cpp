#include "catalogue/ItemPicture.h"

#include <algorithm>
#include <chrono>

#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "content/SaveManager.h"
#include "content/StoredPicture.h"
#include "core/PictureCache.h"
#include "engine/base/Clock.h"
#include "engine/data/Resources.h"
#include "engine/render/Graphics.h"
#include "engine/ui/ScrollView.h"

namespace game {

// Returns the picture of a template. Without a window nobody sees it, so the template isn't built.
static TextureRef Portrait(const std::string& path) {
    constexpr int side = 128;
    if (!Graphics().GetWindow()) return std::make_shared<Texture>(side, side);
    const GameObject* object = Resources().Load<GameObject>(path);
    return object ? Graphics().Portrait(*object, side) : nullptr;
}

bool ItemPicture::IsInSight() const {
    const auto* view = GetComponentInParent<ScrollView>();
    const auto* window = view ? view->GetComponent<CanvasRect>() : nullptr;
    if (!window) return true;
    const Vector2 place = window->ScreenToLocal(Vector2(transform.Position()));
    const Rect seen = window->LocalRect();
    return place.y > seen.y - 100 && place.y < seen.y + seen.height + 100;
}

void ItemPicture::Update() {
    constexpr double budget = 0.004;  // seconds a frame
    if (*frame != Time().RealNow()) {
        frame = Time().RealNow();
        spent = 0;
    }
    if (*spent > budget || !image || !IsInSight()) return;
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    Take();
    *spent += std::chrono::duration<double>(Clock::now() - start).count();
}

SpriteRef ItemPicture::Of(GameObjectType type) {
    const GameObjectManager* registry = GameObjectManager::Instance();
    return registry ? Photograph(registry->GetCategoryByType(type), type) : nullptr;
}

SpriteRef ItemPicture::Photograph(ChapterType chapter, GameObjectType type) {
    SpriteRef& picture = (*pictures)[type];
    if (!picture) {
        const TextureRef taken = PictureCache::Get(NameOf(type), [&] { return Portrait(TemplatePath(chapter, type)); });
        if (taken) picture = MakeSprite(taken);
    }
    return picture;
}

SpriteRef ItemPicture::Photograph(const std::string& resource) {
    const TextureRef taken =
        PictureCache::Get(resource.substr(resource.find_last_of('/') + 1), [&] { return Portrait(resource); });
    return taken ? MakeSprite(taken) : nullptr;
}

void ItemPicture::Show(Image& image, GameObjectType type, std::function<ImageData()> stored) {
    image.color = Color::Clear;
    image.gameObject.AddComponent<ItemPicture>([&](ItemPicture& picture) {
        picture.type = type;
        picture.stored = std::move(stored);
        picture.image = image;
    });
}

void ItemPicture::Take() {
    if (stored) {
        const auto free = std::ranges::find_if(*reading, &Task<>::IsDone);
        if (free == reading->end()) return;
        *free = ShowStored();
    } else {
        image->sprite = resource.empty() ? Photograph(chapter, type) : Photograph(resource);
        image->color = Color::White;
    }
    SetEnabled(false);
}

Task<> ItemPicture::ShowStored() {
    const ImageData data = stored();
    const Task<SmallPicture> read = ReadStoredPicture(data.Data);
    // Keeps the texture alive, so that PositioningImage doesn't read it again.
    const SmallPicture picture = co_await read;
    if (!image || !picture.texture) co_return;
    SaveManager::PositioningImage(*image, data, type == GameObjectType::CompositeVorlim);
    image->color = Color::White;
}

}  // namespace game
