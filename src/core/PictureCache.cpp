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
    // What the pictures are drawn from.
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

// Draws what was put off, one picture a frame.
class LatePictures : public WorldModule {
public:
    std::deque<std::function<void()>> waiting;

    void EndFrame() override {
        if (waiting.empty()) return;
        const auto draw = std::move(waiting.front());
        waiting.pop_front();
        draw();
    }
};

}  // namespace

TextureRef PictureCache::GetSoon(std::string_view name, TextureRef blank, std::function<TextureRef()> draw) {
    if (TextureRef kept = Kept(name)) return kept;
    World::Current().Module<LatePictures>().waiting.push_back([name = std::string(name), blank, draw] {
        const TextureRef drawn = Get(name, draw);
        if (!drawn || drawn->Width() != blank->Width() || drawn->Height() != blank->Height()) return;
        blank->Pixels() = drawn->Pixels();
        blank->Changed();
    });
    return blank;
}

TextureRef PictureCache::Get(std::string_view name, const std::function<TextureRef()>& draw) {
    if (TextureRef kept = Kept(name)) return kept;
    TextureRef drawn = draw();
    if (!drawn || IsEmpty(*drawn)) return drawn;
    // Not stored as carefully as what the player made: half a picture is drawn anew.
    const auto png = drawn->ToPng();
    std::ofstream(FileOf(name), std::ios::binary)
        .write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
    return drawn;
}

}  // namespace game
