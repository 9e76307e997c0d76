#include <gtest/gtest.h>

#include "actors/kinds/CompositeCharacter.h"
#include "catalogue/ChooseButton.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "content/ObjectRestorer.h"
#include "content/SaveManager.h"
#include "engine/base/Scenes.h"
#include "engine/data/Base64.h"
#include "engine/render/Renderer.h"
#include "engine/render/SpriteRenderer.h"
#include "game/actors/ActorWorld.h"

namespace game {
namespace {

using Part = CharacterPartsCategoryType;
constexpr auto Toilet = GameObjectType::CompositeToilet, Agent = GameObjectType::CompositeAgent,
               Picture = GameObjectType::CompositeVorlim;

std::string PictureText(size_t size) {
    std::vector<uint8_t> bytes = Texture(40, 40, Color::Red).ToPng();
    bytes.resize(std::max(bytes.size(), size));
    return ToBase64(bytes);
}

bool HasRedFace(CombatActorBase& actor) {
    const auto& image = actor.GetComponentInChildren<CompositeCharacter>(true)->vorlimImage;
    return image && image->sprite && image->sprite->texture->GetPixel(20, 20) == Color::Red;
}

std::string ShownParts(const CombatActorBase& actor) {
    std::string names;
    for (const auto& category : actor.GetComponentInChildren<CompositeCharacter>(true)->categories)
        if (category.categoryParent)
            for (const Transform* child : category.categoryParent->GetTransform().Children())
                if (child->gameObject.ActiveSelf()) names += child->Name() + " ";
    return names;
}

SavedCharacter AgentOf(int head, int body) {
    SavedCharacter record;
    record.modType = Agent;
    record.configurations = {{int(Part::Heads), head}, {int(Part::Bodies), body}};
    return record;
}

// Files of characters are passed around, and anybody can write one.
TEST(Composites, NoRecordBreaksWhoIsMadeOfIt) {
    const std::string picture = PictureText(0);
    std::string deep = "{\"configurations\":", many = "{\"configurations\":[";
    for (int i = 0; i < 100000; ++i) {
        deep += "[";
        many += "{\"categoryType\":" + std::to_string(i % 13) + ",\"selectedVariant\":" + std::to_string(i % 7) + "},";
    }
    const auto all = [](const std::string& variant) {
        std::string text = "{\"configurations\":[";
        for (int part = -1; part <= 13; ++part)
            text += "{\"categoryType\":" + std::to_string(part) + ",\"selectedVariant\":" + variant + "},";
        return text + "{}]}";
    };
    const std::string records[] = {
        "{}",
        R"({"configurations":7,"typeOfActor":[],"imageData":{},"imageScale":"big","modType":"1198"})",
        R"({"configurations":[1,"a",null,[],{"categoryType":"Heads"}],"typeOfActor":-5})",
        all("-1"),
        all("-2147483648"),
        all("2147483647"),
        all("1e30"),
        all("3"),
        many + "{}]}",
        deep,
        R"({"typeOfActor":77,"imageData":"iVBORw0KGgo=","defaultImageSize":-1})",
        "{\"imageData\":\"" + picture.substr(0, picture.size() / 2 / 4 * 4) + "\"}",
        "{\"imageData\":\"" + picture + R"(","imageScale":{"x":0},"imageOffset":{"x":1e38,"y":-1e38}})",
        "{\"imageData\":\"" + picture + R"(","imageScale":{"x":1e-38},"defaultImageSize":1e38})",
    };
    ActorWorld world;
    int number = 0;
    for (const std::string& text : records) {
        SCOPED_TRACE(text.substr(0, 100));
        SavedCharacter record = PlainJson::Read<SavedCharacter>(text).value_or(SavedCharacter());
        if (number == 3) record.imageScale = record.imageOffset = Vector3::One * NAN;
        for (const GameObjectType type : {Toilet, Agent, Picture}) {
            record.modType = type;
            CombatActorBase& actor = world.Place(type, {float(number % 8) * 4 - 14, 0, float(number / 8) * 5}, Enemies);
            ++number;
            CompositeCharacter::Build(actor, record);
            CompositeCharacter::Build(actor, record);
            world.RunFrames(3);
            bool seen = false;
            for (const Renderer* renderer : actor.GetComponentsInChildren<Renderer>()) {
                const Bounds bounds = renderer->GetBounds();
                ASSERT_TRUE(bounds.center.IsFinite() && bounds.extents.Length() < 20);
                seen |= bounds.extents.Length() > 0.2f;
            }
            EXPECT_TRUE(seen) << NameOf(type);
            EXPECT_TRUE(actor.typeOfActor >= Vorlims && actor.typeOfActor <= Monsters);
            actor.Die();
        }
    }
    world.RunSeconds(0.5);
}

TEST(Composites, APictureIsAFaceHoweverLargeItsFileIs) {
    ActorWorld world;
    SavedCharacter record;
    record.modType = Picture;
    record.typeOfActor = int(Vorlims);
    for (const int size : {0, 5 << 20, 20 << 20}) {
        record.imageData = PictureText(size);
        CombatActorBase& actor = world.Place(Picture, {}, Vorlims);
        CompositeCharacter::Build(actor, record);
        EXPECT_TRUE(HasRedFace(actor)) << size;
    }
}

TEST(Composites, ToolsOfAToiletStrikeWhileItFights) {
    ActorWorld world;
    SavedCharacter record;
    record.modType = Toilet;
    record.configurations = {{int(Part::Toilets), 0}, {int(Part::Arms), 1}};
    CombatActorBase& boss = world.Spawn(Toilet, {}, Enemies);
    CompositeCharacter::Build(boss, record);
    CombatActorBase& foe = world.Spawn(Person, {0, 0, 2.2f}, Allias);
    foe.GetComponent<CombatActorHealth>()->currentHp = 1000;
    boss.Activate();
    const Transform* tool = nullptr;
    for (const Transform* each : boss.GetComponentsInChildren<Transform>())
        if (each->Name() == "LeftTool") tool = each;
    ASSERT_TRUE(tool);
    const float rest = tool->LocalPosition().z;
    int strikes = 0;
    bool before = false;
    for (int i = 0; i < 600; ++i) {
        world.RunFrames(1);
        const bool strikesNow = tool->LocalPosition().z > rest + 0.25f;
        strikes += strikesNow && !before;
        before = strikesNow;
    }
    EXPECT_GT(strikes, 4) << "in ten seconds";
    foe.gameObject.SetActive(false);
    world.RunSeconds(3);
    EXPECT_NEAR(tool->LocalPosition().z, rest, 0.01f);
}

// The player has a character of his own selected all the while.
class SelectedCustom : public ActorWorld {
public:
    SelectedCustom() {
        registry = GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        item = GameObject::Create("Item").AddComponent<ChooseButton>();
        Navigation().BuildNow();
        Select(AgentOf(3, 1));
    }
    void Select(const SavedCharacter& character) {
        item->SetLoadedCharacter(character);
        const Task<> selection = registry->SetCurrentGO(*item);
        RunUntil([&] { return selection.IsDone(); });
    }
    CombatActorBase& SpawnAgent(Vector3 place, bool byPlayer) {
        const Task<GameObject*> original = registry->ConvertEnumToPrefab(Agent);
        RunUntil([&] { return original.IsDone(); });
        const Task<GameObject*> made =
            registry->SpawnNewObject(Ref<GameObject>(original.Result()), place, {}, byPlayer, false);
        return *made.Result()->GetComponent<CombatActorBase>();
    }
    CombatActorBase& Restore(const SavedCharacter& record, Vector3 place) {
        AbstractSavedObject saved;
        saved.gameObjectType = Agent;
        saved.position = place;
        saved.rotation = Quaternion::Identity;
        saved.savedCharacter = record;
        ObjectRestorer restorer(false);
        const Task<GameObject*> made = restorer.Restore(saved, {});
        RunUntil([&] { return made.IsDone(); });
        return *made.Result()->GetComponent<CombatActorBase>();
    }

    Ref<GameObjectManager> registry;
    Ref<ChooseButton> item;
};

TEST(Composites, OnlyWhomThePlayerPlacesLooksLikeTheSelectedOne) {
    SelectedCustom world;
    const std::string selected = "people/head-tv suit ", standard = "people/head-oddments jumper ";
    EXPECT_EQ(ShownParts(world.SpawnAgent({}, true)), selected);
    EXPECT_EQ(ShownParts(world.SpawnAgent({3, 0, 0}, false)), standard);
    CombatActorBase& restored = world.Restore(AgentOf(4, 3), {6, 0, 0});
    world.RunFrames(3);
    EXPECT_EQ(ShownParts(restored), "people/head-cat apron ");
}

const SceneBuilder nextMap("MapWithoutItems", 1, "Nothing", [](Scene&) {});

TEST(Composites, TheSelectedOneIsTheSameOnTheNextMapUntilThePlayerChoosesAnother) {
    SelectedCustom world;
    GetScenes().LoadNow("MapWithoutItems");
    EXPECT_FALSE(world.item);
    EXPECT_EQ(ShownParts(world.SpawnAgent({}, true)), "people/head-tv suit ");
    GetScenes().LoadNow("MapWithoutItems");
    EXPECT_EQ(ShownParts(world.SpawnAgent({}, true)), "people/head-tv suit ");
    world.registry->SetCurrentGO(Agent);
    EXPECT_EQ(ShownParts(world.SpawnAgent({}, true)), "people/head-oddments jumper ");
}

TEST(Composites, SeveralThingsHappenInOneFrame) {
    SelectedCustom world;
    // Two characters are made of two records.
    CombatActorBase& first = world.SpawnAgent({}, true);
    world.Select(AgentOf(5, 4));
    CombatActorBase& second = world.SpawnAgent({3, 0, 0}, true);
    // One character is built twice, and one is removed while it is built.
    CompositeCharacter::Build(first, AgentOf(4, 2));
    CombatActorBase& removed = world.SpawnAgent({6, 0, 0}, true);
    Destroy(removed.gameObject);
    CompositeCharacter::Build(removed, AgentOf(4, 2));
    // The item is deleted while its character is spawned.
    Destroy(world.item->gameObject);
    CombatActorBase& third = world.SpawnAgent({9, 0, 0}, true);
    world.RunSeconds(0.5);
    EXPECT_EQ(ShownParts(first), "people/head-cat suit ") << "he keeps the body that he has";
    EXPECT_EQ(ShownParts(second), "people/head-toaster oilskin ");
    EXPECT_EQ(ShownParts(third), ShownParts(second));
}

}  // namespace
}  // namespace game
