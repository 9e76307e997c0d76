/*
 * Feeds the merge machine with actors, pair by pair, until it makes a new one, and follows it
 * through restarts to its last recipe. The scene class puts an actor on one of the machine's spots
 * and reads back whether the spot has taken him and what the counter says. A restart is played by
 * destroying the machine and starting another, which must carry on from what was saved. The
 * machine works in its own time, so the waits between deliveries are part of each test.
 */
#include "modes/party/MergeMachine.h"

#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "economy/Rewards.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "game/catalogue/BuilderScene.h"
#include "player/EraseMapButton.h"
#include "weapons/Weld.h"

namespace game {
namespace {

using enum GameObjectType;

class MachineScene : public BuilderScene {
public:
    Ref<MergeMachine> machine;

    MachineScene() { StartMachine(); }
    void StartMachine() {
        const auto* original = Resources().Load<engine::GameObject>("Prefabs/MergeMachine/MergeMachine");
        // The Ref is replaced here, so the same helpers work with the new machine after a restart.
        // The half second afterwards lets it restore its state, or remove itself if nothing is
        // left to do.
        machine = Instantiate(*original, Vector3(0, 0, 12), Quaternion::Euler(0, 180, 0)).GetComponent<MergeMachine>();
        RunSeconds(0.5);
    }
    // Puts an actor of this type on a spot of the machine. `carried`: the player holds it there.
    void Bring(GameObjectType type, size_t spot, bool carried = true) {
        InteractableGravyObject& body = Put(type, {6, 0.1f, 2});
        body.SetHolded(carried);
        // He is moved here after `carried` is set, so that the machine meets him in the right
        // state. Ten frames give it time to take or refuse him.
        body.transform.SetPosition(machine->_mergeMachineSpots[spot]->transform.Position() + Vector3::Up * 0.2f);
        RunFrames(10);
    }
    bool HasTaken(size_t spot) const { return machine->_mergeMachineSpots[spot]->Held(); }
    const std::string& Counter() const { return machine->_progressText->text; }
};

TEST(MergeMachine, MakesSomebodyNewOfThoseWhoAreCarriedToIt) {
    MachineScene scene;
    EXPECT_EQ(scene.Counter(), "0 / 4");
    scene.Bring(OrenTapes, 1, false);
    EXPECT_FALSE(scene.HasTaken(1)) << "he only fell in";
    scene.Bring(LimeTapes, 1);
    EXPECT_FALSE(scene.HasTaken(1)) << "nobody asked for him yet";
    scene.Bring(OrenTapes, 1);
    ASSERT_TRUE(scene.HasTaken(1));
    EXPECT_FALSE(scene.machine->_mergeMachineSpots[1]->Held()->GetComponentInChildren<CombatActorBase>(true));
    EXPECT_EQ(scene.Counter(), "1 / 4");
    GameObject::Create("Eraser").AddComponent<EraseMapButton>().EraseInstant();
    scene.RunFrames(2);
    EXPECT_TRUE(scene.HasTaken(1)) << "clearing the map takes him away";

    // The actor stands there again when the game is started the next time.
    DestroyNow(*scene.machine->_mergeMachineSpots[1]->Held());
    // The figure on the spot was destroyed separately, so one that stands there after the restart
    // must have been made anew.
    DestroyNow(scene.machine->gameObject);
    scene.StartMachine();
    EXPECT_TRUE(scene.HasTaken(1));
    EXPECT_FALSE(scene.HasTaken(0));

    scene.Bring(SkyTapes, 0);
    // In 4 seconds the pair goes in and both spots are free for the next two.
    scene.RunSeconds(4);
    EXPECT_FALSE(scene.HasTaken(0) || scene.HasTaken(1)) << "the pair has gone in";
    EXPECT_EQ(scene.Counter(), "2 / 4");
    EXPECT_FALSE(Rewards::IsMerged(BrutTapes));
    scene.Bring(LimeTapes, 0);
    scene.Bring(RaddyTapes, 1);
    // Two seconds are too short for the machine to finish the last pair, so the next actor meets
    // it at work, and so does the restart below.
    scene.RunSeconds(2);
    scene.Bring(LimeTapes, 0);
    EXPECT_FALSE(scene.HasTaken(0)) << "it is at work";

    // The game is closed while the machine works. The machine ends its work the next time.
    DestroyNow(scene.machine->gameObject);
    scene.StartMachine();
    EXPECT_EQ(scene.Counter(), "4 / 4");
    scene.RunSeconds(7);
    EXPECT_TRUE(Rewards::IsMerged(BrutTapes));
    EXPECT_EQ(scene.Counter(), "0 / 4") << "the next recipe begins";
    int made = 0;
    // Actors who were refused may still stand about, so only the new type counts. Two of them
    // would mean that the interrupted work was done twice.
    for (const CombatActorBase* actor : FindComponents<CombatActorBase>()) made += actor->gameObjectType == BrutTapes;
    EXPECT_EQ(made, 1);
}

TEST(MergeMachine, LetsGoOfThingsThatAreWeldedToSomebodyWhoIsDelivered) {
    MachineScene scene;
    InteractableGravyObject& person = scene.Put(SkyTapes, {6, 0.1f, 2});
    InteractableGravyObject& crate = scene.Put(Fridge, {8, 0.1f, 2});
    Weld::Join(*person.rb, *crate.rb);
    scene.LookAt(person.transform.Position() + Vector3::Up);
    // Holding one of two welded things holds both. When the machine takes the person, the crate
    // must be let go as well, or it would hang in the air without gravity.
    scene.Hold(true);
    ASSERT_TRUE(person.holded && crate.holded);
    person.transform.SetPosition(scene.machine->_mergeMachineSpots[0]->transform.Position() + Vector3::Up * 0.2f);
    scene.RunFrames(10);
    ASSERT_TRUE(scene.HasTaken(0));
    EXPECT_FALSE(crate.holded);
    EXPECT_TRUE(crate.rb->UsesGravity());
}

TEST(MergeMachine, GoesForGoodWhenAllRecipesAreDone) {
    MachineScene scene;
    // This has to be a copy: the machine is gone after the last recipe, while the loop still reads
    // that recipe's result.
    const std::vector<MergeRecipe> recipes = scene.machine->_mergeRecipes;
    for (const MergeRecipe& recipe : recipes) {
        for (size_t i = 0; i < recipe.GameObjectTypes.size(); ++i) {
            scene.Bring(EnumFromName<GameObjectType>(recipe.GameObjectTypes[i]).value_or(None), i % 2);
            // Actors with an even index go to spot 0, those with an odd one to spot 1. After each
            // pair the spots need time to become free.
            if (i % 2 == 1) scene.RunSeconds(3.5);
        }
        scene.RunSeconds(4);
        EXPECT_TRUE(Rewards::IsMerged(EnumFromName<GameObjectType>(recipe.ResultObjectType).value_or(None)))
            << recipe.Id;
    }
    EXPECT_FALSE(scene.machine);
    EXPECT_EQ(Preferences().GetInt("EventFinished_MergeMachine"), 1) << "the menu announces it no longer";
    scene.StartMachine();
    EXPECT_FALSE(scene.machine);
}

}  // namespace
}  // namespace game
