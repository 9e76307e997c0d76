// Builds the spawn panel: a tab for each chapter of the catalogue, and an item for each thing in it.

#include <algorithm>
#include <map>

#include "catalogue/Catalogue.h"
#include "catalogue/ChapterButton.h"
#include "catalogue/CollectionsTabContent.h"
#include "catalogue/EarnedItems.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/ItemPicture.h"
#include "catalogue/MainKelvaryPanel.h"
#include "catalogue/MapItemsLock.h"
#include "content/DlcManager.h"
#include "content/SaveManager.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/Syringe.h"
#include "core/TemplateOnce.h"
#include "core/WindowOverGame.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"
#include "engine/render/Palette.h"
#include "engine/ui/Widgets.h"
#include "menu/AddModButton.h"
#include "menu/MenuKit.h"
#include "modes/party/StatueMobEvent_BoxTimer.h"
#include "modes/party/redlight/SquidGameRoomHelper.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/play/Gadgets.h"
#include "online/session/bl_GameData.h"
#include "online/vehicles/RoomVehicles.h"
#include "player/forms/MorphChooseButton.h"
#include "player/forms/MorphTabContent.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/WeaponPicture.h"
#include "world/AnomaliesTabContent.h"
#include "world/ChooseAnomalyButton.h"

namespace game {

namespace {

using namespace Widgets;
using Ombrevo::Kestrune::WeaponType;

constexpr float cell = 112;  // canvas units, width of an item; it may grow a little to fill the row

Color ColorOf(ChapterType chapter) {
    switch (chapter) {
        case ChapterType::Vorlims: return *PaletteColor("purple");
        case ChapterType::Enemies: return *PaletteColor("red");
        case ChapterType::Allies: return *PaletteColor("blue");
        case ChapterType::Vehicles: return *PaletteColor("orange");
        case ChapterType::Buildings:
        case ChapterType::Blocks: return *PaletteColor("teal");
        case ChapterType::Animals: return *PaletteColor("green");
        case ChapterType::Weapons:
        case ChapterType::Syringes: return *PaletteColor("grey");
        case ChapterType::Magic:
        case ChapterType::Morph: return *PaletteColor("pink");
        default: return *PaletteColor("yellow");
    }
}

// --- Items ---

// Makes the common looks of all items. The component T defines what a tap does.
template <class T> T& AddItem(GameObject& page, std::string name, std::string_view title, Color ground) {
    auto& back = Panel(page, std::move(name), Color::Lerp(ground, Color::White, 0.42f));
    GameObject& object = back.gameObject;
    auto& frame = Panel(object, "Frame", Accent);
    frame.GetRect().Stretch(-4, -4, -4, -4);
    frame.isTarget = false;
    frame.transform.SetAsFirstSibling();
    frame.gameObject.SetActive(false);
    auto& picture = Picture(object, "Picture", nullptr);
    picture.GetRect().Stretch(6, 6, 6, 6);
    auto& plate = Panel(object, "Title", {0, 0, 0, 0.45f}, 8);
    plate.GetRect().SetAnchors({0, 0}, {1, 0});
    plate.GetRect().SetPivot({0.5f, 0});
    plate.GetRect().SetSizeDelta({0, 26});
    plate.isTarget = false;
    auto& text = Label(plate.gameObject, "Text", title, 15);
    text.GetRect().Stretch(4, 0, 4, 0);
    text.smallestSize = 9;
    auto& button = object.AddComponent<Button>();
    return object.AddComponent<T>([&](T& item) {
        item.frame = frame.gameObject;
        item.image = picture;
        item.nameTxt = text;
        item.button = button;
    });
}

// `chapter` is the object's chapter in the catalogue, which may differ from the tab.
template <class T = ChooseButton>
T& AddObject(GameObject& page, Color ground, ChapterType chapter, GameObjectType type, const CatalogueRow& row) {
    auto& item = AddItem<T>(page, row.type, row.title.empty() ? row.type : row.title, ground);
    item.gameObjectType = type;
    item.image->color = Color::Clear;
    GameObject& object = item.gameObject;
    object.AddComponent<ItemPicture>([&](ItemPicture& picture) {
        picture.type = type;
        picture.chapter = chapter;
        picture.image = item.image;
    });
    return item;
}

// Adds a form that the player can take. This chapter also contains a figure that a gun turns others into, which is left
// out.
void AddForm(GameObject& page, GameObjectType type, const CatalogueRow& row) {
    constexpr auto first = int(GameObjectType::DefaultMorph);
    if (int(type) < first || int(type) > int(GameObjectType::HuggyWuggyMorph)) return;
    auto& item = AddObject<MorphChooseButton>(page, ColorOf(ChapterType::Morph), ChapterType::Morph, type, row);
    item.MorphType = MorphType(int(type) - first);
    auto& shade = Panel(item.gameObject, "Inactive", {0, 0, 0, 0.55f});
    shade.GetRect().Stretch();
    shade.isTarget = false;
    shade.gameObject.SetActive(false);
    item._inactiveDark = shade.gameObject;
}

// Sets the gun that the item gives in rooms, and hides the item there if rooms have no such gun.
void SetRoomGun(AlchemyButton& item) {
    const auto& guns = TarnwickOnline::bl_GameData::Instance().AllWeapons;
    const auto same = std::ranges::find(guns, item.weaponType, &TarnwickOnline::bl_GunInfo::Offline);
    item.showInOnline = same != guns.end() && same->Active && !IsPeaceful(ToolOf(item.weaponType));
    using Loot = TarnwickOnline::LootType;
    static constexpr std::pair<WeaponType, Loot> finds[] = {
        {WeaponType::AssaultRifle1, Loot::AutoRifle_0}, {WeaponType::Handgun, Loot::Pistol_0},
        {WeaponType::AssaultRifle2, Loot::Shotgun_0},   {WeaponType::AssaultRifle3, Loot::Sniper_0},
        {WeaponType::Crowbar, Loot::Knife_0},           {WeaponType::RocketLauncher, Loot::Launcher_0},
        {WeaponType::WaterGun, Loot::WaterHose_0}};
    for (const auto& [type, loot] : finds)
        if (item.weaponType == type) item.gunType = loot;
}

void AddWeapon(GameObject& page, WeaponType type, const WeaponRow& row) {
    if (row.magazine == 0 || row.model.empty()) return;  // the weapon isn't made yet, or can't be taken
    auto& item = AddItem<AlchemyButton>(page, row.type, row.name, ColorOf(ChapterType::Weapons));
    // Tools have values of their own in Alchemy; all other weapons share one.
    item.alchemy = EnumFromName<Alchemy>(row.type).value_or(Alchemy::Weapon);
    item.weaponType = type;
    item.alchemyButton = item;
    item.image->sprite = WeaponPicture(type);
    SetRoomGun(item);
}

// Adds the gravity gun in red mode, which throws things.
AlchemyButton& AddRedGravityGun(GameObject& page) {
    auto& item = AddItem<AlchemyButton>(page, "RedGravyGun", "Throwing Gun", ColorOf(ChapterType::Weapons));
    item.alchemy = Alchemy::RedGravyGun;
    item.weaponType = WeaponType::GravyGun;
    item.alchemyButton = item;
    item.image->sprite = WeaponPicture(WeaponType::GravyGun);
    item.image->color = {1, 0.62f, 0.55f};
    return item;
}

bool IsMagic(WeaponType type) {
    return type == WeaponType::MagicStick || type == WeaponType::FireWand || type == WeaponType::WindWand;
}

// Adds the wands, and an item for each spell of the magic stick.
void AddMagic(GameObject& page) {
    for (const WeaponType wand : {WeaponType::FireWand, WeaponType::WindWand})
        AddWeapon(page, wand, WeaponRows().at(wand));
    for (const auto& [spell, title, sign] :
         {std::tuple(Spell::Barrels, "Barrels", ""), std::tuple(Spell::Telekinesis, "Telekinesis", "float")}) {
        auto& item = AddItem<SpellButton>(page, std::string(NameOf(spell)), title, ColorOf(ChapterType::Magic));
        item.spell = spell;
        item.spellButton = item;
        item.image->sprite = *sign ? Glyph(sign) : WeaponPicture(WeaponType::MagicStick);
        if (*sign) item.image->GetRect().Stretch(26, 34, 26, 18);
    }
}

struct SyringeLooks {
    Syringe syringe;
    std::string_view title, sign, color;
};

constexpr SyringeLooks syringes[] = {
    {Syringe::Death, "Death", "skull", "red"},
    {Syringe::Resurrect, "Resurrect", "rise", "green"},
    {Syringe::Immortal, "Immortal", "endless", "yellow"},
    {Syringe::MaxScale, "Grow", "grow", "blue"},
    {Syringe::MinScale, "Shrink", "shrink", "blue"},
    {Syringe::Virus, "Virus", "virus", "green"},
    {Syringe::Freeze, "Freeze", "freeze", "teal"},
    {Syringe::Rope, "Rope", "rope", "orange"},
    {Syringe::Rod, "Rod", "rod", "orange"},
    {Syringe::Rail, "Rail", "rail", "orange"},
    {Syringe::EvilCar, "Evil Car", "car", "red"},
    {Syringe::BlackHole, "Black Hole", "vortex", "purple"},
    {Syringe::X5, "X5", "times five", "yellow"},
    {Syringe::Remover, "Remover", "erase", "grey"},
    {Syringe::Glue, "Glue", "glue", "yellow"},
    {Syringe::StickyRocket, "Sticky Rocket", "rocket", "red"},
    {Syringe::Connector, "Connector", "plug", "grey"},
    {Syringe::Lava, "Lava", "flame", "orange"},
    {Syringe::Heal, "Heal", "plus", "pink"},
    {Syringe::Levitation, "Levitation", "float", "purple"},
    {Syringe::LavaFreeze, "Cool Lava", "cooled", "teal"},
};

void AddSyringe(GameObject& page, const SyringeLooks& looks) {
    const std::string name(NameOf(looks.syringe));
    auto& item = AddItem<SyringeButton>(page, name, looks.title, *PaletteColor(looks.color));
    item.syringe = looks.syringe;
    item.syringeButton = item;
    item.syringeImage = item.image->sprite = Glyph(looks.sign);
    item.image->color = OnAccent;
    item.image->GetRect().Stretch(26, 34, 26, 18);
}

// --- Items that exist only in rooms ---

// Whether this mode of the tool gun is listed with the tricks of rooms: those that do more than change or remove a
// thing.
bool IsRoomMode(Syringe syringe) {
    using enum Syringe;
    return syringe == Rope || syringe == Rod || syringe == Rail || syringe == EvilCar || syringe == BlackHole ||
           syringe == StickyRocket;
}

bool WorksInRoom(Syringe syringe) { return syringe != Syringe::Connector && syringe != Syringe::Lava; }

AlchemyButton& AddRoomTool(GameObject& page, std::string name, std::string_view title, SpriteRef picture) {
    auto& item = AddItem<AlchemyButton>(page, std::move(name), title, ColorOf(ChapterType::Modes));
    item.alchemyButton = item;
    item.image->sprite = std::move(picture);
    return item;
}

void AddGadget(GameObject& page, const TarnwickOnline::Gadget& gadget) {
    const WeaponRow& row = WeaponRows().at(gadget.offline);
    std::string name(gadget.name.empty() ? row.type : gadget.name);
    std::erase(name, ' ');
    auto& item =
        AddRoomTool(page, std::move(name), gadget.name.empty() ? row.name : gadget.name,
                    gadget.model.empty() ? WeaponPicture(gadget.offline) : WeaponPicture(std::string(gadget.model)));
    item.alchemy = gadget.alchemy;
    item.gadget = gadget.id;
    item.image->color = gadget.tint;
    if (gadget.name.empty()) item.weaponType = gadget.offline;
}

// Adds the tools with which friends play tricks on each other.
void FillModes(GameObject& page) {
    for (const auto& gadget : TarnwickOnline::Gadget::All())
        if (gadget.hasItem) AddGadget(page, gadget);
    // Two tools of the offline player also stand among them.
    const WeaponRow& hose = WeaponRows().at(WeaponType::WaterGun);
    auto& water = AddRoomTool(page, hose.type, hose.name, WeaponPicture(WeaponType::WaterGun));
    water.alchemy = Alchemy::Water;
    water.weaponType = WeaponType::WaterGun;
    water.transform.SetSiblingIndex(1);
    AddRedGravityGun(page).transform.SetSiblingIndex(6);
    for (const SyringeLooks& looks : syringes)
        if (IsRoomMode(looks.syringe)) AddSyringe(page, looks);
    auto& telekinesis = AddItem<SpellButton>(page, "Telekinesis", "Telekinesis", ColorOf(ChapterType::Modes));
    telekinesis.spell = Spell::Telekinesis;
    telekinesis.spellButton = telekinesis;
    telekinesis.image->sprite = Glyph("float");
    telekinesis.image->GetRect().Stretch(26, 34, 26, 18);
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, row] : chapter.rows)
            if (type == GameObjectType::Mine || type == GameObjectType::Barrel || type == GameObjectType::Cauldron)
                AddObject(page, ColorOf(ChapterType::Modes), chapter.chapter, type, row)._hasAltButton = true;
}

void AddConstructionKit(GameObject& group) {
    for (const std::string& name : BrevaltCOnline::ConstructionNames()) {
        auto& item = AddItem<ChooseButton>(group, name, name, ColorOf(ChapterType::Buildings));
        item.constructionPart = name;
        item.image->color = Color::Clear;
        item.gameObject.AddComponent<ItemPicture>([&](ItemPicture& picture) {
            picture.resource = std::string("Network/") + BrevaltCOnline::BuildingPart::TemplateFolder + name;
            picture.image = item.image;
        });
    }
}

// Adds the vehicles that exist only in rooms.
void AddRoomVehicles(GameObject& page) {
    for (const RoomVehicle& vehicle : RoomVehicle::All()) {
        auto& item = AddItem<ChooseButton>(page, vehicle.name, vehicle.title, ColorOf(ChapterType::Vehicles));
        item.roomVehicle = vehicle.name;
        item.image->color = Color::Clear;
        item.gameObject.AddComponent<ItemPicture>([&](ItemPicture& picture) {
            picture.resource = "Network/" + vehicle.Template();
            picture.image = item.image;
        });
    }
}

// Makes the template for the items of anomalies.
GameObject& MakeAnomalyItem() {
    auto& item = AddItem<ChooseAnomalyButton>(GameObject::CreateTemplate("Anomaly"), "Item", "", Color::White);
    item.image->color = OnAccent;
    item.image->GetRect().Stretch(26, 34, 26, 18);
    return item.gameObject;
}

void AddAnomalies(GameObject& page) {
    page.AddComponent<AnomaliesTabContent>().buttonPrefab = TemplateOnce("AnomalyItem", MakeAnomalyItem);
}

// --- Tabs ---

std::string_view TitleOf(ChapterType chapter) {
    return chapter == ChapterType::MyContent ? "Built things" : NameOf(chapter);
}

// Shows the open tab and the selected item above the items, as most items show no name of their own.
class PanelHeadline : public Component {
public:
    Ref<MainKelvaryPanel> panel;
    Ref<Text> chapter, item;

    void LateUpdate() override {
        chapter->SetText(TitleOf(panel->CurrentChapter));
        const bool shows = panel->lastButton && panel->lastButton->gameObject.ActiveInHierarchy();
        item->SetText(shows && panel->lastButton->nameTxt ? panel->lastButton->nameTxt->GetText() : "");
        for (const Chapter& each : panel->chapters) {
            auto* button = each.button ? each.button->GetComponent<Button>() : nullptr;
            auto* label = button ? button->GetComponentInChildren<Text>() : nullptr;
            if (!label || !button->Interactable()) continue;  // a disabled tab has a grey label
            label->color = each.chapterType == panel->CurrentChapter ? OnAccent : Color::White;
        }
    }
};

void AddHeadline(GameObject& window, MainKelvaryPanel& panel) {
    auto& row = Place(window, "Headline");
    row.SetAnchors({0, 1}, {1, 1});
    row.SetPivot({0, 1});
    row.SetAnchoredPosition({222, -16});
    row.SetSizeDelta({-306, 52});
    auto& headline = row.gameObject.AddComponent<PanelHeadline>();
    headline.panel = panel;
    auto& chapter = Label(row.gameObject, "Chapter", "", 30, {0, 0.5f});
    chapter.GetRect().Stretch();
    headline.chapter = chapter;
    auto& item = Label(row.gameObject, "Item", "", 24, {1, 0.5f});
    item.GetRect().Stretch(240, 0, 8, 0);
    item.color = Accent;
    item.smallestSize = 14;
    headline.item = item;
}

GridLayout& AddGrid(GameObject& page) {
    auto& grid = page.AddComponent<GridLayout>();
    grid.cellSize = {cell, cell};
    grid.fillsWidth = true;
    grid.spacing = grid.rowSpacing = Step;
    grid.left = grid.right = grid.top = grid.bottom = Step;
    return grid;
}

GameObject& AddPage(GameObject& window, ChapterType chapter) {
    auto& page = Place(window, "Content" + std::string(NameOf(chapter)));
    page.SetAnchors({0, 1}, {1, 1});
    page.SetPivot({0, 1});
    page.SetSizeDelta({0, 0});
    page.gameObject.AddComponent<SizeFitter>();
    // These pages consist of groups, each with a grid.
    if (chapter == ChapterType::Buildings || chapter == ChapterType::Collections) {
        auto& column = page.gameObject.AddComponent<VerticalLayout>();
        column.controlsWidth = column.expandsWidth = column.controlsHeight = true;
    } else {
        AddGrid(page.gameObject);
    }
    return page.gameObject;
}

// Adds a group of items with a heading. MainKelvaryPanel finds the groups by the prefix of their names.
GameObject& AddGroup(GameObject& page, std::string_view name, std::string_view title) {
    constexpr float headingHeight = 36;
    GameObject& group = Place(page, "Category_" + std::string(name)).gameObject;
    AddGrid(group).top += headingHeight;
    auto& heading = Label(group, "Heading", title, 22, {0, 0.5f});
    heading.gameObject.AddComponent<LayoutElement>().ignoresLayout = true;
    heading.GetRect().SetAnchors({0, 1}, {1, 1});
    heading.GetRect().SetPivot({0, 1});
    heading.GetRect().SetAnchoredPosition({Step * 2, -Step});
    heading.GetRect().SetSizeDelta({-Step * 4, headingHeight - Step});
    return group;
}

GameObject& AddGroup(GameObject& page, std::string_view name) { return AddGroup(page, name, name); }

void AddChapter(MainKelvaryPanel& panel, GameObject& tabs, GameObject& window, ChapterType type,
                WeaponType weapon = WeaponType::AssaultRifle1) {
    auto& button = MakeButton(tabs, std::string(NameOf(type)), TitleOf(type));
    button.GetComponent<CanvasRect>()->SetSizeDelta({170, 64});
    auto& tab = button.gameObject.AddComponent<ChapterButton>();
    tab.chapterType = type;
    tab.nameTxt = button.transform.Find("Label")->GetComponent<Text>();
    button.OnClick.Add(tab, &ChapterButton::OpenChapt);
    auto& mark = Panel(button.gameObject, "Color", ColorOf(type), 3);
    mark.GetRect().Pin({0, 0.5f}, {8, 0}, {6, 32});
    mark.isTarget = false;
    Chapter chapter;
    chapter.chapterType = type;
    chapter.button = *button.GetComponent<Image>();
    chapter.content = *AddPage(window, type).GetComponent<CanvasRect>();
    chapter.weaponForChapter = weapon;
    panel.chapters.push_back(std::move(chapter));
}

void FillChapter(Chapter& chapter, bool inRoom) {
    GameObject& page = chapter.content->gameObject;
    if (chapter.chapterType == ChapterType::Weapons) {
        if (!inRoom) AddRedGravityGun(page);
        for (const auto& [type, row] : WeaponRows())
            if (type != WeaponType::None && type != WeaponType::GravyGun && type != WeaponType::ToolGun &&
                type != WeaponType::CompositeWeapon &&  // shown once for each gun that the player has made
                !IsMagic(type))
                AddWeapon(page, type, row);
        return;
    }
    if (chapter.chapterType == ChapterType::Syringes) {
        for (const SyringeLooks& looks : syringes)
            if (!inRoom || (WorksInRoom(looks.syringe) && !IsRoomMode(looks.syringe))) AddSyringe(page, looks);
        return;
    }
    if (chapter.chapterType == ChapterType::Modes) return FillModes(page);
    if (chapter.chapterType == ChapterType::Magic) return AddMagic(page);
    if (chapter.chapterType == ChapterType::Morph) {
        for (const CatalogueChapter& each : LoadCatalogue())
            if (each.chapter == ChapterType::Morph)
                for (const auto& [type, row] : each.rows) AddForm(page, type, row);
        page.AddComponent<MorphTabContent>();
        return;
    }
    if (chapter.chapterType == ChapterType::Anomalies) return AddAnomalies(page);
    if (chapter.chapterType == ChapterType::Vehicles && inRoom) AddRoomVehicles(page);
    const bool grouped = chapter.chapterType == ChapterType::Buildings;
    // Parts of both groups look the same, but only those of the construction kit are kept when all players leave. On
    // plots both are kept, and in red and green light neither.
    const bool onlyKitLasts = inRoom && !SquidGameRoomHelper::IsSquidGameMode() && !PlotArea::AreThere();
    if (grouped && onlyKitLasts)
        AddConstructionKit(AddGroup(page, "Construction Kit", "Construction Kit: stays for next time"));
    GameObject& parts =
        grouped ? AddGroup(page, "Parts", onlyKitLasts ? "Parts: gone when all have left" : "Parts") : page;
    if (grouped && inRoom && !onlyKitLasts) AddConstructionKit(AddGroup(page, "Construction Kit"));
    GameObject& furniture = grouped ? AddGroup(page, "Furniture") : page;
    GameObject& other = grouped ? AddGroup(page, "Other") : page;
    const Color ground = ColorOf(chapter.chapterType);
    for (const CatalogueChapter& each : LoadCatalogue())
        for (const auto& [type, row] : each.rows) {
            const bool download = each.chapter == ChapterType::Downloadable;
            if ((download ? DlcManager::TabOf(row) : each.chapter) != chapter.chapterType) continue;
            GameObject& group = row.archetype == "building part" ? parts
                                : row.archetype == "furniture"   ? furniture
                                                                 : other;
            AddObject(group, ground, each.chapter, type, row);
        }
}

// Adds an item that leads to the editor for new things of this tab, if there is one.
void AddModItem(MainKelvaryPanel& panel, const Chapter& chapter) {
    const char* type = chapter.chapterType == ChapterType::Vorlims   ? "vorlims"
                       : chapter.chapterType == ChapterType::Enemies ? "enemies"
                       : chapter.chapterType == ChapterType::Allies  ? "allies"
                       : chapter.chapterType == ChapterType::Weapons ? "weapon"
                                                                     : nullptr;
    if (!type) return;
    auto& tile = MakeIconButton(chapter.content->gameObject, std::string("Add_") + type, Glyph("plus"), Accent);
    tile.transform.Find("Icon")->GetComponent<Image>()->color = OnAccent;
    tile.gameObject.AddComponent<AddModButton>().typeOfMod = type;
    if (chapter.chapterType == ChapterType::Weapons) {
        panel.addWeaponButton = tile.transform;
    } else {
        tile.transform.SetAsFirstSibling();
        panel._addCustomCharacterButtons.emplace_back(tile.gameObject);
    }
}

// Adds a hint on how to find the monster forms, which are hidden until the player has met the first.
void AddMonstersHint(MainKelvaryPanel& panel, GameObject& page) {
    constexpr float height = 56;
    page.GetComponent<GridLayout>()->bottom += height;
    auto& back = Panel(page, "MonstersTutorial", {0, 0, 0, 0.3f});
    back.gameObject.AddComponent<LayoutElement>().ignoresLayout = true;
    back.isTarget = false;
    back.GetRect().SetAnchors({0, 0}, {1, 0});
    back.GetRect().SetPivot({0.5f, 0});
    back.GetRect().SetAnchoredPosition({0, Step});
    back.GetRect().SetSizeDelta({-2 * Step, height - Step});
    Label(back.gameObject, "Text", "Put Cling right beside an animal, and see what becomes of it", 22)
        .GetRect()
        .Stretch();
    panel.monstersTutorial = back.gameObject;
}

// --- Items that are earned ---

// Adds a second item for a thing that has its item in another tab.
template <class T> T* AddEarned(GameObject& page, const std::string& name) {
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, row] : chapter.rows)
            if (row.type == name)
                return &AddObject<T>(page, ColorOf(ChapterType::Collections), chapter.chapter, type, row);
    return nullptr;
}

// Covers the item with a lock. Returns the lock's icon.
GameObject& AddLock(ChooseButton& item) {
    auto& lock = Panel(item.gameObject, "Lock", {0, 0, 0, 0.72f});
    lock.GetRect().Stretch();
    lock.isTarget = false;
    auto& icon = Picture(lock.gameObject, "Icon", Glyph("lock"));
    icon.GetRect().SetSizeDelta({48, 48});
    return icon.gameObject;
}

// Covers the item of the statue's monster with a countdown until the monster comes to life.
void AddStatueTimer(ChooseButton& item) {
    GameObject& lock = *AddLock(item).Parent();
    lock.GetTransform().Find("Icon")->GetComponent<Image>()->GetRect().SetAnchoredPosition({0, 14});
    auto& time = Label(lock, "Time", "", 18);
    time.GetRect().Pin({0.5f, 0}, {0, 24}, {104, 24});
    time.color = Accent;
    lock.AddComponent<StatueMobEvent_BoxTimer>()._time = time;
}

void AddCoin(ChooseButton& item) {
    auto& coin = Picture(item.gameObject, "Coin", DiscSprite());
    coin.GetRect().Pin({1, 1}, {-6, -6}, {30, 30});
    coin.color = Accent;
    coin.isTarget = false;
    auto& rim = Picture(coin.gameObject, "Rim", Glyph("ring"));
    rim.GetRect().Stretch(3, 3, 3, 3);
    rim.color = OnAccent;
    coin.gameObject.SetActive(false);
    item._coinIcon = coin.gameObject;
}

// Fills the tab of collected things. It is shown once the player has something in it.
void FillCollections(MainKelvaryPanel& panel, GameObject& page, const EarnedItems& earned) {
    GameObject &newest = AddGroup(page, "Newest"), &found = AddGroup(page, "Found");
    panel._trendsContent = newest.GetTransform();
    for (const std::string& type : earned.trends)
        if (auto* item = AddEarned<ChooseButton>(newest, type)) item->_hasAltButton = true;
    auto& collections = page.AddComponent<CollectionsTabContent>();
    panel.CollectionsTabContent = collections;
    for (const std::string& type : earned.collections)
        if (auto* item = AddEarned<CollectionItemButton>(found, type)) {
            item->_lock = AddLock(*item).Parent();
            panel.toiletsIosExceptions.emplace_back(*item);
        }
}

void SetEarnedItems(MainKelvaryPanel& panel, const EarnedItems& earned, bool inRoom) {
    std::vector<ChooseButton*> items;  // in their own tabs
    for (const Chapter& chapter : panel.chapters) {
        if (chapter.chapterType == ChapterType::Collections) continue;
        const auto inTab = chapter.content->GetComponentsInChildren<ChooseButton>(true);
        items.insert(items.end(), inTab.begin(), inTab.end());
    }
    // Calls `use` for the items of these types.
    const auto each = [&](const EarnedItems::Types& types, auto use) {
        for (ChooseButton* item : items)
            if (std::ranges::count(types, NameOf(item->gameObjectType))) use(*item);
    };
    const auto reward = [](std::vector<DailyReward>& rewards) {
        return [&rewards](ChooseButton& item) {
            rewards.push_back({std::string(NameOf(item.gameObjectType)), {item.gameObject}});
        };
    };
    const auto list = [](std::vector<Ref<ChooseButton>>& items) {
        return [&items](ChooseButton& item) { items.emplace_back(item); };
    };
    each(earned.collections, list(panel.CollectionsTabContent->_boxChooseButtons));
    each(earned.dailyRewards, reward(panel.dailyRewards));
    each(earned.newYearRewards, reward(panel.NY_Rewards));
    each(earned.blackFridayRewards, reward(panel.BlackFriday2025_Rewards));
    each(earned.mergeMachine, [&](ChooseButton& item) {
        panel.mergeRewardItems.emplace_back(item);
        MenuKit::Badge(item.gameObject);
        item.transform.Find("NewBadge")
            ->GetComponent<CanvasRect>()
            ->SetAnchoredPosition({-36, -20});  // inside the visible part of the list
    });
    each(earned.luckyBoxes, list(panel.luckyBoxRewardsButtons));
    each(earned.coins, list(panel.coinsPurchasableItems));
    each(earned.coins, AddCoin);
    if (const std::string page = Platform().Setting("communityAddress"); !page.empty())
        each(earned.visits, [&](ChooseButton& item) {
            item.unlockLink = page;
            item.linkHasPopup = true;
            item.adsIcon = AddLock(item);
        });
    if (const auto* event = StatueMobEventHandler::Instance()) each({event->CurrentMobType()}, AddStatueTimer);
    for (const auto& [map, types] : earned.maps)
        if (!inRoom)
            GameObject::Create("ItemsOf" + map).AddComponent<MapItemsLock>([&](MapItemsLock& lock) {
                lock._defaultUnlockedOnMap = map;
                each(types, list(lock._itemsToHide));
            });
    each(earned.announcement,
         [&](ChooseButton& item) { panel.announcementEventButtons.emplace_back(item.gameObject); });
}

// Makes the template for the items of things that the player has made. Each shows the picture of its thing.
template <class T> Ref<GameObject> ItemOriginal(ChapterType looksLike) {
    static const Static<Ref<GameObject>> original;
    if (!*original) {
        T& item = AddItem<T>(GameObject::CreateTemplate("Items"), "Item", "", ColorOf(looksLike));
        item.image->color = Color::Clear;
        *original = item.gameObject;
    }
    return *original;
}

bool HasItems(ChapterType type, bool inRoom) {
    if (type == ChapterType::Modes) return inRoom;
    // Players in rooms have neither wands nor monster forms.
    if (type == ChapterType::Magic || type == ChapterType::Morph) return !inRoom;
    if (type == ChapterType::Weapons || type == ChapterType::Syringes || type == ChapterType::Magic ||
        type == ChapterType::Collections || type == ChapterType::Anomalies)
        return true;
    // Compositions are files on this device, so other players of a room could not build them.
    if (type == ChapterType::MyContent) return !inRoom;
    for (const CatalogueChapter& each : LoadCatalogue())
        if (each.chapter == type) return !each.rows.empty() && type != ChapterType::Downloadable;
    return false;
}

void BuildPanel(Scene& scene) {
    if (!GameObjectManager::Instance()) GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();

    Canvas& canvas = CreateCanvas("SpawnPanel", 20);
    auto& shade = Panel(canvas.gameObject, "Panel", {0, 0, 0, 0.6f}, 1);
    shade.GetRect().Stretch();
    shade.gameObject.SetActive(false);
    auto& back = Panel(shade.gameObject, "Window", PanelColor.WithAlpha(0.96f));
    back.GetRect().Stretch(60, 30, 60, 30);
    GameObject& window = back.gameObject;
    auto& tabs = MakeScrollView(window, "Tabs");
    auto* tabsRect = tabs.GetComponent<CanvasRect>();
    tabsRect->SetAnchors({0, 0}, {0, 1});
    tabsRect->SetPivot({0, 0.5f});
    tabsRect->SetAnchoredPosition({16, 0});
    tabsRect->SetSizeDelta({186, -32});
    auto& items = MakeScrollView(window, "Items");
    items.GetComponent<CanvasRect>()->Stretch(214, 16, 8, 80);

    auto& close = MakeIconButton(window, "SpawnPanelCloseButton", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin({1, 1}, {-8, -8}, {64, 64});

    shade.gameObject.AddComponent<WindowOverGame>();
    auto& panel = shade.gameObject.AddComponent<MainKelvaryPanel>();
    close.OnClick.Add(panel, &MainKelvaryPanel::Hide);
    panel.scrollRect = items;
    panel.chooseButtonPrefab = ItemOriginal<ChooseButton>(ChapterType::MyContent);
    panel.alchemyButtonPrefab = ItemOriginal<AlchemyButton>(ChapterType::Weapons);
    AddHeadline(window, panel);
    const auto earned = Resources().Load<EarnedItems>("Configs/EarnedItems");
    const bool inRoom = PlayLayer::IsInRoom(scene);
    for (int i = 0; i <= int(ChapterType::Magic); ++i) {
        const auto type = ChapterType(i);
        if (!HasItems(type, inRoom) || (type == ChapterType::Collections && !earned)) continue;
        AddChapter(panel, tabs.content->gameObject, items.gameObject, type,
                   type == ChapterType::Syringes ? WeaponType::ToolGun : WeaponType::AssaultRifle1);
        Chapter& chapter = panel.chapters.back();
        chapter.HideInOnline = type == ChapterType::Anomalies;  // anomalies would only change the map of one player
        if (type == ChapterType::Collections)
            FillCollections(panel, chapter.content->gameObject, *earned);
        else
            FillChapter(chapter, inRoom);
        AddModItem(panel, chapter);
        if (type == ChapterType::Animals) AddMonstersHint(panel, chapter.content->gameObject);
        if (chapter.weaponForChapter != WeaponType::AssaultRifle1)
            chapter.DefaultButton = Ref<ChooseButton>(chapter.content->GetComponentInChildren<ChooseButton>(true));
    }
    if (earned) SetEarnedItems(panel, *earned, inRoom);
    panel.ReadOwnThings();
    if (!inRoom) MainKelvaryPanel::RenewSelected();  // the player may come from the editor in the main menu
}

const PlayLayer panel(310, "SpawnPanel", BuildPanel);

}  // namespace

}  // namespace game
