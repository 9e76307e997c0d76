#include "economy/shop/ShopPurchasableItem.h"

#include "catalogue/Catalogue.h"
#include "catalogue/ItemPicture.h"
#include "core/Glyphs.h"
#include "engine/render/Palette.h"
#include "menu/MenuKit.h"

namespace game {

using namespace Widgets;

void ShopPurchasableItem::Initialize(const ShopItemData& data, std::function<void()> onClick) {
    Id = data.Id;
    IsInap = data.IsInap;
    _nameDisplay->SetText(data.Type.empty() ? data.Name : data.Type);
    if (!data.Type.empty())
        for (const Ref<Image>& holder : _titleHolder)
            holder->color = data.Type == "Enemy" ? _enemyTitleColor : _allyTitleColor;
    _priceDisplay->SetText(std::to_string(data.PriceCoins));
    _button->OnClick.Clear();
    _button->OnClick.Add(*this, std::move(onClick));
}

void ShopPurchasableItem::SetPurchased(bool isPurchased) {
    for (const auto& each : _availableUI) each->SetActive(!isPurchased);
    for (const auto& each : _purchasedUI) each->SetActive(isPurchased);
    _button->SetInteractable(!isPurchased);
}

static ChapterType ChapterOf(GameObjectType type) {
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& row : chapter.rows)
            if (row.first == type) return chapter.chapter;
    return ChapterType::None;
}

void ShopPurchasableItem::ShowPicture(Image& image, ShopItemType type, const ShopItemData& data) {
    auto* picture = image.GetComponent<ItemPicture>();
    if (!picture) picture = &image.gameObject.AddComponent<ItemPicture>();
    picture->image = image;
    if (type == ShopItemType::Character) {
        picture->type = EnumFromName<GameObjectType>(data.Id).value_or(GameObjectType::None);
        picture->chapter = ChapterOf(picture->type);
        picture->resource.clear();
    } else {
        const auto category = type == ShopItemType::GravyGun ? SkinsSelectionConfig::SkinCategoryTypes::Physgun
                                                             : SkinsSelectionConfig::SkinCategoryTypes::Crowbar;
        const auto* skin = SkinsSelectionConfig::Find(category, data.SkinId);
        picture->resource = skin ? skin->ResourceName(category) : "";
    }
    image.color = Color::Clear;
    picture->SetEnabled(true);
}

ShopPurchasableItem& ShopPurchasableItem::Build(GameObject& parent, ShopItemType type, const ShopItemData& data) {
    Image& plate = MenuKit::Plate(parent, data.Id + "Card", MenuKit::Key);
    GameObject& card = plate.gameObject;
    auto& button = card.AddComponent<Button>();
    button.pressedScale = 0.97f;
    button.disabledColor = Color::White;
    Image& picture = Picture(card, "Picture", nullptr);
    picture.GetRect().Stretch(8, 60, 8, 44);
    ShowPicture(picture, type, data);
    Image& title = Panel(card, "Title", Color(0, 0, 0, 0.3f));
    title.isTarget = false;
    title.GetRect().SetAnchors({0, 1}, {1, 1});
    title.GetRect().SetPivot(MenuKit::Top);
    title.GetRect().SetAnchoredPosition({0, -6});
    title.GetRect().SetSizeDelta({-12, 34});
    Text& name = Label(title.gameObject, "Name", "", 20);
    name.GetRect().Stretch(6, 0, 6, 0);
    name.smallestSize = 11;
    Image& price = Panel(card, "Price", Accent);
    price.isTarget = false;
    price.GetRect().Pin(MenuKit::Bottom, {0, 16}, {132, 40});
    Text& amount = Label(price.gameObject, "Amount", "", 24);
    amount.GetRect().Stretch(34, 0, 8, 0);
    amount.color = OnAccent;
    Image& coin = Picture(price.gameObject, "Coin", Glyph("star"));
    coin.GetRect().Pin({0, 0.5f}, {10, 0}, {24, 24});
    coin.color = OnAccent;
    Image& owned = Picture(card, "Owned", Glyph("check"));
    owned.GetRect().Pin(MenuKit::Bottom, {0, 16}, {40, 40});
    owned.color = *PaletteColor("green+");
    return card.AddComponent<ShopPurchasableItem>([&](ShopPurchasableItem& item) {
        item._button = button;
        item._nameDisplay = name;
        item._priceDisplay = amount;
        item._availableUI = {price.gameObject};
        item._purchasedUI = {owned.gameObject};
        item._titleHolder = {title};
        item._enemyTitleColor = *PaletteColor("red-");
        item._allyTitleColor = *PaletteColor("teal-");
    });
}

}  // namespace game
