#include "economy/skins/SkinsSelector.h"

#include "catalogue/ItemPicture.h"
#include "core/Glyphs.h"
#include "economy/skins/SkinsSelectionManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "menu/MenuKit.h"

namespace game {

using namespace Widgets;
using namespace MenuKit;

void SkinsSelector::SetSkins(SkinsSelectionConfig::SkinCategoryTypes category,
                             const std::vector<const SkinsSelectionConfig::Skin*>& skins) {
    _skins = skins;
    for (int i = 0; i < int(skins.size()); ++i) {
        const auto& skin = *skins[size_t(i)];
        Image& dot = Picture(dotsParent->gameObject, "Dot", DiscSprite());
        dot.GetRect().SetSizeDelta({12, 12});
        dot.color = Color::White.WithAlpha(0.25f);
        Image& on = Picture(dot.gameObject, "On", DiscSprite());
        on.GetRect().Stretch();
        on.color = Accent;
        Image& ground = Panel(imagesParent->gameObject, skin.ResourceName(category), Key);
        ground.GetRect().SetSizeDelta({76, 76});
        Image& icon = Picture(ground.gameObject, "Icon", ItemPicture::Of(skin.ResourceName(category)));
        icon.GetRect().Stretch(4, 4, 4, 4);
        icon.color = SkinsSelectionManager::IsSkinLocked(skin) ? Color::Black : Color::White;
        auto& button = ground.gameObject.AddComponent<Button>();
        button.OnClick.Add(*this, [this, i] { SelectParticularSkin(i); });
    }
}

void SkinsSelector::SwitchSkin(int order) {
    if (locked->ActiveSelf()) return;
    const int place = OnSwitchSkin ? OnSwitchSkin(order) : order;
    UpdateDots(place);
    SetSkinLockUI(place);
}

void SkinsSelector::SelectParticularSkin(int number) {
    if (OnSelectParticularSkin) OnSelectParticularSkin(number);
    UpdateDots(number);
    SetSkinLockUI(number);
}

void SkinsSelector::UpdateDots(int selectedNumber) {
    for (int i = 0; i < dotsParent->ChildCount(); ++i)
        dotsParent->Child(i).Child(0).gameObject.SetActive(i == selectedNumber);
    for (int i = 0; i < imagesParent->ChildCount(); ++i)
        imagesParent->Child(i).GetComponent<Image>()->color = i == selectedNumber ? Accent : Key;
}

void SkinsSelector::SetSkinLockUI(int number) {
    if (number >= 0 && number < int(_skins.size()))
        skinLock->SetActive(SkinsSelectionManager::IsSkinLocked(*_skins[size_t(number)]));
}

// --- The strip ---

void SkinsSelector::SetScrollToImage(int order, bool immediately) {
    const int count = imagesParent->ChildCount();
    const float place = count > 1 ? float(order) / float(count - 1) : 0;
    StopRoutine(scrolling);
    if (immediately)
        scrollRect->SetPosition({place, 0});
    else
        scrolling = StartRoutine(ScrollTo(place));
}

Routine SkinsSelector::ScrollTo(float place) {
    const float start = scrollRect->Position().x;
    for (float part = 0; part < 1;) {
        part = std::min(part + Time().RealDelta() / 0.5f, 1.0f);
        const float rest = 1 - part;
        scrollRect->SetPosition({place + (start - place) * rest * rest * rest, 0});
        co_await NextFrame();
    }
}

SkinsSelector& SkinsSelector::Build(GameObject& parent, const std::string& name) {
    Image& plate = Plate(parent, name, Board, 24);
    GameObject& row = plate.gameObject;
    auto& selector = row.AddComponent<SkinsSelector>();
    Text& title = Title(row, "Title", "", 26);
    title.SetAlignment({0, 0.5f});
    title.GetRect().Pin(UpperLeft, {24, -8}, {300, 36});
    ScrollView& view = MakeScrollView(row, "Strip");
    view.horizontal = true;
    view.vertical = false;
    RectOf(view).Stretch(84, 30, 84, 46);
    DestroyNow(*view.content->GetComponent<LayoutGroup>());
    auto& layout = view.content->gameObject.AddComponent<HorizontalLayout>();
    layout.spacing = 8;
    layout.alignment = {0, 0.5f};
    view.content->SetAnchors({0, 0}, {0, 1});
    view.content->SetPivot({0, 0.5f});
    auto* fitter = view.content->GetComponent<SizeFitter>();
    if (!fitter) fitter = &view.content->gameObject.AddComponent<SizeFitter>();
    fitter->fitsWidth = true;
    fitter->fitsHeight = false;
    CanvasRect& dots = Place(row, "Dots");
    dots.Pin(Bottom, {0, 12}, {480, 14});
    auto& dotLayout = dots.gameObject.AddComponent<HorizontalLayout>();
    dotLayout.spacing = 8;
    dotLayout.alignment = {0.5f, 0.5f};
    for (const int way : {-1, 1}) {
        Button& arrow = IconButton(row, name + (way < 0 ? "Back" : "Next"), Glyph(way < 0 ? "back" : "play"));
        RectOf(arrow).Pin({way < 0 ? 0.0f : 1.0f, 0.5f}, {way < 0 ? 10.0f : -10.0f, -8}, {64, 72});
        arrow.OnClick.Add(selector, [&selector, way] { selector.SwitchSkin(way); });
    }
    Image& lock = Picture(row, "SkinLock", Glyph("lock"));
    lock.GetRect().Pin(UpperRight, {-20, -8}, {34, 34});
    lock.color = Accent;
    Image& all = Panel(row, "Locked", Color(0, 0, 0, 0.6f), 24);
    all.GetRect().Stretch();
    Picture(all.gameObject, "Icon", Glyph("lock")).GetRect().SetSizeDelta({56, 56});
    all.gameObject.SetActive(false);
    selector.dotsParent = dots.transform;
    selector.imagesParent = view.content->transform;
    selector.titleTxt = title;
    selector.scrollRect = view;
    selector.locked = all.gameObject;
    selector.skinLock = lock.gameObject;
    return selector;
}

}  // namespace game
