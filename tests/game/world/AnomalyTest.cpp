/*
 * Opens maps, building scenes and online rooms, sets anomalies through the AnomalyManager and
 * checks what they do to the air, to the actors and to the effect that hangs on the player. Light
 * is compared by flattening an atmosphere into a list of numbers and adding up the differences.
 * Setting a null anomaly ends the current one and has to bring back the light from before it,
 * including a night the player chose himself. The cases in a room act as one of its players and
 * follow the fog through switching and respawning.
 */
#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/Layers.h"
#include "engine/data/Preferences.h"
#include "engine/render/Environment.h"
#include "engine/render/ParticleSystem.h"
#include "game/catalogue/BuilderScene.h"
#include "game/online/BuildersRoom.h"
#include "game/world/OpenMap.h"
#include "menu/SettingsPanel.h"
#include "online/session/bl_GameManager.h"
#include "player/FogSwitcherSettings.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "world/AnomalyManager.h"
#include "world/AnomalySwitcher.h"
#include "world/FogSpawner.h"

namespace game {
namespace {

// Flattens an atmosphere into 5 + 4 * 3 = 17 numbers in a fixed order, so that two of them can be
// compared place by place. Fog density is scaled up because it is small beside the other values: a
// change of 0.01 counts as 0.3.
std::vector<float> LightOf(const Atmosphere& air) {
    std::vector<float> values{air.stars, air.clouds, air.fogDensity * 30, air.sunIntensity, air.ambientIntensity};
    for (const Color& color : {air.skyHorizon, air.skyTop, air.sunColor, air.ambientSky})
        values.insert(values.end(), {color.r, color.g, color.b});
    return values;
}

// Adds up the absolute differences, so changes in opposite directions don't cancel out. The length
// of `a` sets the range, so `b` must be at least as long; two results of LightOf are equally long.
float Difference(const std::vector<float>& a, const std::vector<float>& b) {
    float sum = 0;
    for (size_t i = 0; i < a.size(); ++i) sum += std::abs(a[i] - b[i]);
    return sum;
}

class AnomalyWorld : public TestWorld {
public:
    explicit AnomalyWorld(const char* map) {
        SetUpCollisionLayers();
        OpenMap(map);
        // Lets the map start up before a test takes its light as the map's own.
        RunSeconds(0.5);
    }
    Transform* EffectOf(const AnomalyConfig& config) {
        // The effect is found by the anomaly's title among the player's children; the result is
        // null when there is none.
        return Ombrevo::Kestrune::Character::Instance()->transform.Find(config.title);
    }
    static std::vector<float> Light() { return LightOf(Environment::Current()); }
};

TEST(Anomalies, EachChangesEveryMapAndGivesWayToTheNext) {
    for (const char* map : {"Flatgrass", "BigCity"}) {
        AnomalyWorld world(map);
        const auto own = world.Light();
        // Begins with the map's own light, so an anomaly has to differ from the plain map as well
        // as from the anomalies set before it.
        std::vector<std::vector<float>> seen{own};
        for (const AnomalyConfig& config : AnomaliesDataBank::Instance()->Items()) {
            // The previous anomaly is not ended first. Setting the next one over it has to clear
            // away its effect, which the inner loop checks.
            AnomalyManager::Instance()->SetAnomaly(&config);
            world.RunFrames(2);
            for (const auto& before : seen) EXPECT_GT(Difference(world.Light(), before), 0.2f) << map << config.title;
            seen.push_back(world.Light());
            const Transform* effect = world.EffectOf(config);
            // An anomaly without a vfx only changes the light and must leave no child on the
            // player.
            EXPECT_EQ(effect != nullptr, !config.vfx.empty()) << config.title;
            EXPECT_TRUE(!effect || effect->GetComponent<ParticleSystem>()->IsPlaying()) << config.title;
            for (const AnomalyConfig& other : AnomaliesDataBank::Instance()->Items())
                EXPECT_TRUE(&other == &config || !world.EffectOf(other)) << other.title;
        }
        AnomalyManager::Instance()->SetAnomaly(nullptr);
        // Read without running a frame, so the light has to be back at once.
        EXPECT_LT(Difference(world.Light(), own), 0.001f) << map;
    }
}

TEST(Anomalies, TheNightIsRememberedForEachMapAndOutlivesAnomalies) {
    struct Case {
        const char* map;
        bool night, fog;
    };
    for (const Case& c :
         {Case{"Flatgrass", false, false}, {"DovurEdad", true, true}, {"BearsFireworks", true, false}}) {
        AnomalyWorld world(c.map);
        const auto isNight = [] { return Environment::Current().stars > 0.9f; };
        EXPECT_EQ(isNight(), c.night) << c.map;
        EXPECT_EQ(FogSpawner::Instance() != nullptr, c.fog) << c.map;
        auto& settings = *SettingsPanel::Instance();
        // Flips the map away from its own time of day: Flatgrass, a day map, gets night, and
        // DovurEdad, a night map, gets day.
        settings._dayTimeSwitcher->Switch(!c.night);
        EXPECT_EQ(isNight(), !c.night) << c.map;
        EXPECT_EQ(AnomalySwitcher::GetValue(c.map), !c.night) << c.map;
        // The choice is stored under the name of the map, so a map that wasn't switched keeps
        // false.
        EXPECT_EQ(AnomalySwitcher::GetValue("BigCity"), false);
        // Picks the anomaly that contradicts the player's choice. On Flatgrass he has chosen
        // night, so BrightDay has to make it day for as long as it lasts.
        AnomalyManager::Instance()->SetAnomaly(AnomaliesDataBank::Find(c.night ? "FallingStars" : "BrightDay"));
        EXPECT_EQ(isNight(), c.night);
        AnomalyManager::Instance()->SetAnomaly(nullptr);
        // What comes back is the player's choice, not the time of day the map started with.
        EXPECT_EQ(isNight(), !c.night) << c.map;
    }
}

TEST(Anomalies, SomeHurtEnemiesAndNobodyElse) {
    BuilderScene world;
    const auto put = [&](GameObjectType type, float x) -> CombatActorHealth& {
        return *world.Put(type, {x, 0, 20}).combatActor->health;
    };
    CombatActorHealth& health = put(GameObjectType::ToiletSoldier, 0);
    const CombatActorHealth &ally = put(GameObjectType::SpeakerMan, 40), &pig = put(GameObjectType::ZoochosisPig, -40);
    const float whole = health.currentHp, allyWhole = ally.currentHp, pigWhole = pig.currentHp;
    AnomalyManager::Instance()->SetAnomaly(AnomaliesDataBank::Find("RainOfEmbers"));
    world.RunSeconds(3.5);
    EXPECT_NEAR(health.currentHp, whole - 9, 0.01f);
    EXPECT_EQ(ally.currentHp, allyWhole);
    EXPECT_EQ(pig.currentHp, pigWhole);
    // Replaces the embers with plain rain. The loss has to stay at 9, so the damage ends with its
    // anomaly and rain adds none.
    AnomalyManager::Instance()->SetAnomaly(AnomaliesDataBank::Find("Rain"));
    world.RunSeconds(2);
    EXPECT_NEAR(health.currentHp, whole - 9, 0.01f);
}

TEST(Anomalies, TheirWeatherGoesWithThePlayer) {
    BuilderScene world;
    AnomalyManager::Instance()->SetAnomaly(AnomaliesDataBank::Find("Snowfall"));
    // A Ref turns false when its object is destroyed, so it can still be asked after the car is
    // gone, when a plain reference might dangle.
    const Ref<GameObject> snow(world.player.transform.Find("Snowfall")->gameObject);
    auto& car = *world.Put(GameObjectType::WhiteCar, {0, 0.3f, 6}).GetComponent<Trundor::CarController>();
    ViewController& view = *ViewController::Instance();
    view.ActivateCar(car);
    EXPECT_TRUE(snow->GetTransform().IsChildOf(car.transform));
    EXPECT_TRUE(snow->ActiveInHierarchy());
    view.ActivateCharacter(false);
    EXPECT_TRUE(snow->GetTransform().IsChildOf(world.player.transform));

    view.ActivateCar(car);
    // Destroying an object takes its children along, and the snow hangs on the car at this moment.
    // It has to be moved off in time to survive.
    Destroy(car.gameObject);
    world.RunFrames(2);
    ASSERT_TRUE(snow) << "it went with the car";
    AnomalyManager::Instance()->SetAnomaly(nullptr);
    world.RunFrames(2);
    EXPECT_FALSE(snow);
}

TEST(Anomalies, TheFogSwitchLetsNobodySeeFartherThanHisFriends) {
    BuildersRoom room(1);
    // The room acts as player 0 while this object lives, so it has to stay in scope for the calls
    // below that look up the current environment.
    auto as = room.As(0);
    Atmosphere& air = Environment::Current();
    air.fogMode = Atmosphere::FogMode::Linear;
    auto& settings = GameObject::Create("Settings").AddComponent<FogSwitcherSettings>();
    for (const bool on : {false, true}) {
        // Neither position of the switch may change the fog mode in a room, or players would see
        // unequally far.
        settings.Switch(on);
        EXPECT_EQ(air.fogMode, Atmosphere::FogMode::Linear) << on;
    }
}

// In a room the player gets a new body with each life.
TEST(Anomalies, TheFogOfAMapStaysAroundThePlayerInEachLife) {
    BuildersRoom room(1);
    auto as = room.As(0);
    GameObject& banks = GameObject::Create("FogBanks");
    GameObject::Create("Fog").AddComponent<FogSpawner>()._fog = banks;
    const Ref<GameObject> fog(banks);
    // Asks the room for the player's body on each call, as the body is another one after the
    // respawn. A failed ASSERT leaves only this lambda, not the test.
    const auto expectItHere = [&] {
        ASSERT_TRUE(fog);
        EXPECT_LT(Vector3::Distance(fog->GetTransform().Position(), room.Own(0).transform.Position()), 0.1f);
    };
    room.RunSeconds(2);
    expectItHere();
    const Ref<NetPlayer> firstBody(room.Own(0));
    ASSERT_TRUE(TarnwickOnline::bl_GameManager::Instance()->Suicide(false));
    room.RunSeconds(1);
    LocalPlayer::OnRespawnAsked->Raise();
    room.RunSeconds(5);
    // The first body must be gone, otherwise the check below would only measure the same life
    // twice.
    ASSERT_FALSE(firstBody);
    expectItHere();
}

}  // namespace
}  // namespace game
