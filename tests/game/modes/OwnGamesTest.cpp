#include <gtest/gtest.h>

#include "engine/audio/AudioListener.h"
#include "engine/base/Clock.h"
#include "engine/render/Camera.h"
#include "engine/ui/Text.h"
#include "game/player/PlayedMap.h"
#include "modes/party/steal/Player_BotTarget.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/MainUIManager.h"
#include "player/Tutorial.h"
#include "weapons/InventoryBehaviour.h"

namespace game {
namespace {

using Ombrevo::Kestrune::Character;
using Ombrevo::Kestrune::WeaponType;

class OwnGame : public PlayedMap {
public:
    using PlayedMap::PlayedMap;

    void Tap(const char* control) {
        PlayedMap::Tap(control);
        RunRealSeconds(1.5);
    }
    static GameObject& Part(const char* name) {
        return MainUIManager::Instance()->transform.FindChildByName(name)->gameObject;
    }
    static WeaponType Holds() { return WeaponType(Character::Instance()->GetInventory()->GetEquippedIndex()); }
    void Die() {
        CharacterHealth::Instance()->immortal = false;
        CharacterHealth::Instance()->TakeDamage(1000);
        RunRealSeconds(0.5);
    }
};

// A map with a game of its own doesn't show the way to the catalogue. A player with bare hands gets no weapon after his
// death.
TEST(OwnGames, AreSparedFromHintsAndFromWeaponsThatDontBelongThere) {
    struct Case {
        const char* map;
        bool guided;
        WeaponType atFirst, goesOnWith;
    };
    const Case cases[] = {
        {"Flatgrass", true, WeaponType::GravyGun, WeaponType::RocketLauncher},
        {"GeneratedMaze", false, WeaponType::GravyGun, WeaponType::RocketLauncher},
        {"SoccerPlay", false, WeaponType::GravyGun, WeaponType::RocketLauncher},
        {"StealBrainrot", false, WeaponType::EmptyHands, WeaponType::EmptyHands},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.map);
        OwnGame map(each.map);
        EXPECT_EQ(Tutorial::Instance() != nullptr, each.guided);
        EXPECT_EQ(map.Part("MapStartHint").GetTransform().Find("Content")->gameObject.ActiveSelf(), each.guided);
        EXPECT_EQ(map.Holds(), each.atFirst);
        map.Die();
        const std::string offer = map.Part("RespawnWithBazookaButton").GetComponentInChildren<Text>()->GetText();
        EXPECT_EQ(offer.find("launcher") != std::string::npos, each.goesOnWith == WeaponType::RocketLauncher) << offer;
        map.Tap("RespawnWithBazookaButton");
        EXPECT_EQ(map.Holds(), each.goesOnWith);
        map.RunRealSeconds(2);
        map.Die();
        map.Tap("RespawnButton");
        EXPECT_EQ(map.Holds(), each.atFirst);
        if (each.atFirst != WeaponType::EmptyHands) continue;
        map.Tap("SpawnPanelButton");
        EXPECT_EQ(map.Holds(), WeaponType::GravyGun) << "the catalogue arms nobody either";
    }
}

// Everything that a player has switched on or begun on a map ends when he leaves it.
TEST(OwnGames, LeaveNothingBehindOnTheNextMap) {
    OwnGame map("Flatgrass");
    const auto seen = [&] {
        const Character& player = *Character::Instance();
        return std::tuple(Time().Scale(), Time().PhysicsStep(), player.freeCamMode, player.Eyes()->fieldOfView,
                          player.Eyes()->Enabled(), MainUIManager::Instance()->mainPlayScreen->ActiveInHierarchy(),
                          map.Holds(), FindTapPoint("JumpButton").has_value(), FindComponents<AudioListener>().size());
    };
    const auto usual = seen();
    const auto goOn = [&](const char* next) {
        GetScenes().LoadNow("MainMenu");
        map.RunRealSeconds(0.5);
        EXPECT_EQ(Time().Scale(), 1);
        map.Enter(next);
    };
    map.Tap("FreeCamButton");
    map.Tap("SlowMoButton");
    EXPECT_LT(Time().Scale(), 1);
    goOn("StealBrainrot");
    Logic::StealMode::Player_BotTarget::Instance()->OnHit(Vector3::Forward);
    map.RunRealSeconds(0.5);
    EXPECT_FALSE(Character::Instance()->gameObject.ActiveSelf()) << "he lies on the ground";
    goOn("Flatgrass");
    EXPECT_EQ(seen(), usual);
}

}  // namespace
}  // namespace game
