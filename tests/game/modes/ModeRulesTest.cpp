#include "modes/ModeRules.h"

#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/iOSManager.h"
#include "engine/base/Scenes.h"
#include "modes/MapRules.h"
#include "modes/roleplay/RolesConfig.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/session/NetCore.h"
#include "online/session/RoomInfo.h"
#include "support/TestWorld.h"

namespace game {
namespace {

using Mode = TarnwickOnline::MultiplayerWindow::GameMode;
using TarnwickOnline::NetCore;

// The maps that differ from the open grass; here their scenes are empty.
void Nothing(Scene&) {}
const SceneBuilder maps[] = {{"BearsFireworks", 0, "Test", Nothing}, {"DovurEdad", 0, "Test", Nothing},
                             {"HotelPortals", 0, "Test", Nothing},   {"SprankMod", 0, "Test", Nothing},
                             {"KelvaryRoom", 0, "Test", Nothing},    {"StealBrainrot", 0, "Test", Nothing},
                             {"SoccerPlay", 0, "Test", Nothing},     {"Lonegrass", 0, "Test", Nothing}};

void Play(const std::string& map, std::optional<Mode> room) {
    if (!map.empty()) GetScenes().LoadNow(map);
    if (!room) return;
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    TarnwickOnline::LastSelectedRoom().Mode = *room;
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
        for (const Chapter& tab : panel.chapters) {
            if (!tab.button->gameObject.ActiveSelf()) add(NameOf(tab.chapterType));
            for (const auto* item : tab.content->GetComponentsInChildren<ChooseButton>(true))
                if (!item->gameObject.ActiveSelf()) add(item->Name());
        }
        return missing;
    }

private:
    static MainKelvaryPanel& Make() {
        return GameObject::Create("Panel").AddComponent<MainKelvaryPanel>([](MainKelvaryPanel& made) {
            for (int i = 0; i <= int(ChapterType::Magic); ++i) {
                const auto type = ChapterType(i);
                if (type == ChapterType::None || type == ChapterType::Downloadable) continue;
                Chapter tab;
                tab.chapterType = type;
                tab.HideInOnline = type == ChapterType::Vehicles || type == ChapterType::Traps;
                tab.button = GameObject::Create("Tab", &made.transform).AddComponent<Image>();
                GameObject& page = GameObject::Create("Page", &made.transform);
                tab.content = page.AddComponent<CanvasRect>();
                if (type == ChapterType::Vehicles)
                    for (GameObjectType car : {GameObjectType::Buggy, GameObjectType::Motorbike})
                        Add<ChooseButton>(page, NameOf(car)).gameObjectType = car;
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

TEST(ModeRules, EachModeAndMapHasItsOwnTabsAndItems) {
    struct Case {
        const char* what;
        std::string map;
        std::optional<Mode> room;
        std::string missing;
        ChapterType open = ChapterType::Enemies;
    };
    constexpr ChapterType buildings = ChapterType::Buildings;
    const Case cases[] = {
        {"on the grass", "", {}, "Bombs Fireworks"},
        {"in space", "BearsFireworks", {}, "Lava Bombs"},
        {"at the circus", "DovurEdad", {}, "Anomalies Fireworks"},
        {"in the portal rooms", "HotelPortals", {}, "Vehicles Bombs Fireworks"},
        {"among the figures", "SprankMod", {}, "Vehicles Bombs Fireworks"},
        {"among them with friends", "SprankMod", Mode::KelvaryMod, "Vehicles Bombs Traps Fireworks"},
        {"composing", "KelvaryRoom", {}, "Modes Bombs Weapons Fireworks Morph Magic", buildings},
        {"with friends", "", Mode::KelvaryMod, "Bombs Traps Fireworks"},
        {"a room of builders", "DovurEdad", Mode::FreeMode,
         "Vorlims Enemies Allies Vehicles Lava BlackHole Animals Traps Anomalies Fireworks", buildings},
        {"a battle of builders", "DovurEdad", Mode::BuildBattle,
         "Vorlims Enemies Allies Vehicles Lava BlackHole Bombs Animals Traps Anomalies Fireworks", buildings},
        {"a battle of teams", "", Mode::Shooter5x5,
         "Vorlims Enemies Allies Vehicles Motorbike Lava BlackHole Bombs Animals Traps Fireworks", buildings},
        {"a battle with bosses", "", Mode::KillOrDie,
         "Vorlims Enemies Allies Vehicles Lava BlackHole Bombs Animals Traps Fireworks", buildings},
        {"the city without a role", "", Mode::RolePlay, "Vehicles BlackHole Bombs Traps Fireworks"},
    };
    for (const Case& each : cases) {
        TestWorld world;
        Play(each.map, each.room);
        Panel panel;
        EXPECT_EQ(panel.Missing(), each.missing) << each.what;
        EXPECT_EQ(panel.panel.CurrentChapter, each.open) << each.what;
    }
    TestWorld world;
    iOSManager::SetIsIOS(true);
    EXPECT_EQ(Panel().Missing(), "Fireworks");
}

TEST(ModeRules, APrivateLobbyHasFewerTabsWhateverIsPlayed) {
    TestWorld world;
    Play("", Mode::Soccer);
    Panel panel;
    panel.panel.OpenChapter(ChapterType::Animals);
    TarnwickOnline::LastSelectedRoom().Properties = {{"GameStarted", "True"}};
    panel.panel.Show();
    EXPECT_EQ(panel.Missing(),
              "Bombs Composites Animals Weapons MyContent Blocks Traps Anomalies Fireworks Collections Morph Magic");
    EXPECT_EQ(panel.panel.CurrentChapter, ChapterType::Enemies);
}

TEST(ModeRules, ARoleSaysWhatItsPlayerMayUse) {
    TestWorld world;
    Play("", Mode::RolePlay);
    Panel panel;
    RolesConfig::Role role;
    role.type = 3;
    role.chapterTypesForKelvaryPanel = {
        {ChapterType::Vehicles, {{GameObjectType::Motorbike}}, {}, {}},
        {ChapterType::Syringes, {}, {{Syringe::Lava}, {Syringe::BlackHole}}, {}},
        {ChapterType::Bombs, {}, {}, {}},
    };
    RolesConfig::SetCurrent(role);
    panel.panel.ApplyRoleSelected();
    const std::string others =
        " Composites Animals Weapons MyContent Blocks Traps Anomalies Fireworks Collections Morph Magic";
    EXPECT_EQ(panel.Missing(), "Buggy MaxScale BlackHole Modes" + others);
    EXPECT_EQ(panel.panel.CurrentChapter, ChapterType::Vorlims);

    // An item may leave out a role.
    role.chapterTypesForKelvaryPanel.front().gameObjectTypes.push_back({GameObjectType::Buggy});
    RolesConfig::SetCurrent(role);
    for (auto* item :
         panel.panel.FindChapter(ChapterType::Vehicles)->content->GetComponentsInChildren<ChooseButton>(true))
        if (item->gameObjectType == GameObjectType::Motorbike) item->hideOnRoles = {3};
    panel.panel.Show();
    EXPECT_EQ(panel.Missing(), "Motorbike MaxScale BlackHole Modes" + others);
}

TEST(ModeRules, ModesAndMapsDifferFromFreeBuilding) {
    struct Case {
        const char* what;
        std::string map;
        std::optional<Mode> room;
        std::string differs;
    };
    const Case cases[] = {
        {"on the grass", "", {}, ""},
        {"in the portal rooms", "HotelPortals", {}, "no gravity gun, portal gun"},
        {"among the figures", "SprankMod", {}, "no gravity gun"},
        {"at the circus", "DovurEdad", {}, "fog, night"},
        {"in space", "BearsFireworks", {}, "night"},
        {"in the quiet", "Lonegrass", {}, "no room items"},
        {"composing", "KelvaryRoom", {}, "compositions"},
        {"stealing", "StealBrainrot", {}, "bare hands, no jetpack"},
        {"soccer", "", Mode::Soccer, "one view"},
        {"soccer by the map", "SoccerPlay", Mode::KelvaryMod, "one view"},
        {"with friends", "", Mode::KelvaryMod, ""},
        {"a battle of builders", "", Mode::BuildBattle, "own things"},
        {"a battle of teams", "", Mode::Shooter5x5, "teams, actors stay"},
        {"a battle with bosses", "", Mode::KillOrDie, "bosses, actors stay"},
        {"the city", "", Mode::RolePlay, "roles, own things, no gun seats"},
    };
    for (const Case& each : cases) {
        TestWorld world;
        Play(each.map, each.room);
        const ModeRules& rules = ModeRules::Current();
        const MapRules& map = MapRules::OfOpenMap();
        std::string differs;
        const auto note = [&](bool that, const char* what) {
            if (that) differs += (differs.empty() ? "" : ", ") + std::string(what);
        };
        note(rules.HasRoles(), "roles");
        note(rules.KeepsThingsApart(), "own things");
        note(rules.BuildsCompositions(), "compositions");
        note(!rules.HasGravityGun(), "no gravity gun");
        note(rules.HasPortalGun(), "portal gun");
        note(rules.IsBareHanded(), "bare hands");
        note(!rules.HasJetpack(), "no jetpack");
        note(rules.FightsInTeams(), "teams");
        note(rules.FightsBosses(), "bosses");
        note(!rules.MayErase(GameObject::Create("Actor").AddComponent<CombatActorBase>().gameObject), "actors stay");
        note(!rules.HasGunSeats(), "no gun seats");
        note(!rules.ChangesView(), "one view");
        note(map.fogSwitch, "fog");
        note(map.night, "night");
        note(!map.roomItems, "no room items");
        EXPECT_EQ(differs, each.differs) << each.what;
    }
}

}  // namespace
}  // namespace game
