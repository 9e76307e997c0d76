#include "actors/CombatActorBase.h"
#include "actors/kinds/Drone.h"
#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "content/CloudWindow.h"
#include "content/SavePresetsManager.h"
#include "engine/physics/BoxCollider.h"
#include "game/player/PlayScreen.h"
#include "game/player/PlayedMap.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "player/CharacterHealth.h"
#include "player/DeathScreenMain.h"
#include "player/EraseMapButton.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"
#include "player/RespawnButton.h"
#include "player/iOSSaves.h"
#include "scene/ErasedWithMap.h"
#include "scene/Map.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/damage/DetachableObject.h"
#include "weapons/Movement.h"
#include "weapons/StickyRocket.h"
#include "weapons/Weapon.h"
#include "weapons/WeaponHolder.h"
#include "world/Balloon.h"
#include "world/Bomb.h"
#include "world/BuildingComponent.h"
#include "world/SharedMapThing.h"

using namespace engine;
using namespace game;
using Ombrevo::Kestrune::WeaponType;

namespace {

const std::string& ShownHealth() { return MainUIManager::Instance()->healthTmp.front()->GetText(); }

}  // namespace

TEST(PlayerHealth, RoundsCountsAndShowsWhatIsLeft) {
    PlayScreen screen;
    CharacterHealth& health = *screen.player.characterHealth;
    int reports = 0, deaths = 0;
    CharacterHealth::OnDamageReported->Add([&](const DamageReport&) { ++reports; });
    health.OnDied.Add([&] { ++deaths; });

    health.TakeDamage(0.04f);
    EXPECT_EQ(health.health, 100);
    EXPECT_EQ(reports, 1);
    health.SetMaxHp(200);
    health.TakeDamage(100);
    health.SetMaxHpToDefault();
    EXPECT_EQ(health.health, 50);
    for (const auto& [value, text] : {std::pair(0.5f, "0"), {1.5f, "2"}, {2.5f, "2"}, {37.2f, "37"}}) {
        health.health = value;
        health.SetTxtHp();
        EXPECT_EQ(ShownHealth(), text) << value;
    }
    health.AddHp(1000);
    EXPECT_EQ(health.health, 100);
    health.AddHp(-1000);
    EXPECT_EQ(health.health, 0);
    EXPECT_EQ(deaths, 0);

    health.health = 5;
    health.TakeDamage(25);
    health.TakeDamage(25);
    health.Death();
    EXPECT_EQ(ShownHealth(), "0");
    EXPECT_EQ(deaths, 1);
    health.AddHp(10);
    EXPECT_LT(health.health, 0);
    health.maxHealth = 200;
    health.SetHp(100);
    EXPECT_TRUE(health.died);
}

TEST(PlayerHealth, NothingHurtsThePlayerOnHisOwnPlot) {
    PlayScreen screen;
    CharacterHealth& health = *screen.player.characterHealth;
    GameObject& ground = GameObject::Create("Plot");
    ground.GetTransform().SetPosition(screen.player.transform.Position());
    auto& area = ground.AddComponent<BoxCollider>();
    area.SetSize({10, 10, 10});
    area.SetTrigger(true);
    auto& plot = ground.AddComponent<PlotArea>();
    plot._buildAreaColliders = {Ref<Collider>(area)};
    plot._ownerId = "somebody else";
    health.TakeDamage(10);
    EXPECT_EQ(health.health, 90);
    plot._ownerId = PlotArea::GetCurrentPlayerId();
    health.TakeDamage(10);
    EXPECT_EQ(health.health, 90);
}

TEST(Respawn, AnewClearsTheMapAndOnTheSpotKeepsIt) {
    PlayScreen screen;
    CharacterHealth& health = *screen.player.characterHealth;
    auto* hud = MainUIManager::Instance().Get();
    const Vector3 start = screen.player.transform.Position();
    GameObject& points = GameObject::Create("SpawnPoints");
    points.GetTransform().SetPosition(start);
    GameObject::Create("Map").AddComponent<Map>()._playerSpawnPoints = {Ref<Transform>(points.GetTransform())};
    const auto spawn = [] {
        GameObject& thing = GameObject::Create("Thing");
        GameObjectManager::Instance()->garbage.emplace_back(thing);
        return Ref<GameObject>(thing);
    };
    const auto die = [&] {
        screen.player.SetPosition(start + Vector3(12, 0, 0));
        screen.RunFrames(2);
        health.TakeDamage(1000);
        screen.RunFrames(2);
        EXPECT_FALSE(screen.player.gameObject.ActiveSelf());
        EXPECT_FALSE(hud->mainPlayScreen->ActiveSelf());
        EXPECT_TRUE(hud->deathScreen->gameObject.ActiveSelf());
    };
    Ref<GameObject> thing = spawn();
    const Ref<GameObject> drone(GameObject::Create("Drone").AddComponent<Drone>().gameObject);
    GameObject& taken = GameObject::Create("Taken weapon").AddComponent<WeaponHolder>().gameObject;
    taken.SetActive(false);
    die();
    EXPECT_FALSE(drone);
    screen.Tap("RespawnWithBazookaButton");
    screen.RunRealSeconds(1);
    EXPECT_TRUE(thing);
    EXPECT_TRUE(taken.ActiveSelf());
    EXPECT_GT(Vector3::Distance(start, screen.player.transform.Position()), 8);
    EXPECT_EQ(screen.player.EquippingWeaponType(), WeaponType::RocketLauncher);
    EXPECT_TRUE(screen.player.CanChangeWeapon()) << "he is ready to fight";
    EXPECT_EQ(health.health, 100);
    health.TakeDamage(50);
    EXPECT_EQ(health.health, 100) << "nothing hurts him for 2 seconds";
    screen.RunRealSeconds(1.5);
    health.TakeDamage(50);
    EXPECT_EQ(health.health, 50);

    die();
    screen.Tap("RespawnButton");
    screen.RunRealSeconds(1);
    EXPECT_FALSE(thing);
    EXPECT_LT(Vector3::Distance(start, screen.player.transform.Position()), 4);
    EXPECT_EQ(screen.player.EquippingWeaponType(), WeaponType::GravyGun);
    EXPECT_TRUE(screen.player.gameObject.ActiveSelf());
    EXPECT_TRUE(hud->mainPlayScreen->ActiveSelf());
    EXPECT_FALSE(health.died);
}

TEST(Respawn, AtTheCircusAMissionGoesOnOutsideAndABuilderInsideTheGate) {
    for (const auto& [kind, z] : {std::pair(Map::GameType::Missions, -86), {Map::GameType::Editor, -52}}) {
        PlayedMap played("DovurEdad");
        iOSSaves::SetLastGameType(kind);
        LocalPlayer::Instance()->MoveTo({0, 0.1f, 0});
        CharacterHealth::Instance()->TakeDamage(1000);
        played.RunRealSeconds(2);
        played.Tap("RespawnWithBazookaButton");
        played.RunRealSeconds(0.5);
        EXPECT_NEAR(LocalPlayer::Instance()->TargetTransform().Position().z, z, 1);
    }
}

TEST(Respawn, TheLastClicksOfAFightPressNoButton) {
    PlayScreen screen;
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    const GameObject& window = MainUIManager::Instance()->deathScreen->gameObject;
    const auto click = [&](double pause) {
        Input().Press(Key::MouseLeft);
        screen.RunRealSeconds(0.1);
        Input().Release(Key::MouseLeft);
        screen.RunRealSeconds(pause);
    };
    for (const int shots : {1, 1, 12}) {
        screen.RunRealSeconds(2.5);
        screen.player.characterHealth->immortal = false;
        screen.player.characterHealth->TakeDamage(1000);
        screen.RunFrames(2);
        if (shots == 1) screen.RunRealSeconds(0.6);  // the player shoots seldom
        for (int i = 0; i < shots; ++i) click(0.2);
        EXPECT_TRUE(window.ActiveSelf()) << shots;
        screen.RunRealSeconds(0.4);
        Input().MoveMouseTo(*FindTapPoint("RespawnButton"));  // where the next round of this loop hides the pointer
        click(0.1);
        EXPECT_FALSE(window.ActiveSelf()) << shots;
    }

    const int pad = Input().PlugIn("Gamepad", "Pad");
    screen.RunRealSeconds(2.5);
    screen.player.characterHealth->immortal = false;
    screen.player.characterHealth->TakeDamage(1000);
    for (int i = 0; i < 3; ++i) {
        screen.RunRealSeconds(0.9);
        Input().Press(Key::PadA, pad);
        screen.RunRealSeconds(0.1);
        Input().Release(Key::PadA, pad);
    }
    EXPECT_TRUE(window.ActiveSelf()) << "jumps";
}

TEST(Respawn, WhoDiedDuckedStandsUprightInHisNextLife) {
    PlayScreen screen;
    auto& other = GameObject::Create("Go on while everyone sleeps").AddComponent<ContinueWithBazookaButton>();
    const std::function<void()> ways[] = {[&] { screen.Tap("RespawnButton"); },
                                          [&] { screen.Tap("RespawnWithBazookaButton"); }, [&] { other.Respawn(); }};
    for (const auto& goOn : ways) {
        screen.RunRealSeconds(2.5);
        screen.player.movement->TryCrouch(true);
        ASSERT_TRUE(screen.player.IsCrouching());
        screen.player.characterHealth->TakeDamage(1000);
        screen.RunFrames(2);
        ASSERT_FALSE(screen.player.gameObject.ActiveSelf());
        goOn();
        screen.RunRealSeconds(0.5);
        EXPECT_FALSE(screen.player.IsCrouching()) << &goOn - ways;
    }
}

TEST(Respawn, TheLauncherIsFullAlsoForAPlayerWhoHadUsedItUp) {
    PlayScreen screen;
    auto& other = GameObject::Create("Go on while everyone sleeps").AddComponent<ContinueWithBazookaButton>();
    const std::function<void()> ways[] = {[&] { screen.Tap("RespawnWithBazookaButton"); }, [&] { other.Respawn(); }};
    for (const auto& goOn : ways) {
        auto& launcher = screen.Take(WeaponType::RocketLauncher);
        launcher.ammunitionCurrent = 0;
        screen.Take(WeaponType::Handgun);
        screen.RunRealSeconds(2.5);
        screen.player.characterHealth->TakeDamage(1000);
        screen.RunFrames(2);
        goOn();
        screen.RunRealSeconds(3);
        EXPECT_EQ(screen.player.EquippedWeapon(), &launcher);
        EXPECT_EQ(launcher.ammunitionCurrent, launcher.GetAmmunitionTotal()) << &goOn - ways;
    }
}

namespace {

class MapFixture : public Component, public ErasedWithMap {
public:
    bool StaysOnErase() const override { return true; }
};
class Leftover : public Component, public ErasedWithMap {};

}  // namespace

TEST(EraseMap, TakesWhatThePlayerMadeAndSparesWhatBelongsToOthers) {
    PlayScreen screen;
    int clearings = 0;
    EraseMapButton::OnErase->Add([&] { ++clearings; });
    const auto make = [](auto* type, Vector3 place, auto change) {
        GameObject& object = GameObject::Create("Thing");
        object.GetTransform().SetPosition(place);
        change(object.AddComponent<std::remove_pointer_t<decltype(type)>>());
        return Ref<GameObject>(object);
    };
    const auto nothing = [](auto&) {};
    GameObject& ground = GameObject::Create("Plot");
    ground.GetTransform().SetPosition({60, 0, 0});
    auto& area = ground.AddComponent<BoxCollider>();
    area.SetSize({10, 10, 10});
    area.SetTrigger(true);
    ground.AddComponent<PlotArea>()._buildAreaColliders = {Ref<Collider>(area)};
    const auto wall = [&](Vector3 place, bool stands) {
        Ref<GameObject> made =
            make((BuildingComponent*)nullptr, place, [&](BuildingComponent& part) { part.buildingInstalled = stands; });
        made->SetTag("Buildings");
        return made;
    };
    using Trundor::CarController;
    const Ref<GameObject> goes[] = {
        make((Balloon*)nullptr, {}, nothing), make((Leftover*)nullptr, {}, nothing), make((Drone*)nullptr, {}, nothing),
        make((CarController*)nullptr, {}, nothing), wall({30, 0, 0}, true),
        make((StickyRocket*)nullptr, {}, [](StickyRocket& rocket) { rocket.block = true; }),
        // A bus counts as public transport only where somebody drives it for a living, so here it is erased.
        make((CarController*)nullptr, {},
             [](CarController& car) { car.gameObject.AddComponent<CarEnterTrigger>().isPublicTransport = true; })};
    const Ref<GameObject> stays[] = {make((MapFixture*)nullptr, {}, nothing),
                                     make((CarController*)nullptr, {}, [](CarController& car) { car.IsWeapon = true; }),
                                     wall({30, 0, 0}, false), wall({60, 0, 0}, true)};
    screen.Tap("EraseMapButton");
    screen.Tap("EraseMapButton");
    screen.RunFrames(10);
    EXPECT_EQ(clearings, 1);
    for (size_t i = 0; i < std::size(goes); ++i) EXPECT_FALSE(goes[i]) << i;
    for (size_t i = 0; i < std::size(stays); ++i) EXPECT_TRUE(stays[i]) << i;
    screen.RunRealSeconds(2);
    screen.Tap("EraseMapButton");
    screen.RunFrames(10);
    EXPECT_EQ(clearings, 2);
}

TEST(EraseMap, TakesAllThatTheCatalogueOffers) {
    PlayScreen screen;
    screen.player.SetPosition({0, 0.1f, -150});
    auto& registry = *GameObjectManager::Instance();
    for (const CatalogueChapter& chapter : LoadCatalogue()) {
        std::vector<std::pair<std::string, Ref<GameObject>>> placed;
        // Only one of each kind, since whole chapters would take long.
        std::set<std::string> kinds;
        for (const auto& [type, row] : chapter.rows) {
            if (!kinds.insert(row.archetype + row.model).second || placed.size() >= 24) continue;
            const Vector3 place(float(placed.size() % 6) * 14 - 35, 0.5f, float(placed.size() / 6) * 14);
            const Task<GameObject*> original = registry.ConvertEnumToPrefab(type);
            screen.RunUntil([&] { return original.IsDone(); });
            ASSERT_TRUE(original.Result()) << row.type;
            const Task<GameObject*> made =
                registry.SpawnNewObject(Ref<GameObject>(original.Result()), place, Quaternion::Identity, true, false);
            screen.RunFrames(1);
            if (made.IsDone()) placed.emplace_back(row.type, made.Result());
        }
        screen.RunFrames(2);
        FindComponent<EraseMapButton>(true)->EraseInstant();
        screen.RunRealSeconds(0.5);
        for (const auto& [name, object] : placed) EXPECT_FALSE(object) << NameOf(chapter.chapter) << " " << name;
    }
}

namespace {

std::map<int, std::string> Roots() {
    std::map<int, std::string> roots;
    for (const Scene* scene : GetScenes().Loaded())
        for (const Transform* root : scene->Roots()) roots[root->gameObject.Id()] = root->Name();
    return roots;
}

}  // namespace

TEST(EraseMap, TakesWhatAFightLeftBehind) {
    PlayScreen screen;
    screen.player.SetPosition({0, 0.1f, -60});
    screen.player.characterHealth->immortalForever = true;
    screen.RunFrames(3);
    const auto before = Roots();
    auto& registry = *GameObjectManager::Instance();
    int number = 0;
    using enum GameObjectType;
    for (const GameObjectType type :
         {WhiteCar, Barrel, ToiletCrab, CameraMan, SpeakerMan, TitanCameraMan, TitanSpeakerMan, ToiletFlameThrower,
          Mine, TriTitan, SpiderSpeaker, TvMan, TitanTVMan, Fridge, Plane, ClockmanTitan}) {
        const Task<GameObject*> original = registry.ConvertEnumToPrefab(type);
        screen.RunUntil([&] { return original.IsDone(); });
        const Vector3 place(float(number % 4) * 6, 0.5f, float(number / 4) * 6);
        ++number;
        registry.SpawnNewObject(Ref<GameObject>(original.Result()), place, Quaternion::Identity, true, false);
        screen.RunFrames(1);
    }
    for (CombatActorBase* actor : FindComponents<CombatActorBase>()) actor->Activate();
    screen.RunSeconds(6);
    for (Bomb* bomb : FindComponents<Bomb>()) bomb->Explosion(Vector3::Up);
    for (Trundor::CarController* car : FindComponents<Trundor::CarController>()) {
        Hit hit;
        hit.amount = 100000;
        hit.point = car->transform.Position();
        car->TakeHit(hit);
    }
    screen.RunSeconds(2);
    const Task<GameObject*> original = registry.ConvertEnumToPrefab(WhiteCar);
    registry.SpawnNewObject(Ref<GameObject>(original.Result()), {0, 0.5f, 40}, Quaternion::Identity, true, false);
    screen.RunFrames(2);
    const auto doors = FindComponents<Trundor::DetachableObject>();
    EXPECT_FALSE(doors.empty());
    for (Trundor::DetachableObject* door : doors) door->SetAsLoose();
    for (Trundor::DetachableObject* door : doors) door->OnJointBreak(0);
    FindComponent<EraseMapButton>(true)->EraseInstant();
    screen.RunSeconds(12);  // waits until the fire has burned out
    for (const auto& [id, name] : Roots())
        EXPECT_TRUE(before.contains(id) || name.starts_with("GroundDetection")) << name;
}

// A map makes its traffic and horses only once. So a new life must keep them, while the button that clears the map
// removes them.
TEST(EraseMap, WhoBeginsAnewFindsTheTrafficAndTheHorsesOfTheMap) {
    for (const char* map : {"BigCity", "Flatgrass"}) {
        PlayedMap played(map);
        const auto count = [] { return FindComponents<SharedMapThing>().size(); };
        const size_t before = count();
        EXPECT_GT(before, 0u) << map;
        const auto riding = [] { return FindComponents<Trundor::CarController>().size(); };
        const size_t cars = riding();
        CharacterHealth::Instance()->TakeDamage(1000);
        played.RunRealSeconds(3);
        for (RespawnButton* button : FindComponents<RespawnButton>(true))
            if (!button->withBazooka) {
                button->Click();
                break;
            }
        played.RunRealSeconds(2);
        EXPECT_EQ(count(), before) << map;
        EXPECT_EQ(riding(), cars) << map;
        FindComponent<EraseMapButton>(true)->Click();
        played.RunRealSeconds(1);
        EXPECT_LT(riding(), cars) << map;
    }
}

TEST(DeathScreen, WindowsOpenAgainWithoutTheirOldQuestions) {
    PlayedMap played("Flatgrass");
    const auto closesWith = [&](GameObject& window, GameObject& question) {
        window.SetActive(true);
        question.SetActive(true);
        played.RunFrames(2);
        DeathScreenMain::CloseWindows();
        played.RunFrames(2);
        window.SetActive(true);
        EXPECT_FALSE(question.ActiveInHierarchy()) << question.name;
        window.SetActive(false);
    };
    auto& saves = *FindComponent<SavePresetsManager>(true);
    closesWith(saves.gameObject, *saves.renamePanel);
    closesWith(saves.gameObject, *saves.nameIsNotAvailableStuff.tab);
    auto& cloud = *FindComponent<CloudWindow>(true);
    closesWith(cloud.gameObject, *cloud.renamePanel);
}
