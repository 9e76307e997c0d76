/*
 * Supplies the rounded map pictures, shared between callers for as long as one of them holds the
 * picture, and builds the covers that a tile shows for a missing or loading map.
 */
#include "menu/MapTile.h"

#include <map>

#include "boot/MapButton_DownloadingUI.h"
#include "core/Glyphs.h"
#include "engine/data/Resources.h"
#include "menu/MenuKit.h"

namespace game {

using namespace Widgets;

SpriteRef MapPicture(const std::string& map) {
    // Weak pointers, since only the menu needs these pictures: all of them take 60 MB, which are free again in a map.
    static std::map<std::string, std::weak_ptr<Sprite>> sprites;
    // Creates an empty entry for a map that is asked for the first time. If loading fails, the
    // entry stays empty, so the next call tries again.
    std::weak_ptr<Sprite>& known = sprites[map];
    SpriteRef sprite = known.lock();
    if (sprite || map.empty()) return sprite;
    if (const auto picture = Resources().LoadOwn<Texture>("maps/pictures/" + map))
        known = sprite = MenuKit::RoundedPicture(*picture, 26);
    return sprite;
}

void AddDownloadState(GameObject& tile, const char* picture) {
    CanvasRect& rect = Place(tile, "Download");
    // As large as the tile itself, so the anchors copied from the picture below mean the same
    // place here.
    rect.Stretch();
    // The named child must already exist and have a CanvasRect. Its layout is copied once, so
    // later changes to the picture don't move the covers.
    const auto* covered = tile.GetTransform().Find(picture)->GetComponent<CanvasRect>();
    const auto cover = [&](const char* name) -> GameObject& {
        Image& shade = Panel(rect.gameObject, name, Color(0, 0, 0, 0.55f), 16);
        CanvasRect& place = shade.GetRect();
        place.SetAnchors(covered->AnchorMin(), covered->AnchorMax());
        place.SetPivot(covered->Pivot());
        place.SetAnchoredPosition(covered->AnchoredPosition());
        place.SetSizeDelta(covered->SizeDelta());
        // The covers take no pointer input and start hidden; MapButton_DownloadingUI receives both
        // of them at the end.
        shade.isTarget = false;
        shade.gameObject.SetActive(false);
        return shade.gameObject;
    };
    constexpr Vector2 middle{0.5f, 0.5f};
    GameObject& missing = cover("Missing");
    Picture(missing, "Icon", Glyph("download")).GetRect().SetSizeDelta({72, 72});
    GameObject& loading = cover("Loading");
    Slider& bar = MakeBar(loading, "Bar", Accent);
    // With a width delta of 0, the anchors alone set the bar's width: on a cover 200 wide it is
    // 168.
    bar.GetComponent<CanvasRect>()->SetAnchors({0.08f, 0.5f}, {0.92f, 0.5f});
    bar.GetComponent<CanvasRect>()->SetAnchoredPosition({0, -14});
    bar.GetComponent<CanvasRect>()->SetSizeDelta({0, 24});
    Text& percent = Label(loading, "Percent", "0%", 36);
    percent.GetRect().Pin(middle, {0, 30}, {206, 48});
    Text& size = Label(loading, "Size", "", 20);
    size.GetRect().Pin(middle, {0, -46}, {206, 32});
    rect.gameObject.AddComponent<MapButton_DownloadingUI>([&](MapButton_DownloadingUI& state) {
        state._downloadBundleUI = missing;
        state._downloadingProgressBundleUI = loading;
        state._progressSlider = bar;
        state._progressPercentText = percent;
        state._progressMbText = size;
    });
}

}  // namespace game
