// Builds the screens of the seasonal events, for the menu and for maps.

#include "economy/events/EventsScreens.h"

#include <algorithm>

#include "catalogue/Catalogue.h"
#include "catalogue/ItemPicture.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/WindowOverGame.h"
#include "economy/events/BlackFridayMenuPreview.h"
#include "economy/events/blackfriday/BlackFridayRewardsPanel.h"
#include "economy/events/blackfriday/BlackFriday_PlaytimeCounter.h"
#include "economy/events/collection/CollectionsItemFoundPopup.h"
#include "economy/events/collection/HamsterPopUp.h"
#include "economy/events/newyear/AirdropButton.h"
#include "economy/events/newyear/AirdropPanel.h"
#include "economy/events/newyear/NYEventPanel.h"
#include "economy/shop/ShopPurchasableItem.h"
#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "menu/EventPlate.h"
#include "menu/HamsterCoinsFx.h"
#include "menu/HamsterEventButton.h"
#include "menu/MapTile.h"
#include "menu/MenuKit.h"
#include "player/MainUIManager.h"
#include "player/ScaleShaker.h"
#include "weapons/blocks/BlocksPanel.h"

namespace game {

namespace {

using namespace Widgets;
using namespace MenuKit;

Color Ice() { return *PaletteColor("blue"); }

// Gives the button no handler. A caller stores it in the `_closeButton` of a panel or adds a
// handler of its own, as the collection and the hamster do. The positive offset lets the button
// stick out 20 units past the upper right corner of the plate.
Button& AddClose(GameObject& plate, const char* name) {
    Button& close = IconButton(plate, name, Glyph("close"));
    RectOf(close).Pin(UpperRight, {20, 20}, {68, 68});
    return close;
}

// Makes a window over the game or the menu. Its shade, which is its parent, is hidden at first: switch the shade on to
// open the window.
GameObject& HiddenWindow(GameObject& screen, const char* name, const char* title, Vector2 size, bool overGame) {
    // The plate is returned rather than the shade, because callers put their content on it. They
    // reach the shade through `plate.Parent()` when a component needs the object that opens the
    // window.
    GameObject& plate = Window(screen, name, title, size).gameObject;
    if (overGame) plate.Parent()->AddComponent<WindowOverGame>();
    plate.Parent()->SetActive(false);
    return plate;
}

// --- Snowballs ---

const char* IconOf(NYEvent2025::NYRewardType type) {
    using enum NYEvent2025::NYRewardType;
    switch (type) {
        case Map: return "snow";
        case Gold: return "star";
        case Weapon: return "fire";
        case Crowbar: return "melee";
        case Vehicle: return "car";
        // A type without a case of its own lands here, so a new reward type still gets a sign.
        // AddReward then tries to put a picture in its place.
        default: return "friends";
    }
}

// A cost of 50 in Snowballs gives "50 snowballs" and a cost of 2 in RV gives "2 ads". Any other
// cost type gives "Free", and the number is then ignored.
std::string PriceOf(const NYEvent2025::NYEventRewardData& reward) {
    using enum NYEvent2025::NYRewardCostType;
    const std::string count = std::to_string(reward.RewardCost);
    if (reward.RewardCostType == Snowballs) return count + " snowballs";
    return reward.RewardCostType == RV ? count + " ads" : "Free";
}

constexpr float trackWidth = 1180;  // width of all rewards side by side

// Builds the card of one reward and appends its component to the panel's list. The loop in
// BuildRewardTrack calls this with rising indexes, so the order of the list, the places from left
// to right and the order in the config agree.
void AddReward(GameObject& plate, NYEvent2025::NYEventPanel& panel, int index, int count) {
    const NYEvent2025::NYEventRewardData& reward = NYEvent2025::NYEventConfig::Instance().EventRewardsData[index];
    constexpr float gap = 12;
    // Cards share the track evenly but never grow wider than 152. With 10 rewards a card gets 1180
    // / 10 - 12 = 106, while with 7 the share would be about 156.6 and is cut to 152. `count` must
    // not be zero, which holds because the caller's loop doesn't run for an empty list.
    const float width = std::min(152.0f, trackWidth / float(count) - gap);
    Button& button = BigButton(plate, "SnowballReward" + std::to_string(index), "");
    // Spreads the cards evenly about the middle of the plate. With 5 cards of 152 the step is 164,
    // so index 0 lies at -328, index 2 at 0 and index 4 at 328.
    const float left = (float(index) - float(count - 1) / 2) * (width + gap);
    RectOf(button).Pin(Middle, {left, -24}, {width, 300});
    GameObject& card = button.gameObject;
    Image& sign = Picture(card, "Sign", Glyph(IconOf(reward.RewardType)));
    sign.GetRect().Pin(Top, {0, -10}, {width - 16, 100});
    // The glyph set above is the fallback. A map swaps it for the map's picture, gold keeps it and
    // only tints it, and the other types look for a picture by their id.
    if (reward.RewardType == NYEvent2025::NYRewardType::Map)
        sign.sprite = MapPicture(reward.RewardId);
    else if (reward.RewardType == NYEvent2025::NYRewardType::Gold)
        sign.color = Accent;
    else
        EventsScreens::ShowReward(sign, reward.RewardId);
    Text& name = Label(card, "Name", reward.RewardName, 20);
    name.GetRect().Pin(Top, {0, -116}, {width - 16, 64});
    name.smallestSize = 14;
    Text& price = Label(card, "Price", PriceOf(reward), 20);
    price.GetRect().Pin(Top, {0, -184}, {width - 16, 30});
    price.smallestSize = 14;
    Image& done = Picture(card, "Done", Glyph("check"));
    done.GetRect().Pin(Bottom, {0, 24}, {52, 52});
    // Lies in the same place as the check mark. The two go into separate lists of the item,
    // `_activeUI` and `_claimedUI`, so that they can be shown by turns.
    Text& get = Title(card, "Get", "Get it!", 28);
    get.GetRect().Pin(Bottom, {0, 26}, {width - 16, 44});
    auto& item = card.AddComponent<NYEvent2025::NYGetRewardButton>();
    item._button = button;
    item._buttonImage = button.GetComponent<Image>();
    item._index = index;
    item._priceText = price;
    item._claimedUI = {done.gameObject};
    item._activeUI = {get.gameObject};
    item._activeStateButtonColor = *PaletteColor("teal");
    item._lockedStateButtonColor = Key;
    panel._getRewardButtons.emplace_back(item);
}

}  // namespace

// Searches the skins first and stops at the first match, so an id that is both a skin and a
// catalogue item shows the skin. The fallback treats the id as the name of a GameObjectType.
void EventsScreens::ShowReward(Image& image, std::string_view id) {
    for (const auto& category : SkinsSelectionConfig::Instance().skinCategories)
        for (const auto& skin : category.skins) {
            if (skin.RerwardId != id) continue;
            // Reuses the component when the image already has one, so calling this again for the
            // same image changes the picture instead of stacking a second ItemPicture on it.
            auto* picture = image.GetComponent<ItemPicture>();
            if (!picture) picture = &image.gameObject.AddComponent<ItemPicture>();
            picture->image = image;
            picture->resource = skin.ResourceName(category.categoryType);
            // A reused component may have been switched off before.
            picture->SetEnabled(true);
            return;
        }
    const auto type = EnumFromName<GameObjectType>(id);
    // Both checks are needed: `type` is empty when the id names no GameObjectType, and a valid
    // type may still have no row in the catalogue. In either case the image is left untouched.
    if (type && FindCatalogueRow(*type))
        ShopPurchasableItem::ShowPicture(image, ShopItemType::Character,
                                         {.Id = std::string(id), .Name = "", .Type = ""});
}

// Serves both places: the maps pass a canvas of windows and `overGame` true, the menu passes the
// home screen and false. The caller owns the row and decides where the button appears.
void EventsScreens::BuildRewardTrack(GameObject& screen, GameObject& row, bool overGame) {
    GameObject& plate = HiddenWindow(screen, "SnowballWindow", "Snowballs", {trackWidth + 40, 520}, overGame);
    Button& open = IconButton(row, "SnowballButton", Glyph("snow"), Ice());
    RectOf(open).SetSizeDelta({64, 64});
    Button& close = AddClose(plate, "SnowballCloseButton");
    Picture(plate, "Snowball", DiscSprite()).GetRect().Pin(UpperLeft, {32, -32}, {44, 44});
    Text& counter = Title(plate, "Snowballs", "0", 40);
    counter.SetAlignment({0, 0.5f});
    counter.GetRect().Pin(UpperLeft, {88, -28}, {160, 52});
    Text& time = Label(plate, "Time", "", 24);
    time.GetRect().Pin(Bottom, {0, 24}, {600, 36});
    plate.AddComponent<NYEvent2025::NYTimerUI>()._timerText = time;
    // The panel sits on `screen` and not in the window, so it isn't switched off together with the
    // shade that it is given as `_panel`.
    screen.AddComponent<NYEvent2025::NYEventPanel>([&](NYEvent2025::NYEventPanel& panel) {
        panel._panel = *plate.Parent();
        panel._openPanelButton = open;
        panel._openPanelButtonContainer = open.gameObject;
        panel._closeButton = close;
        panel._snowballsCounter = counter;
        const int count = int(NYEvent2025::NYEventConfig::Instance().EventRewardsData.size());
        // The cards are made while the panel is being set up, since AddReward writes into its list
        // of buttons.
        for (int i = 0; i < count; ++i) AddReward(plate, panel, i, count);
    });
}

namespace {

// Makes two separate parts: a button in the row, run by AirdropButton, and a window with a single
// and a double amount, run by AirdropPanel. Nothing here joins the two, so how the window opens is
// up to those components.
void AddAirdrops(GameObject& screen, GameObject& row) {
    using namespace NYEvent2025;
    Button& button = IconButton(row, "AirdropButton", Glyph("gift"), Ice());
    RectOf(button).SetSizeDelta({64, 64});
    // Moves the icon up to make room for a line of text. In the 64 high button the icon takes 6 to
    // 36 from the top, and the text takes 37 to 57.
    button.transform.Find("Icon")->GetComponent<CanvasRect>()->Pin(Top, {0, -6}, {30, 30});
    const auto line = [&](const char* name, const char* text) -> Text& {
        Text& made = Label(button.gameObject, name, text, 15);
        made.GetRect().Pin(Bottom, {0, 7}, {56, 20});
        made.smallestSize = 12;
        return made;
    };
    // Both lines lie in the same place below the icon. They go into the lists for a running and
    // for a finished timer, so one can replace the other.
    Text &time = line("Time", ""), &look = line("Look", "Where?");
    button.gameObject.AddComponent<AirdropButton>([&](AirdropButton& airdrop) {
        airdrop._button = button;
        airdrop._timerText = time;
        airdrop._timerActiveTimerObjects = {time.gameObject};
        airdrop._timerFinishedTimerObjects = {look.gameObject};
    });

    GameObject& plate = HiddenWindow(screen, "AirdropWindow", "Snowballs for you!", {640, 380}, true);
    // Buttons and amounts use the same x, -146 or 146, so that each number stands over the button
    // that takes it. At a width of 264 the buttons end 14 units from the middle, which leaves a
    // gap of 28.
    const auto add = [&](const char* name, const char* text, float x, Color color) -> Button& {
        Button& take = BigButton(plate, name, text, nullptr, color);
        RectOf(take).Pin(Bottom, {x, 32}, {264, 84});
        return take;
    };
    const auto amount = [&](const char* name, float x, float size) -> Text& {
        Text& number = Title(plate, name, "", size);
        number.GetRect().Pin(Middle, {x, 16}, {240, 110});
        return number;
    };
    Text &once = amount("Amount", -146, 64), &twice = amount("DoubleAmount", 146, 88);
    Button& take = add("AirdropTakeButton", "Take them", -146, Key);
    Button& takeTwice = add("AirdropDoubleButton", "Take double", 146, Accent);
    screen.AddComponent<AirdropPanel>([&](AirdropPanel& panel) {
        panel._panel = *plate.Parent();
        panel._defaultRewardText = once;
        panel._x2RewardText = twice;
        panel._defaultRewardButton = take;
        panel._x2RewardButton = takeTwice;
    });
}

// --- Black Friday ---

constexpr float playRewardHeight = 80;  // including the gap below a row

// Makes one row of the Black Friday window, with empty icon, name and labels for
// BlackFridayRewardItemUI to fill. The index sets just the place of the row and the names of its
// objects; the component isn't given it.
void AddPlayReward(GameObject& plate, int index) {
    using namespace Logic::BlackFridayEvent::UI;
    Image& row = Panel(plate, "PlayReward" + std::to_string(index), Key, 16);
    // Row 0 starts 132 below the top of the plate, row 1 at 212 and row 2 at 292. A row is 72
    // high, which leaves the gap of 8 that `playRewardHeight` includes. AddBlackFriday derives the
    // height of the window from the same constant.
    row.GetRect().Pin(Top, {0, -132 - playRewardHeight * float(index)}, {820, playRewardHeight - 8});
    GameObject& line = row.gameObject;
    Image& icon = Picture(line, "Icon", nullptr);
    icon.GetRect().Pin({0, 0.5f}, {20, 0}, {48, 48});
    Text& name = Label(line, "Name", "", 26, {0, 0.5f});
    name.GetRect().Pin({0, 0.5f}, {88, 0}, {260, 48});
    Image& ground = Panel(line, "Bar", PanelColor, 10);
    ground.GetRect().Pin({0, 0.5f}, {360, 0}, {240, 24});
    Image& bar = Panel(ground.gameObject, "Progress", Accent, 10);
    // The bar always covers its whole ground. As a Filled image it can draw a part of itself, so
    // progress needs no change of size.
    bar.GetRect().Stretch();
    bar.sprite = nullptr;
    bar.type = Image::Type::Filled;
    Button& claim = BigButton(line, "ClaimPlayReward" + std::to_string(index), "", nullptr, *PaletteColor("teal"));
    RectOf(claim).Pin({1, 0.5f}, {-12, 0}, {184, 56});
    // This label and the next one both cover the whole button. They start empty, so no texts
    // overlap before the item writes into them.
    Text& time = Label(claim.gameObject, "Time", "", 24);
    time.GetRect().Stretch(0, 6, 0, 0);
    Text& text = Label(claim.gameObject, "Claim", "", 24);
    text.GetRect().Stretch(0, 6, 0, 0);
    line.AddComponent<BlackFridayRewardItemUI>([&](BlackFridayRewardItemUI& item) {
        item._icon = icon;
        item._nameText = name;
        item._progressImage = bar;
        item._claimButton = claim;
        item._timerText = time;
        item._claimButtonText = text;
    });
}

// Builds a single popup that serves all rows. The component is returned because AddBlackFriday has
// to hand it to the rewards panel, and it sits on `screen` so that hiding the window doesn't
// switch it off.
Logic::BlackFridayEvent::UI::BlackFridayRewardPopup& AddRewardPopup(GameObject& screen) {
    using namespace Logic::BlackFridayEvent::UI;
    GameObject& plate = HiddenWindow(screen, "PlayRewardWindow", "For playing so long", {520, 420}, true);
    Image& icon = Picture(plate, "Icon", nullptr);
    icon.GetRect().Pin(Middle, {0, 28}, {140, 140});
    Text& name = Title(plate, "Name", "", 36);
    name.GetRect().Pin(Middle, {0, -74}, {460, 48});
    Button& claim = BigButton(plate, "TakePlayRewardButton", "Claim!", nullptr, Accent);
    RectOf(claim).Pin(Bottom, {0, 28}, {260, 76});
    return screen.AddComponent<BlackFridayRewardPopup>([&](BlackFridayRewardPopup& popup) {
        // `_bg` is the shade behind the window and `_popupContent` the plate in front of it, so
        // the two can be handled apart.
        popup._bg = *plate.Parent();
        popup._popupContent = plate.GetTransform();
        popup._rewardPopupIcon = icon;
        popup._rewardPopupText = name;
        popup._claimButton = claim;
        popup._closeButton = AddClose(plate, "PlayRewardCloseButton");
    });
}

// Builds the parts first, namely button, window, rows and popup, and joins them last in
// BlackFridayRewardsPanel, which needs references to them.
void AddBlackFriday(GameObject& screen, GameObject& row) {
    using namespace Logic::BlackFridayEvent;
    screen.AddComponent<BlackFriday_PlaytimeCounter>();
    Button& open = IconButton(row, "BlackFridayButton", Glyph("clock"), *PaletteColor("dark"));
    RectOf(open).SetSizeDelta({64, 64});
    Image& badge = Picture(open.gameObject, "Badge", DiscSprite());
    badge.GetRect().Pin(UpperRight, {6, 6}, {24, 24});
    badge.color = Danger;
    // The badge and, below, the button itself start switched off. Nothing in this function shows
    // them again: the badge is left to BlackFridayRewardsButton and the button to the panel that
    // gets it.
    badge.gameObject.SetActive(false);
    auto& button = open.gameObject.AddComponent<UI::BlackFridayRewardsButton>();
    button._button = open;
    button._notification = {badge.gameObject};
    open.gameObject.SetActive(false);

    const auto& rewards = BlackFridayConfig::Instance().RewardsData;
    // The window grows with the number of rewards. With 5 of them it is 164 + 5 * 80 = 564 high,
    // and the last row ends at 132 + 4 * 80 + 72 = 524, which leaves 40 below it.
    GameObject& plate = HiddenWindow(screen, "BlackFridayWindow", "Black Friday: play and win",
                                     {900, 164 + playRewardHeight * float(rewards.size())}, true);
    Text& time = Label(plate, "Time", "", 26);
    time.GetRect().Pin(Top, {0, -88}, {800, 36});
    for (size_t i = 0; i < rewards.size(); ++i) AddPlayReward(plate, int(i));
    auto& popup = AddRewardPopup(screen);
    // The panel gets an active object of its own outside the window, so it isn't switched off
    // along with the shade it holds as `_content`.
    GameObject& holder = Place(screen, "BlackFriday").gameObject;
    holder.AddComponent<UI::BlackFridayRewardsPanel>([&](UI::BlackFridayRewardsPanel& panel) {
        panel._content = *plate.Parent();
        panel._blackFridayRewardsButton = button;
        panel._closeButton = AddClose(plate, "BlackFridayCloseButton");
        panel._timerText = time;
        panel._rewardPopup = popup;
    });
}

// --- The collection and the hamster ---

void AddCollection(GameObject& screen, MainKelvaryPanel* catalogue) {
    // Makes two windows: one for the thing just found, and one that explains the collection and
    // opens from a button in the first. `catalogue` comes from FindComponent and is null when the
    // scene has no such panel, which is why it is a pointer; the popup then holds an empty Ref.
    GameObject& plate = HiddenWindow(screen, "FoundWindow", "You found something!", {700, 440}, true);
    Image& icon = Picture(plate, "Icon", nullptr);
    icon.GetRect().Pin(Middle, {0, 28}, {160, 160});
    // Keeps the proportions of pictures that don't fit the square.
    icon.preserveAspect = true;
    Text& text = Label(plate, "Text", "", 24);
    text.GetRect().Pin(Middle, {0, -84}, {560, 64});
    auto& found = screen.AddComponent<CollectionsItemFoundPopup>();
    found._content = *plate.Parent();
    found._panel = plate.GetTransform();
    found._itemIcon = icon;
    found._infoText = text;
    found._mainKelvaryPanel = Ref<MainKelvaryPanel>(catalogue);
    Button& close = BigButton(plate, "FoundCloseButton", "Great!", nullptr, Accent);
    RectOf(close).Pin(Bottom, {0, 24}, {240, 72});
    close.OnClick.Add(found, &CollectionsItemFoundPopup::Hide);

    GameObject& info = HiddenWindow(screen, "CollectionInfoWindow", "The collection", {640, 340}, true);
    Label(info, "Text",
          "Pictures like this one float on the maps. Each one you walk into unlocks somebody in the catalogue.", 26)
        .GetRect()
        .Pin(Middle, {0, -16}, {560, 160});
    // Unlike the popup above, this one sits on the shade itself, which is still switched off. It
    // is reached through the two clicks added below, which call Hide and Show.
    auto& popup = info.Parent()->AddComponent<CollectionsInfoPopup>();
    popup._panel = info.GetTransform();
    AddClose(info, "CollectionInfoCloseButton").OnClick.Add(popup, &CollectionsInfoPopup::Hide);
    Button& more = IconButton(plate, "CollectionInfoButton", Glyph("chat"));
    RectOf(more).Pin(UpperRight, {-20, -20}, {60, 60});
    more.OnClick.Add(popup, &CollectionsInfoPopup::Show);
}

// Both messages are made in the same window, one for a player who has no prize yet and one with
// the code. The popup gets both and chooses between them.
void AddHamster(GameObject& screen, GameObject& row) {
    GameObject& plate = HiddenWindow(screen, "HamsterWindow", "The hamster's prize", {680, 400}, true);
    const auto message = [&](const char* name) -> GameObject& {
        // Each message fills the whole plate, so the two lie on top of each other and must not be
        // visible together.
        CanvasRect& place = Place(plate, name);
        place.Stretch();
        return place.gameObject;
    };
    GameObject &waits = message("NotYet"), &prize = message("Prize");
    Label(waits, "Text", "Place many different characters, one after the other, and a prize code is yours.", 28)
        .GetRect()
        .Pin(Middle, {0, 0}, {560, 120});
    Text& code = Title(prize, "Code", "", 56);
    code.GetRect().Pin(Middle, {0, 20}, {600, 80});
    Button& copy = BigButton(prize, "HamsterCopyButton", "Copy it", nullptr, Accent);
    RectOf(copy).Pin(Bottom, {0, 32}, {240, 76});
    Text& copied = Label(prize, "Copied", "Copied!", 26);
    copied.GetRect().Pin(Middle, {0, -50}, {300, 40});
    auto& group = copied.gameObject.AddComponent<CanvasGroup>();
    // Keeps the word "Copied!" unseen at first while its object stays active. The popup can fade
    // it in through this group.
    group.alpha = 0;
    GameObject& window = *plate.Parent();
    auto& popup = window.AddComponent<HamsterPopUp>();
    // On the shade the group covers the plate and all that is in it, so the whole window can fade
    // as one.
    popup.canvasGroup = window.AddComponent<CanvasGroup>();
    popup.notPrizeMessage = waits;
    popup.prizeMessage = prize;
    popup.codeTxt = code;
    popup.copied = group;
    // The path must be the same as the one that `prizeCoins` gives further down, since that ties
    // it to MakePrizeCoins.
    popup.coins = Resources().Load<GameObject>("Effects/PrizeCoins");
    window.GetComponent<Image>()->color.a = 0.2f;  // lighter, so that the falling coins can be seen behind the window
    copy.OnClick.Add(popup, &HamsterPopUp::CopyCode);
    // SwitchActive needs an argument, so a lambda wraps the call. Capturing `popup` by reference
    // is valid after this function returns, because it refers to the component itself and not to a
    // local object.
    AddClose(plate, "HamsterCloseButton").OnClick.Add(popup, [&popup] { popup.SwitchActive(false); });

    Button& open = IconButton(row, "HamsterButton", Glyph("friends"), *PaletteColor("orange"));
    RectOf(open).SetSizeDelta({64, 64});
    Image& badge = Picture(open.gameObject, "Badge", DiscSprite());
    badge.GetRect().Pin(UpperRight, {6, 6}, {24, 24});
    badge.color = Danger;
    open.OnClick.Add(popup, [&popup] { popup.SwitchActive(true); });
    open.gameObject.AddComponent<HamsterEventButton>([&](HamsterEventButton& button) {
        button.notificator = badge.gameObject;
        button.scaleShaker = open.gameObject.AddComponent<ScaleShaker>();
    });
}

// Builds the template of the falling coins in code, with the sound on the same object as the
// particles.
GameObject* MakePrizeCoins() {
    GameObject& coins = GameObject::CreateTemplate("PrizeCoins");
    ParticleSystem& rain = BuildEffect("coin-rain", coins);
    auto& ring = rain.gameObject.AddComponent<AudioSource>();
    // The copy must stay silent when it appears. HamsterCoinsFx gets the source and decides when
    // to ring.
    ring.playOnWake = false;
    ring.clip = MakeSound("coin", 1);
    rain.gameObject.AddComponent<HamsterCoinsFx>().coinSound = ring;
    return &coins;
}

// Nothing uses this constant by name. Constructing it is what links the path to the maker.
const ResourceMaker<GameObject> prizeCoins("Effects/PrizeCoins", MakePrizeCoins);

// --- Over the maps ---

// Hides the buttons of the events while the palette of blocks is open, since both are in the same place.
struct HiddenByBlocksPanel : Component {
    // Must be set before the first Update, which uses it without a check. The layer below does so
    // as soon as it has made the component.
    Ref<CanvasGroup> group;

    void Update() override {
        const BlocksPanel* blocks = BlocksPanel::Instance();
        // The panel may be missing, and even an open one counts only if its `shown` object is
        // really active in the scene. If that object is off, the buttons of the events stay
        // visible.
        const bool hides = blocks && blocks->IsOpen() && blocks->shown && blocks->shown->ActiveInHierarchy();
        // Works through the group instead of switching the object off, because this component sits
        // on that same object and would go off with it, unable to bring the buttons back.
        group->alpha = hides ? 0.0f : 1.0f;
        // Being transparent isn't enough: the unseen buttons would still catch clicks meant for
        // the blocks.
        group->interactable = group->blocksPointers = !hides;
    }
};

GameObject& AddRow(GameObject& parent, const char* name, Vector2 corner, Vector2 place) {
    CanvasRect& row = Place(parent, name);
    // Three buttons of 64 and two gaps of 8 make 3 * 64 + 2 * 8 = 208.
    row.Pin(corner, place, {208, 64});  // wide enough for three buttons
    auto& layout = row.gameObject.AddComponent<HorizontalLayout>();
    layout.spacing = 8;
    // Packs the buttons towards the side the row is pinned to: to the right for UpperRight, to the
    // left for UpperLeft.
    layout.alignment = {corner.x, 1};
    return row.gameObject;
}

// Puts the buttons into the play screen but the windows on a canvas of their own, so that hiding
// the buttons behind the palette of blocks doesn't hide an open window. Without a play screen
// nothing is built.
const PlayLayer events(330, "Events", [](Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen) return;
    // Below the buttons in the corner, and beside the middle of the screen.
    CanvasRect& place = Place(*hud->mainPlayScreen, "Events");
    // Holds two rows: 64 for the first, a gap of 8 and 64 for the second make 136, which is why
    // the second row starts at -72.
    place.Pin(UpperRight, {-104, -104}, {208, 136});
    place.gameObject.AddComponent<HiddenByBlocksPanel>().group = place.gameObject.AddComponent<CanvasGroup>();
    // The buttons for shop and daily rewards are added here, too.
    GameObject& buttons = AddRow(place.gameObject, "Doors", UpperRight, {});
    // Takes up to three buttons, in the order of the calls below: hamster, Black Friday,
    // snowballs. In a room the hamster is left out.
    GameObject& dates = AddRow(place.gameObject, "Dates", UpperRight, {0, -72});
    GameObject& windows = CreateCanvas("EventWindows", 25).gameObject;
    const bool inRoom = PlayLayer::IsInRoom(scene);
    // Placing characters counts for the hamster's prize only when playing alone.
    if (!inRoom) AddHamster(windows, dates);
    AddBlackFriday(windows, dates);
    EventsScreens::BuildRewardTrack(windows, dates, true);
    AddCollection(windows, FindComponent<MainKelvaryPanel>(scene));
    if (!inRoom) AddAirdrops(windows, buttons);
});

// --- In the menu ---

// Adds one tile. There is room for three tiles above the buttons.
GameObject& AddTile(GameObject& column, const char* name, const char* title, Color color) {
    Image& tile = Plate(column, name, color);
    tile.GetRect().SetSizeDelta({280, 76});
    Title(tile.gameObject, "Title", title, 26).GetRect().Pin(Top, {0, -4}, {264, 36});
    return tile.gameObject;
}

// Works with any component that has the fields `_statusText`, `_timeText` and `_scalingUI`. It
// fills them in and leaves the texts empty for the component. The tile is returned so that a
// caller can add more to it.
template <class Preview>
GameObject& AddCountdown(GameObject& column, const char* name, const char* title, Color color) {
    GameObject& tile = AddTile(column, name, title, color);
    Text& status = Label(tile, "Status", "", 20);
    status.GetRect().Pin(Bottom, {-68, 6}, {120, 32});
    Text& time = Label(tile, "Time", "", 24);
    time.GetRect().Pin(Bottom, {56, 6}, {160, 32});
    auto& preview = tile.AddComponent<Preview>();
    preview._statusText = status;
    preview._timeText = time;
    // Relies on the name that AddTile gives to the title. If that name changes, nothing is found
    // here and the result is still dereferenced.
    preview._scalingUI = *tile.GetTransform().Find("Title");
    return tile;
}

// Has no countdown, so a fixed line that says where to go takes the place of status and time.
void AddMergeMachine(GameObject& column) {
    GameObject& tile = AddTile(column, "MergeMachineTile", "Merge machine", *PaletteColor("purple"));
    Label(tile, "Where", "Feed it in Lonegrass", 20).GetRect().Pin(Bottom, {0, 6}, {264, 32});
    tile.AddComponent<EventPlate>()._eventName = "MergeMachine";
}

}  // namespace

void EventsScreens::BuildMenuTiles(GameObject& home) {
    using namespace Logic::BlackFridayEvent::UI;
    CanvasRect& column = Place(home, "EventTiles");
    // Three tiles of 76 with two gaps of 6 need 240 of the 250. The row of buttons below starts at
    // -176 and is 64 high, so it ends at -240, 16 above this column.
    column.Pin(UpperLeft, {432, -256}, {280, 250});
    column.gameObject.AddComponent<VerticalLayout>().spacing = 6;
    // The layout stacks the tiles in the order in which they are added.
    AddCountdown<BlackFridayMenuPreview>(column.gameObject, "BlackFridayTile", "Black Friday", *PaletteColor("dark"));
    AddCountdown<NYEventPreview2026>(column.gameObject, "NewYearTile", "New Year sale", *PaletteColor("red"))
        .AddComponent<EventPlate>()
        ._eventName = "NYEvent2026";
    AddMergeMachine(column.gameObject);
    BuildRewardTrack(home, AddRow(home, "Events", UpperLeft, {432, -176}), false);
}

}  // namespace game
