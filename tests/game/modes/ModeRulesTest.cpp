/*
 * Checks what a player may see and do in each mode and on each map: the tabs and items of the
 * spawn panel, the tab that opens, and the rules that differ from free building. A test first
 * chooses map and room, then builds a small panel, and compares two texts that name just what is
 * hidden or different. Those texts depend on order, so the panel's tabs and the list of questions
 * must keep theirs. The last tests cover lobbies, the wait between two placements, and roles,
 * where the panel has to be told of a change before it is read again.
 */
#include "core/ModeRules.h"

#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "catalogue/MainKelvaryPanel.h"
#include "content/SaveManager.h"
#include "core/iOSManager.h"
#include "engine/base/Scenes.h"
#include "engine/data/Files.h"
#include "engine/physics/BoxCollider.h"
#include "modes/MapRules.h"
#include "modes/arena/SoccerMatchManager.h"
#include "modes/arena/SoccerPlacementBlockZone.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "support/TestWorld.h"

namespace game {
namespace {

using Mode = GameMode;
using TarnwickOnline::NetCore;

// Maps that do not exist yet; their scenes are empty.
void Nothing(Scene&) {}
// These entries have to exist before a test runs, because the maps are later loaded by their
// names.
const SceneBuilder maps[] = {{"StealBrainrot", 0, "Test", Nothing}, {"SoccerPlay", 0, "Test", Nothing}};

// An empty name keeps the map that the world starts with, and no room means that the player is
// alone. The tests call this before they make a panel, so that the panel starts under the chosen
// rules.
void Play(const std::string& map, std::optional<Mode> room) {
    if (!map.empty()) GetScenes().LoadNow(map);
    if (!room) return;
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    TarnwickOnline::NetCore::LastSelectedRoom().Mode = *room;
}

// A spawn panel with all tabs, some items in three of them, and two tabs that it hides in rooms.
class Panel {
public:
    MainKelvaryPanel& panel;

    Panel() : panel(Make()) {}

    // The names of the tabs and items that the player does not see.
    std::string Missing() {
        std::string missing;
        const auto add = [&](std::string_view name) { missing += (missing.empty() ? "" : " ") + std::string(name); };
        // Each tab is followed by its own items. ActiveSelf asks whether an item itself is
        // switched off, not whether its page is hidden. So a hidden Vehicles tab does not add
        // Buggy and Motorbike by itself; the battle of teams names Motorbike because that item is
        // switched off too.
        for (const Chapter& tab : panel.chapters) {
            if (!tab.button->gameObject.ActiveSelf()) add(NameOf(tab.chapterType));
            for (const auto* item : tab.content->GetComponentsInChildren<ChooseButton>(true))
                if (!item->gameObject.ActiveSelf()) add(item->Name());
        }
        return missing;
    }

private:
    static MainKelvaryPanel& Make() {
        // Written before the panel is created, so that the panel finds one saved file of this kind
        // as soon as it starts.
        Files::Write(SaveManager::GetPathByType(SaveType::Kelvary) / "Cart.json", "{}");
        return GameObject::Create("Panel").AddComponent<MainKelvaryPanel>([](MainKelvaryPanel& made) {
            for (int i = 0; i <= int(ChapterType::Magic); ++i) {
                const auto type = ChapterType(i);
                // These two get no tab. The others follow the order of the enumeration, which also
                // fixes the order of names in the expected texts.
                if (type == ChapterType::None || type == ChapterType::Downloadable) continue;
                Chapter tab;
                tab.chapterType = type;
                tab.HideInOnline = type == ChapterType::Vehicles || type == ChapterType::Traps;
                tab.button = GameObject::Create("Tab", &made.transform).AddComponent<Image>();
                GameObject& page = GameObject::Create("Page", &made.transform);
                tab.content = page.AddComponent<CanvasRect>();
                // Called for every tab, but it adds items only to the one it is meant for. A page
                // without items can show nothing but its tab in the result.
                const auto offer = [&](ChapterType chapter, std::initializer_list<GameObjectType> items) {
                    if (type == chapter)
                        for (const GameObjectType item : items)
                            Add<ChooseButton>(page, NameOf(item)).gameObjectType = item;
                };
                offer(ChapterType::Vehicles, {GameObjectType::Buggy, GameObjectType::Motorbike});
                offer(ChapterType::Collections, {GameObjectType::CatNap, GameObjectType::Bobine});
                if (type == ChapterType::Syringes)
                    for (Syringe tool : {Syringe::MaxScale, Syringe::Lava, Syringe::BlackHole}) {
                        auto& item = Add<SyringeButton>(page, NameOf(tool));
                        item.syringe = tool;
                        item.syringeButton = item;
                    }
                made.chapters.push_back(tab);
            }
        });
    }
    template <class T> static T& Add(GameObject& page, std::string_view name) {
        return GameObject::Create(std::string(name), &page.GetTransform()).AddComponent<T>();
    }
};

// Names of the other rules that differ from free building.
std::string Differences() {
    const RulesInForce& rules = ModeRules::Current();
    const MapRules& map = MapRules::OfOpenMap();
    // MayErase has to be asked about some object. It is an actor, because the battles differ in
    // whether actors may be erased.
    const GameObject& actor = GameObject::Create("Actor").AddComponent<CombatActorBase>().gameObject;
    // Each question is put so that true means a difference: what free building allows is negated,
    // what it lacks is not. On the grass all are false and the text is empty.
    const std::pair<bool, const char*> answers[] = {
        {rules.HasRoles(), "roles"},
        {rules.KeepsThingsApart(), "own things"},
        {rules.BuildsCompositions(), "compositions"},
        {!rules.HasGravityGun(), "no gravity gun"},
        {rules.HasPortalGun(), "portal gun"},
        {rules.IsBareHanded(), "bare hands"},
        {!rules.HasJetpack(), "no jetpack"},
        {rules.FightsInTeams(), "teams"},
        {rules.FightsBosses(), "bosses"},
        {!rules.MayErase(actor), "actors stay"},
        {!rules.HasGunSeats(), "no gun seats"},
        {!rules.ChangesView(), "one view"},
        {rules.TankShotsAreAccidents(), "accidents"},
        {rules.RevivesAtStart(), "back to the start"},
        {map.fogSwitch, "fog"},
        {map.night, "night"},
        {!map.roomItems, "no room items"},
    };
    std::string differences;
    for (const auto& [differs, what] : answers)
        if (differs) differences += (differences.empty() ? "" : ", ") + std::string(what);
    return differences;
}

TEST(ModeRules, EachModeAndMapHasItsOwn) {
    struct Case {
        const char* what;
        std::string map;
        std::optional<Mode> room;
        std::string missing, differences;
        ChapterType open = ChapterType::Enemies;
    };
    // This tab opens in the modes that hide Enemies. The composing map opens it too, although
    // Enemies is not hidden there.
    constexpr ChapterType buildings = ChapterType::Buildings;
    // Map and room both have a say. Vehicles is marked as hidden in rooms, yet friends on the
    // grass keep it and friends in the hotel do not. The circus keeps its fog and night when
    // builders play there, and the pitch brings the rules of soccer even to a room of friends.
    const Case cases[] = {
        {"the grass", "", {}, "Bombs Fireworks", ""},
        {"space", "BearsFireworks", {}, "Lava Bombs", "night"},
        {"the circus", "DovurEdad", {}, "Anomalies Fireworks", "back to the start, fog, night"},
        {"portal rooms", "HotelPortals", {}, "Vehicles Bombs Fireworks", "portal gun"},
        {"quiet", "Lonegrass", {}, "Bombs Fireworks", "no room items"},
        {"composing", "KelvaryRoom", {}, "Modes Bombs Weapons Fireworks Morph Magic", "compositions", buildings},
        {"stealing", "StealBrainrot", {}, "Bombs Fireworks", "bare hands, no jetpack"},
        {"friends", "", Mode::KelvaryMod, "Bombs Traps Fireworks", ""},
        {"friends among the figures", "SprankMod", Mode::KelvaryMod, "Vehicles Bombs Traps Fireworks", ""},
        {"friends in the hotel", "Hotel", Mode::KelvaryMod, "Vehicles Bombs Traps Fireworks", ""},
        {"friends on the pitch", "SoccerPlay", Mode::KelvaryMod, "Bombs Traps Fireworks", "one view, accidents"},
        {"soccer", "", Mode::Soccer, "Vehicles Bombs Traps Fireworks", "one view, accidents"},
        {"builders at the circus", "DovurEdad", Mode::FreeMode,
         "Vorlims Enemies Allies Vehicles Lava BlackHole Composites Animals Traps Anomalies Fireworks CatNap",
         "back to the start, fog, night", buildings},
        {"a battle of builders", "", Mode::BuildBattle,
         "Vorlims Enemies Allies Vehicles Lava BlackHole Bombs Composites Animals Traps Fireworks CatNap", "own things",
         buildings},
        {"a battle of teams", "", Mode::Shooter5x5,
         "Vorlims Enemies Allies Vehicles Motorbike Lava BlackHole Bombs Composites Animals Traps Fireworks CatNap",
         "teams, actors stay", buildings},
        {"a battle with bosses", "", Mode::KillOrDie,
         "Vorlims Enemies Allies Vehicles Lava BlackHole Modes Bombs Composites Animals Traps Fireworks CatNap",
         "bosses, actors stay", buildings},
        {"the city before one has a role", "", Mode::RolePlay, "Vehicles BlackHole Bombs Traps Fireworks",
         "roles, own things, no gun seats"},
    };
    for (const Case& each : cases) {
        // A new world for each row, so that the map and mode of one row do not reach the next.
        TestWorld world;
        Play(each.map, each.room);
        Panel panel;
        EXPECT_EQ(panel.Missing(), each.missing) << each.what;
        EXPECT_EQ(panel.panel.CurrentChapter, each.open) << each.what;
        EXPECT_EQ(Differences(), each.differences) << each.what;
    }
    TestWorld world;
    // On this platform Bombs is shown, while the first row, on the same map, hides it.
    iOSManager::SetIsIOS(true);
    EXPECT_EQ(Panel().Missing(), "Fireworks");
}

TEST(ModeRules, APrivateLobbyHasFewerTabsWhateverIsPlayed) {
    TestWorld world;
    Play("", Mode::Soccer);
    Panel panel;
    // A tab is opened that the lobby will hide. Show must then leave it and fall back to Enemies,
    // or the player would look at a page without a tab.
    panel.panel.OpenChapter(ChapterType::Animals);
    // Soccer by itself hides Vehicles, but the list below does not name it: in the lobby another
    // choice of tabs takes the place of the mode's.
    TarnwickOnline::NetCore::LastSelectedRoom().RoomInfo.emplace().properties = {{"GameStarted", "True"}};
    panel.panel.Show();
    EXPECT_EQ(panel.Missing(),
              "Bombs Composites Animals Weapons MyContent Blocks Traps Anomalies Fireworks Collections Morph Magic");
    EXPECT_EQ(panel.panel.CurrentChapter, ChapterType::Enemies);
}

TEST(ModeRules, OnlyWhoPlacesSomethingHasToWaitForTheNextTime) {
    TestWorld world;
    GameObject::Create("Match").AddComponent<SoccerMatchManager>();
    GameObject& goal = GameObject::Create("Goal");
    goal.AddComponent<BoxCollider>().SetSize({4, 4, 4});
    goal.AddComponent<SoccerPlacementBlockZone>();
    // One frame lets the match and the zone start before the rules are asked.
    world.RunFrames(1);
    const RulesInForce& rules = ModeRules::Current();
    // The box reaches 2 units from the origin to each side, so x = 20 is well outside it and the
    // origin is inside.
    const Vector3 free(20, 0, 0);
    // Asked twice on purpose: MayPlace only answers, and the second answer would be false if the
    // first had started the wait. TryToPlace starts it, but only when it succeeds.
    EXPECT_TRUE(rules.MayPlace(free) && rules.MayPlace(free));
    EXPECT_FALSE(rules.MayPlace(Vector3::Zero) || rules.TryToPlace(Vector3::Zero));
    EXPECT_TRUE(rules.TryToPlace(free)) << "a refusal costs nothing";
    EXPECT_FALSE(rules.MayPlace(free) || rules.TryToPlace(free));
    // The wait runs in real seconds and is over after 3.1 of them.
    world.RunRealSeconds(3.1);
    EXPECT_TRUE(rules.MayPlace(free));
}

TEST(ModeRules, ARoleSaysWhatItsPlayerMayUse) {
    TestWorld world;
    Play("", Mode::RolePlay);
    Panel panel;
    auto& player = GameObject::Create("Player").AddComponent<NetPlayer>();
    RolesConfig::Role role;
    role.type = RolesConfig::Builder;
    // In this mode Vehicles and Bombs are hidden until a role grants them. Where a tab comes with
    // a list, the items missing from it are hidden, here Buggy and MaxScale. BlackHole is listed
    // and stays hidden all the same, because the mode itself forbids it.
    role.chapterTypesForKelvaryPanel = {
        {ChapterType::Vehicles, {{GameObjectType::Motorbike}}, {}, {}},
        {ChapterType::Syringes, {}, {{Syringe::Lava}, {Syringe::BlackHole}}, {}},
        {ChapterType::Bombs, {}, {}, {}},
    };
    player.Role = role;
    panel.panel.ApplyRoleSelected();
    const std::string others =
        " Composites Animals Weapons MyContent Blocks Traps Anomalies Fireworks Collections Morph Magic";
    EXPECT_EQ(panel.Missing(), "Buggy MaxScale BlackHole Modes" + others);
    // Before a role is chosen this mode opens Enemies. Applying the role moves the panel to
    // Vorlims.
    EXPECT_EQ(panel.panel.CurrentChapter, ChapterType::Vorlims);

    // An item may be hidden from a role.
    role.chapterTypesForKelvaryPanel.front().gameObjectTypes.push_back({GameObjectType::Buggy});
    // The player has his own copy of the role, so the changed one must be handed over again.
    player.Role = role;
    for (auto* item :
         panel.panel.FindChapter(ChapterType::Vehicles)->content->GetComponentsInChildren<ChooseButton>(true))
        if (item->gameObjectType == GameObjectType::Motorbike) item->hideOnRoles = {RolesConfig::Builder};
    // The ban on the item outweighs the list of the role: Motorbike disappears though it is still
    // listed, while Buggy appears because it is listed now. Show has to be called for the panel to
    // take up both changes.
    panel.panel.Show();
    EXPECT_EQ(panel.Missing(), "Motorbike MaxScale BlackHole Modes" + others);
}

}  // namespace
}  // namespace game
