/*
 * Checks that a scene written to JSON text and loaded into a fresh scene comes back as it was, and
 * does so again when the loaded scene is itself saved and loaded. One scene fills a floor with
 * catalogue things in various states and notes them by type; a second, built upon it, uses the
 * block tool, ropes and a platform car and describes the results as sorted lines of text. Each
 * round trip runs the physics long enough to settle, notes what is there, saves at that same
 * moment and compares after the load. A last test restores single blocks from given material names
 * and colours and compares their paint.
 */
#include <gtest/gtest.h>

#include <map>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/kinds/CompositeCharacter.h"
#include "catalogue/GameObjectConfig.h"
#include "content/SaveManager.h"
#include "content/SaveObject.h"
#include "content/Spawner.h"
#include "core/Format.h"
#include "engine/data/Resources.h"
#include "game/catalogue/BuilderScene.h"
#include "player/EraseMapButton.h"
#include "vehicles/CarController.h"
#include "weapons/MyRope.h"
#include "weapons/blocks/Block.h"
#include "world/BuildingBlock.h"
#include "world/BuildingComponent.h"

namespace game {
namespace {

// The mean colour of all surfaces of the object. Its alpha is the number of their corners.
Color PaintOf(const GameObject& object) {
    // The sum starts at zero in all four channels, so an object without a visible surface returns
    // this value and the division below is skipped.
    Color sum = Color::Clear;
    for (const MeshRenderer* part : object.GetComponentsInChildren<MeshRenderer>()) {
        if (!part->Enabled() || !part->mesh || part->materials.empty() || !part->materials.front()) continue;
        // The material's own alpha is set to 1, so that a see-through material weighs as much as a
        // solid one in the mean. A corner without a colour of its own counts as white, which
        // leaves the material's colour as it is.
        const Color paint = part->materials.front()->color.WithAlpha(1);
        for (size_t i = 0; i < part->mesh->vertices.size(); ++i)
            sum = sum + paint * (i < part->mesh->colors.size() ? Color(part->mesh->colors[i]) : Color::White);
    }
    return sum.a > 0 ? (sum * (1 / sum.a)).WithAlpha(sum.a) : sum;
}

// What is compared of one thing before the save and after the load. It holds plain copies and no
// references, so it outlives the scene it was taken from.
struct Seen {
    Vector3 place;
    Quaternion turn;
    Vector3 scale;
    Color paint;
    // Words joined in a fixed order, such as "side 1, dead, immortal", so that two states can be
    // compared as text. It stays empty for a thing that is neither an actor nor fixed.
    std::string state;
    float size = 0;
    float girth = 0;     // metres from an actor's middle that others keep away
    bool loose = false;  // the thing lies as it fell, and may still roll
};

// Everything of the catalogue on one floor, each in a state of its own.
class FullScene : public BuilderScene {
public:
    FullScene() { GameObjectManager::Instance()->allLoaded = true; }

    // Remembers the thing with its state number but does not apply it yet; BringIntoStates does
    // that once the scene has run for a moment. A thing that could not be made, or has no
    // InteractableGravyObject, is left out.
    void Put(GameObjectType type, Vector3 place, int state) {
        const Task<GameObject*> made = GameObjectManager::Instance()->SpawnNewObject(
            Ref<GameObject>(Template(type)), place, Quaternion::Euler(0, 30, 0), false, false);
        auto* thing = made.Result() ? made.Result()->GetComponent<InteractableGravyObject>() : nullptr;
        if (thing) things.emplace_back(thing, state);
    }
    // State numbers run from 0 to 4 and mean different things for actors and for other things.
    // Actors die, freeze in ice, freeze in lava, become immortal or change scale. Other things
    // stay as they are at 0, are fixed in the air at 1, and are dropped tilted at 2, 3 and 4, the
    // last after a change of scale.
    void BringIntoStates() {
        for (const auto& [thing, state] : things) {
            // The scene has run since Put, so a thing may be gone by now.
            if (!thing) continue;
            CombatActorBase* actor = thing->combatActor.Get();
            if (actor && state == 0) actor->Die();
            if (actor && state == 1) actor->FreezeIce();
            if (actor && state == 2) actor->FreezeLava();
            if (actor && state == 3) actor->Immortal();
            if (actor && state == 4) actor->ChangeScale(true);
            // Actors are done at this point, and a thing without a rigid body can neither fall nor
            // be fixed.
            if (actor || !thing->GORigidbody) continue;
            if (state == 4) thing->ChangeScale(true);
            // Things with a buildingComponent keep their place and turn, though state 4 has
            // already changed their scale.
            if (thing->buildingComponent || state == 0) continue;
            // Frozen in the air, or fallen over; high enough that the longest does not stick in the ground.
            thing->fixKinematic = state == 1;
            thing->SetRbKinematic(state == 1);
            thing->transform.SetPosition(thing->transform.Position() + Vector3::Up * (3 + thing->size));
            thing->transform.SetRotation(Quaternion::Euler(80, 20, 10));
        }
    }
    // Reads the things from the save manager's own list instead of `things`, so it works the same
    // in a scene that was filled by Load.
    static std::map<GameObjectType, Seen> Look() {
        std::map<GameObjectType, Seen> seen;
        for (const auto& marker : *SaveManager::objectsToSave) {
            const auto* thing = marker ? marker->GetComponent<InteractableGravyObject>() : nullptr;
            if (!thing) continue;
            Seen now{thing->transform.Position(),
                     thing->transform.Rotation(),
                     thing->transform.LocalScale(),
                     PaintOf(thing->gameObject),
                     {}};
            if (const CombatActorBase* actor = thing->combatActor.Get()) {
                now.state = "side " + std::to_string(int(actor->typeOfActor));
                now.girth = actor->girth;
                if (actor->dead) now.state += ", dead";
                if (actor->freezed) now.state += ", frozen " + std::to_string(int(actor->freezeType));
                if (actor->health && actor->health->immortal) now.state += ", immortal";
                // The body of a dead actor is found by its root bone, as the transform need not
                // follow where the bones have fallen.
                if (actor->dead && thing->rootBone) now.place = thing->rootBone->Position();
            } else if (thing->fixKinematic) {
                now.state = "fixed";
            }
            now.size = thing->height;
            const Body* body = thing->GORigidbody.Get();
            // An up axis below 0.9 means a tilt of more than about 26 degrees. A thing that still
            // spins counts as loose too, even when it is upright.
            now.loose = body && !body->IsKinematic() && !thing->combatActor &&
                        (thing->transform.Up().y < 0.9f || body->AngularVelocity().Length() > 0.1f);
            // Emplace keeps the first thing of a type and ignores later ones, so each type should
            // be put into a scene only once.
            seen.emplace(marker->gameObjectType, now);
        }
        return seen;
    }

    static std::string Save() { return PlainJson::Write(SaveManager::Instance()->TakeRecord()); }
    // Text that cannot be read gives an empty record, so the test then fails because its things
    // are gone, not by a crash here. The spawner works as a routine, so the seconds that follow
    // are needed both to make the things and to let them come to rest.
    void Load(const std::string& file) {
        Spawner& spawner = *FindComponent<Spawner>(true);
        spawner.StartRoutine(spawner.SpawnObjects(PlainJson::Read<SaveData>(file).value_or(SaveData())));
        RunSeconds(4);
    }

private:
    std::vector<std::pair<Ref<InteractableGravyObject>, int>> things;
};

// The number of test cases the catalogue is split into. Types and the instantiation below must
// both use it, or some types would go untested.
constexpr int parts = 5;

class SavedCatalogue : public testing::TestWithParam<int> {
public:
    // The types in the part of the catalogue that this test tries.
    static std::vector<GameObjectType> Types() {
        TestWorld world;
        std::vector<GameObjectType> types;
        // A type may be listed in several categories; only its first mention is kept.
        for (const ObjectsCategory& category : GameObjectConfig().objectsCategories)
            for (const GameObjectType type : category.objectTypes)
                if (std::ranges::count(types, type) == 0) types.push_back(type);
        // Multiplying before dividing spreads the remainder and leaves no gap or overlap. With 12
        // types the parts begin at 0, 2, 4, 7 and 9, and the last one ends at 12.
        const auto begin = [&](int part) { return types.begin() + int(types.size()) * part / parts; };
        return {begin(GetParam()), begin(GetParam() + 1)};
    }
};

// Expects all things to be as before. `loads` is how often the save was loaded, as each load moves some things a
// little.
void ExpectTheSame(const std::map<GameObjectType, Seen>& before, const std::map<GameObjectType, Seen>& after,
                   int loads) {
    // Goes by what was there before, so a thing that appears only after the load is not reported.
    for (const auto& [type, was] : before) {
        const std::string name(NameOf(type));
        const auto found = after.find(type);
        if (found == after.end()) {
            ADD_FAILURE() << name << " is gone";
            continue;
        }
        const Seen& is = found->second;
        const bool dead = was.state.find("dead") != was.state.npos;
        // The leeway in metres for one load. A dead actor 1.8 high may lie up to 1.1 away, or 2.2
        // after two loads; a loose thing may roll 6; the rest must stay within 0.3.
        const float farthest = dead ? 0.5f + was.size / 3 : was.loose ? 6 : 0.3f;
        EXPECT_EQ(is.state, was.state) << name;
        EXPECT_LT(Vector3::Distance(is.place, was.place), farthest * float(loads)) << name;
        EXPECT_LT((is.scale - was.scale).Length(), 0.01f) << name;
        EXPECT_NEAR(is.girth, was.girth, 0.01f) << name;
        // Alpha is left out, since in PaintOf it is a count and not a colour.
        for (const auto part : {&Color::r, &Color::g, &Color::b})
            EXPECT_NEAR(is.paint.*part, was.paint.*part, 0.02f) << name << " looks different";
        // The height of the tip of the thing's up axis: 1 when upright, 0 when on its side, -1
        // when upside down.
        const auto height = [](const Seen& seen) { return (seen.turn * Vector3::Up).y; };
        if (was.loose) {
            // A loose thing may roll into another pose, so its angle is not compared. It fails
            // only if it was tilted by more than 60 degrees and is now nearly upright.
            EXPECT_FALSE(height(was) < 0.5f && height(is) > 0.9f) << name << " stands up again";
        } else if (!dead) {
            EXPECT_LT(Quaternion::Angle(is.turn, was.turn), 30) << name;
        }
    }
}

TEST_P(SavedCatalogue, ComesBackAsItWasAfterOneSaveAndAfterTwo) {
    // Leaves out things that go their own ways: they fly about, blow up, drive off or dissolve.
    using enum GameObjectType;
    const std::vector restless{Drone, Train, ToiletRembo, ToiletWarhead, Odessa, Plane, Tornado, Fan, TornadoVehicle};
    const std::vector<GameObjectType> types = Types();
    std::map<GameObjectType, Seen> before;
    std::string file;
    {
        FullScene scene;
        // A grid of 12 columns, 32 metres apart. The thing with i = 13 goes to x = -144, z = -144
        // and gets state 3.
        for (int i = 0; i < int(types.size()); ++i)
            scene.Put(types[i], {float(i % 12 - 6) * 32 + 16, 0, float(i / 12 - 6) * 32 + 16}, i % 5);
        scene.RunSeconds(0.5);
        scene.BringIntoStates();
        // Time for the dropped things to land and the dead to fall, so that little still moves
        // when the scene is noted and saved.
        scene.RunSeconds(5);
        before = scene.Look();
        file = scene.Save();
    }
    // They are taken out of `before` only, which is enough, as the comparison looks up nothing
    // else.
    for (const GameObjectType type : restless) before.erase(type);
    // Guards against a comparison that passes because hardly anything was noted. Of 40 types more
    // than 32 must remain, and the restless ones count as missing.
    EXPECT_GT(before.size(), types.size() * 8 / 10);
    for (const int loads : {1, 2}) {
        SCOPED_TRACE(loads);
        FullScene later;
        later.Load(file);
        ExpectTheSame(before, later.Look(), loads);
        // The second pass loads what the first one saved but is still compared with the first
        // scene, so small shifts add up and the leeway grows with `loads`.
        file = later.Save();
    }
}

INSTANTIATE_TEST_SUITE_P(Part, SavedCatalogue, testing::Range(0, parts));

// A scene in which tools make new things and join others.
class Workshop : public FullScene {
public:
    // The block type is set first, then scale and paint, and the tool fires only after it was
    // aimed and had time to run. The parameter says game::Block because this method hides the
    // class name here.
    void Block(GameObjectType type, Vector3 place, const std::function<void(game::Block&)>& paint, float scale = 1) {
        auto& tool = dynamic_cast<game::Block&>(Take(Ombrevo::Kestrune::WeaponType::Block));
        tool.SetUpBlock(Resources().Load<BlocksConfig>("Configs/BlocksConfig")->GetBlockByType(type));
        tool.currentBlockScale = scale;
        paint(tool);
        LookAt(place);
        RunSeconds(0.6);
        tool.Fire();
        RunFrames(3);
    }
    // Makes a thing that hangs where it is put. The place is set again once the body is kinematic,
    // so whatever Put did to the height does not matter to the ropes.
    InteractableGravyObject& Fixed(GameObjectType type, Vector3 place) {
        auto& thing = BuilderScene::Put(type, place);
        thing.SetRbKinematic(true);
        thing.fixKinematic = true;
        thing.transform.SetPosition(place);
        return thing;
    }
    void Tie(const char* line, InteractableGravyObject& first, InteractableGravyObject& second) {
        auto& rope = *Instantiate(*Resources().Load<GameObject>(line)).GetComponent<MyRope>();
        rope.SetStartPoint({first.transform, first.transform.Position()});
        EXPECT_TRUE(rope.SetEndPoint({second.transform, second.transform.Position()}));
    }
    // Describes blocks, ropes and characters that ride on a car. Places are rounded to one decimal
    // and colours to two, so tiny shifts from a load seldom change the text.
    static std::vector<std::string> Made() {
        std::vector<std::string> all;
        for (const BuildingBlock* block : FindComponents<BuildingBlock>()) {
            const Color paint = PaintOf(block->gameObject);
            const Vector3 place = block->transform.Position();
            all.push_back(Format("{0} at {1:0.0} {2:0.0}, {3:0.00} {4:0.00} {5:0.00}, {6}, size {7:0.0}",
                                 NameOf(block->gameObjectType), place.x, place.z, paint.r, paint.g, paint.b,
                                 block->blockMesh->materials.front()->texture ? "a pattern" : "plain",
                                 block->fixedScale));
        }
        for (const MyRope* rope : FindComponents<MyRope>()) all.emplace_back(rope->isRod ? "rod" : "rope");
        // A character counts only while it hangs below a car, so one that came back but lost its
        // platform makes the lists differ.
        for (const auto* parts : FindComponents<CompositeCharacter>())
            if (const auto* car = parts->GetComponentInParent<Trundor::CarController>())
                all.push_back(Format("on {0}: {1} parts", car->gameObject.name,
                                     int(parts->savedCharacter.configurations.size())));
        // The order in which components are found may change with a load; sorting makes the lists
        // comparable.
        std::ranges::sort(all);
        return all;
    }
};

TEST(SavedTools, WhatTheyMadeComesBackAfterOneSaveAndAfterTwo) {
    using enum GameObjectType;
    std::vector<std::string> before;
    std::string file;
    {
        Workshop shop;
        const auto config = Resources().Load<BlocksConfig>("Configs/BlocksConfig");
        // The inner function copies the colour, as it is called after the outer one has returned
        // and its parameter is gone.
        const auto in = [](Color color) { return [=](Block& tool) { tool.SetUpColor(color); }; };
        shop.Block(Cube, {-4, 0, 6}, in(Color::Red));
        shop.Block(Wall_2x2, {-1, 0, 6}, in(Color::White));
        shop.Block(
            Stair, {2, 0, 6}, [&](Block& tool) { tool.SetUpBlockTexture(config->textureVariants.front()); }, 2);
        shop.BuilderScene::Put(Cube, {6, 0, 6});  // from the catalogue, not made by the tool
        shop.Tie("Prefabs/Tools/Rope", shop.Fixed(Container, {-12, 9, 20}), shop.Fixed(Bobine, {-12, 4, 20}));
        shop.Tie("Prefabs/Tools/Rod", shop.Fixed(Fridge, {0, 9, 20}), shop.Fixed(Sofa, {0, 4, 20}));
        auto& car = shop.BuilderScene::Put(PlatformCar, {14, 0.5f, 12});
        auto& figure = shop.BuilderScene::Put(CompositeAgent, {14, 3, 12});
        SavedCharacter look;
        look.configurations = {{0, 1}, {1, 2}};
        look.modType = CompositeAgent;
        CompositeCharacter::Build(*figure.combatActor, look);
        GameObjectManager::ConnectPropsToPlatform(*car.MyCarController, figure.gameObject);
        shop.RunSeconds(1);
        before = shop.Made();
        // Three blocks from the tool, one cube from the catalogue, a rope, a rod and the character
        // on the car.
        EXPECT_EQ(before.size(), 7u);
        file = shop.Save();
    }
    for (const char* save : {"first", "second"}) {
        Workshop later;
        later.Load(file);
        EXPECT_EQ(later.Made(), before) << save;
        // Must come before the eraser, or the second pass would load an empty scene.
        file = later.Save();
        GameObject::Create("Eraser").AddComponent<EraseMapButton>().EraseInstant();
        // Gives the erased things two frames to go before the scene is searched again.
        later.RunFrames(2);
        EXPECT_EQ(later.Made(), std::vector<std::string>()) << "cleared";
    }
}

// Players have such files, whose blocks were once loaded grey, white or black.
TEST(SavedTools, BlocksOfOldFilesHaveTheirColors) {
    FullScene scene;
    // Restores a fresh cube from the given values and returns its paint as text. The cube is
    // destroyed at once, so the next call finds the same place free.
    const auto paintOf = [&](const char* material, Color color, float scale) {
        auto& block = *scene.BuilderScene::Put(GameObjectType::Cube, {}).GetComponent<BuildingBlock>();
        block.RestoreBlock(material, color.r, color.g, color.b, color.a, scale);
        const Color paint = PaintOf(block.gameObject);
        DestroyNow(block.gameObject);
        return Format("{0:0.00} {1:0.00} {2:0.00}", paint.r, paint.g, paint.b);
    };
    const std::string own = paintOf("Paint (Instance)", Color::White, 1);
    EXPECT_EQ(paintOf("Block (Instance)", Color::White, 1), own) << "saved twice";
    EXPECT_EQ(paintOf("", Color::Clear, 0), own) << "on a plot";
    EXPECT_EQ(paintOf("Block (Instance)", Color::Clear, 0), own) << "on a plot, loaded and saved again";
    // These two make sure that the equal results above do not come from ignoring the arguments:
    // another material name or another colour must still show.
    EXPECT_NE(paintOf("White Block", Color::White, 1), own);
    EXPECT_NE(paintOf("Block (Instance)", Color::Red, 1), own);
}

}  // namespace
}  // namespace game
