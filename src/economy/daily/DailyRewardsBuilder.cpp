// Builds the window with the daily rewards, for the menu and for maps.

#include "catalogue/Catalogue.h"
#include "catalogue/EarnedItems.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/WindowOverGame.h"
#include "economy/daily/DailyRewardsManager.h"
#include "economy/daily/DailyRewardsWindow.h"
#include "economy/shop/ShopPurchasableItem.h"
#include "engine/base/World.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/render/Palette.h"
#include "engine/ui/CanvasGroup.h"
#include "menu/AgePopup.h"
#include "menu/MainPanelManager.h"
#include "menu/MenuKit.h"

namespace game {

namespace {

using namespace Widgets;
using namespace MenuKit;

DailyRewardHolder& AddDay(GameObject& grid, const std::string& id, int place) {
    const auto* row = FindCatalogueRow(EnumFromName<GameObjectType>(id).value_or(GameObjectType::None));
    Image& card = Plate(grid, "Day" + std::to_string(place + 1), Key, 16);
    Text& day = Label(card.gameObject, "Day", "", 20);
    day.GetRect().Pin(Top, {0, -4}, {150, 28});
    day.color = Accent;
    Image& picture = Picture(card.gameObject, "Picture", nullptr);
    picture.GetRect().Pin(Top, {0, -32}, {108, 108});
    ShopPurchasableItem::ShowPicture(picture, ShopItemType::Character, {.Id = id, .Name = "", .Type = ""});
    Text& name = Label(card.gameObject, "Name", "", 18);
    name.GetRect().Pin(Bottom, {0, 10}, {150, 28});
    name.smallestSize = 11;
    Image& claimed = Panel(card.gameObject, "Claimed", PaletteColor("green-")->WithAlpha(0.6f), 16);
    claimed.GetRect().Stretch(0, Lip, 0, 0);
    Picture(claimed.gameObject, "Icon", Glyph("check")).GetRect().SetSizeDelta({72, 72});
    auto& holder = card.gameObject.AddComponent<DailyRewardHolder>();
    holder.image = picture;
    holder.nameTxt = name;
    holder.dayTxt = day;
    holder.claimedIco = claimed.gameObject;
    holder.BuildUp(row && !row->title.empty() ? row->title : id, id, place);
    return holder;
}

DailyRewardsWindow& BuildWindow(GameObject& canvas) {
    Image& plate = Window(canvas, "DailyRewardsWindow", "Come back every day", {920, 620});
    GameObject& window = *plate.gameObject.Parent();
    window.SetActive(false);
    CanvasRect& grid = Place(plate.gameObject, "Days");
    grid.Stretch(32, 124, 32, 96);
    auto& layout = grid.gameObject.AddComponent<GridLayout>();
    layout.cellSize = {160, 186};
    layout.spacing = layout.rowSpacing = 12;
    layout.columns = 5;
    layout.alignment = {0.5f, 1};
    const auto earned = Resources().Load<EarnedItems>("Configs/EarnedItems");
    std::vector<Ref<DailyRewardHolder>> days;
    for (const std::string& id : earned ? earned->dailyRewards : EarnedItems::Types())
        days.emplace_back(AddDay(grid.gameObject, id, int(days.size())));
    Preferences().SetInt("TotalDailyRewrdsCount", int(days.size()));

    Button& claim = BigButton(plate.gameObject, "ClaimButton", "claim", nullptr, Accent);
    RectOf(claim).Pin(Bottom, {0, 28}, {320, 80});
    Image& ad = Picture(claim.gameObject, "Ad", Glyph("play"));
    ad.GetRect().Pin({0, 0.5f}, {24, Lip / 2}, {36, 36});
    ad.color = OnAccent;
    Button& close = IconButton(plate.gameObject, "DailyRewardsCloseButton", Glyph("close"));
    RectOf(close).Pin(UpperRight, {20, 20}, {68, 68});
    auto& rewards = window.AddComponent<DailyRewardsWindow>();
    rewards.dailyRewardHolders = days;
    rewards.claimButton = claim;
    rewards.claimTxt = claim.transform.Find("Label")->GetComponent<Text>();
    rewards.adIco = ad.gameObject;
    claim.OnClick.Add(rewards, &DailyRewardsWindow::OnClaimButtonClick);
    close.OnClick.Add(rewards, &DailyRewardsWindow::Hide);
    return rewards;
}

// Makes the rewards window transparent while a new player is still being asked for his age above it.
class HiddenByAgeQuestion : public Component {
public:
    Ref<GameObject> question;
    Ref<CanvasGroup> window;
    void OnEnable() override { Update(); }
    void Update() override { window->alpha = question && question->ActiveInHierarchy() ? 0 : 1; }
};

const SceneBuilder inMenu("MainMenu", 117, "DailyRewards", [](Scene& scene) {
    auto* panels = FindComponent<MainPanelManager>(scene);
    if (!panels) return;
    GameObject& menu = *panels->gameObject.Parent();
    DailyRewardsWindow& window = BuildWindow(menu);
    if (const auto* age = menu.GetComponentInChildren<AgePopup>(true)) {
        window.transform.SetSiblingIndex(age->transform.SiblingIndex());
        window.gameObject.AddComponent<HiddenByAgeQuestion>([&](HiddenByAgeQuestion& hidden) {
            hidden.question = age->_content;
            hidden.window = window.gameObject.AddComponent<CanvasGroup>();
        });
    }
    GameObject::Create("DailyRewardsManager").AddComponent<DailyRewardsManager>();
});

const PlayLayer overGame(306, "DailyRewards", [](Scene&) {
    BuildWindow(CreateCanvas("DailyRewards", 28).gameObject).gameObject.AddComponent<WindowOverGame>();
});

}  // namespace

}  // namespace game
