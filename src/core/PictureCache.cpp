#include "core/PictureCache.h"

#include <deque>
#include <fstream>

#include "engine/base/Static.h"
#include "engine/base/World.h"
#include "engine/data/CacheFolder.h"

namespace game {

namespace {

const Files::Path& Folder() {
    static const Static<Files::Path> folder;
    // The pictures depend on these folders of assets: when a file there changes, the cache is emptied.
    if (folder->empty()) *folder = CacheFolder(Files::Root() / "Cache/Pictures", {"catalogue", "models", "weapons"});
    return *folder;
}

bool IsEmpty(const Texture& picture) {
    for (size_t alpha = 3; alpha < picture.Pixels().size(); alpha += 4)
        if (picture.Pixels()[alpha] > 0) return false;
    return true;
}

Files::Path FileOf(std::string_view name) { return Folder() / (std::string(name) + ".png"); }

TextureRef Kept(std::string_view name) {
    const auto bytes = Files::Read(FileOf(name));
    return bytes ? Texture::FromBytes({reinterpret_cast<const uint8_t*>(bytes->data()), bytes->size()}) : nullptr;
}

// Draws the pictures that were put off, one a frame.
class LatePictures : public WorldModule {
public:
    std::deque<std::function<void()>> waiting;

    void EndFrame() override { DrawNext(); }
    bool DrawNext() {
        if (waiting.empty()) return false;
        const auto draw = std::move(waiting.front());
        waiting.pop_front();
        draw();
        return true;
    }
};

}  // namespace

TextureRef PictureCache::GetSoon(std::string_view name, int side, std::function<TextureRef()> draw) {
    const auto self = std::make_shared<std::weak_ptr<Texture>>();
    const auto picture = std::make_shared<Texture>(side, side, [=, name = std::string(name)](Texture& blank) {
        const auto copy = [side](const TextureRef& from, Texture& to) {
            if (from && from->Width() == side && from->Height() == side) to.Pixels() = from->Pixels();
        };
        if (const TextureRef kept = Kept(name)) return copy(kept, blank);
        World::Current().Module<LatePictures>().waiting.push_back([=] {
            const TextureRef late = self->lock();
            if (!late) return;
            copy(Get(name, draw), *late);
            late->Changed();
        });
    });
    *self = picture;
    return picture;
}

bool PictureCache::DrawWaiting() {
    LatePictures& late = World::Current().Module<LatePictures>();
    const bool any = !late.waiting.empty();
    while (late.DrawNext()) {}
    return any;
}

TextureRef PictureCache::Get(std::string_view name, const std::function<TextureRef()>& draw) {
    if (TextureRef kept = Kept(name)) return kept;
    TextureRef drawn = draw();
    if (!drawn || IsEmpty(*drawn)) return drawn;
    // Written without the safeguards for the player's files: a picture that is only half written is drawn again.
    const auto png = drawn->ToPng();
    std::ofstream(FileOf(name), std::ios::binary)
        .write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
    return drawn;
}

}  // namespace game
