// Builds the shop for downloads: a panel of the main menu, and in a room a window over the game.

#include "catalogue/Catalogue.h"
#include "catalogue/ItemPicture.h"
#include "content/AssetBundlesTools.h"
#include "content/DlcManager.h"
#include "content/DownloadableObject.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/TemplateOnce.h"
#include "core/WindowOverGame.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "menu/MainPanelManager.h"
#include "menu/MenuKit.h"
#include "player/MainUIManager.h"

namespace game {

namespace DlcScreen {

using namespace Widgets;
using namespace MenuKit;

constexpr Vector2 cardSize{392, 168};
// Canvas units to the left and right of the texts beside the picture, and the width of these texts.
constexpr float left = 152, right = 16, rightWidth = cardSize.x - left - right;

// In the main menu this is the only item whose download takes more than one tap, see DownloadableObject.
constexpr GameObjectType adItem = GameObjectType::TitanHuggyMechaDLC;
constexpr float adItemPrice = 2;
constexpr size_t newest = 4;  // number of items at the beginning of the catalogue that count as new

// Shows the picture of the card's type.
class CardPicture : public Component {
public:
    void Start() override {
        auto* picture = GetComponentInChildren<ItemPicture>(true);
        picture->type = DlcManager::ConvertStringToEnum(GetComponent<DownloadableObject>()->objectName);
        picture->chapter = ChapterType::Downloadable;
        picture->SetEnabled(true);
    }
};

GameObject& CardTemplate() {
    GameObject& card = GameObject::CreateTemplate("DownloadCard");
    card.AddComponent<CanvasRect>().SetSizeDelta(cardSize);
    GivePlate(card, Board);
    Image& picture = Picture(card, "Picture", nullptr);
    picture.GetRect().Pin({0, 0.5f}, {12, Lip / 2}, {128, 128});
    picture.color = Color::Clear;
    picture.gameObject.AddComponent<ItemPicture>([&](ItemPicture& made) {
        made.image = picture;
        made.SetEnabled(false);
    });
    card.AddComponent<CardPicture>();
    auto& item = card.AddComponent<DownloadableObject>();
    Text& name = Title(card, "Name", "", 24);
    name.SetAlignment({0, 0.5f});
    name.GetRect().Pin({0, 1}, {left, -10}, {rightWidth, 32});
    name.smallestSize = 16;
    item.nameTxt = name;
    Text& status = Label(card, "Status", "", 17, {0, 0.5f});
    status.GetRect().Pin({0, 1}, {left, -42}, {rightWidth, 24});
    status.smallestSize = 12;
    item.statusTxt = status;
    Slider& bar = MakeBar(card, "Bar", Accent);
    bar.GetComponent<CanvasRect>()->Pin({0, 1}, {left, -68}, {rightWidth, 12});
    item.sliders = {Ref<Slider>(bar)};
    Text& here = Label(card, "Here", "In the catalogue", 20, {0, 0.5f});
    here.GetRect().Pin({0, 0}, {left, 24}, {rightWidth, 40});
    here.gameObject.SetActive(false);
    item.hereTxt = here;
    Button& button = BigButton(card, "Download", "Download", Glyph("download"));
    button.GetComponent<CanvasRect>()->Pin({0, 0}, {left, 14}, {rightWidth, 64});
    auto* label = button.transform.Find("Label")->GetComponent<Text>();
    label->SetFontSize(22);
    item.downloadButton.button = button;
    item.downloadButton.defaultIco = button.transform.Find("Icon")->gameObject;
    Image& ads = Picture(button.gameObject, "Ads", Glyph("play"));
    const auto& place = *button.transform.Find("Icon")->GetComponent<CanvasRect>();
    ads.GetRect().Pin(place.Pivot(), place.AnchoredPosition(), place.SizeDelta());
    item.downloadButton.adsIco = ads.gameObject;
    Badge(card).transform.Find("NewBadge")->GetComponent<CanvasRect>()->SetAnchoredPosition({46 - cardSize.x, -26});
    return card;
}

void AddAdItemCard(DlcManager& shop) {
    GameObject& made = Instantiate(*shop.itemPrefab, shop.itemsParent.Get());
    made.name = std::string(NameOf(adItem)) + "Card";
    auto& card = *made.GetComponent<DownloadableObject>();
    card.objectName = std::string(NameOf(adItem));
    card.category = ChapterType::Enemies;
    card.rewardsToOpen = adItemPrice;
    auto* label = card.downloadButton.button->transform.Find("Label")->GetComponent<Text>();
    label->SetFontSize(19);
    label->GetRect().Stretch(72, Lip, 52, 0);
    Text& count = Label(card.downloadButton.button->gameObject, "Count", "", 18, {1, 0.5f});
    count.GetRect().Pin({1, 0.5f}, {-12, Lip / 2}, {40, 32});
    card.rewardTxt = count;
}

// Fills the panel. `top` canvas units are left for its title.
DlcManager& BuildShop(GameObject& panel, float top) {
    auto& shop = panel.AddComponent<DlcManager>();
    ScrollView& view = MakeScrollView(panel, "DownloadList");
    view.GetComponent<CanvasRect>()->Stretch(32, 0, 32, top);
    view.content->GetComponent<VerticalLayout>()->controlsHeight = true;
    CanvasRect& grid = Place(view.content->gameObject, "Grid");
    auto& layout = grid.gameObject.AddComponent<GridLayout>();
    layout.cellSize = cardSize;
    layout.spacing = layout.rowSpacing = 16;
    layout.bottom = 16;
    layout.alignment = {0.5f, 1};
    grid.gameObject.AddComponent<SizeFitter>();
    shop.itemsParent = grid.transform;
    shop.itemPrefab = TemplateOnce("DownloadCard", CardTemplate);
    // The list is filled in reverse, as each new card is put first.
    for (const CatalogueChapter& chapter : LoadCatalogue())
        if (chapter.chapter == ChapterType::Downloadable)
            for (size_t i = chapter.rows.size(); i-- > 0;)
                shop.objects.push_back(
                    {chapter.rows[i].second.type, DlcManager::TabOf(chapter.rows[i].second), i < newest});
    return shop;
}

bool HasServer() { return !Quorvant::AssetBundles::AssetBundlesTools::GetServerPath("").empty(); }

Text& AddNotice(GameObject& panel) {
    Text& notice = Label(panel, "NoServer", "The download service can't be reached", 22, {1, 0.5f});
    notice.color = Accent;
    return notice;
}

const SceneBuilder screen("MainMenu", 114, "DLC", [](Scene& scene) {
    auto* panels = FindComponent<MainPanelManager>(scene);
    if (!panels) return;
    GameObject& panel = MenuPanel(*panels, "DLC", "More to play with");
    AddAdItemCard(BuildShop(panel, 112));
    if (!HasServer()) AddNotice(panel).GetRect().Pin({1, 1}, {-32, -36}, {560, 48});
});

// Downloads of this window are in the catalogue at once.
const PlayLayer overGame(314, "Downloads", [](Scene& scene) {
    GameObject& canvas = CreateCanvas("Downloads", 26).gameObject;
    Image& plate = Window(canvas, "DownloadsWindow", "More to play with", {880, 640});
    GameObject& window = *plate.gameObject.Parent();
    BuildShop(plate.gameObject, HasServer() ? 84 : 120);
    if (!HasServer()) AddNotice(plate.gameObject).GetRect().Pin({1, 1}, {-32, -78}, {560, 36});
    window.AddComponent<WindowOverGame>();
    window.SetActive(false);
    Button& close = IconButton(plate.gameObject, "DownloadsCloseButton", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin({1, 1}, {20, 20}, {68, 68});
    close.OnClick.Add(window.GetTransform(), [&window] { window.SetActive(false); });
    // The button that opens the window, below the chat.
    Button& open =
        MakeIconButton(*FindComponent<MainUIManager>(scene)->mainPlayScreen, "DownloadsButton", Glyph("download"));
    open.GetComponent<CanvasRect>()->Pin({0, 1}, {20, -380}, {64, 64});
    open.OnClick.Add(window.GetTransform(), [&window] { window.SetActive(true); });
});

}  // namespace DlcScreen

}  // namespace game
