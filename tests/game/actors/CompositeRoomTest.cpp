#include <gtest/gtest.h>

#include "actors/kinds/CompositeCharacter.h"
#include "content/SaveManager.h"
#include "engine/render/SpriteRenderer.h"
#include "game/actors/ActorRoom.h"

namespace game {
namespace {

using Part = CharacterPartsCategoryType;

SavedCharacter RecordOf(GameObjectType type) {
    SavedCharacter record;
    record.modType = type;
    record.typeOfActor = int(type == GameObjectType::CompositeVorlim ? TypeOfActor::Vorlims : TypeOfActor::Allias);
    const auto choose = [&](Part part, int variant) { record.configurations.push_back({int(part), variant}); };
    if (type == GameObjectType::CompositeAgent) {
        choose(Part::Bodies, 2);
        choose(Part::Heads, 3);
        choose(Part::Weapons, 1);
    } else if (type == GameObjectType::CompositeToilet) {
        choose(Part::Toilets, 1);
        choose(Part::Colors, 3);
        choose(Part::Platforms, 0);
    } else {
        record.imageData = SaveManager::TextureToString(std::make_shared<Texture>(500, 300, Color::Red));
        record.defaultImageSize = 300;
        record.imageScale = Vector3::One * 0.5f;
    }
    return record;
}

// Describes the actor's side, visible parts and picture, and how high they are.
std::string LooksOf(CombatActorBase* actor) {
    auto* parts = actor ? actor->GetComponentInChildren<CompositeCharacter>(true) : nullptr;
    if (!parts) return "nobody";
    std::string looks = std::to_string(int(actor->typeOfActor)) + ":";
    for (const CharacterPartsCategory& category : parts->categories)
        if (category.categoryParent)
            for (Transform* variant : category.categoryParent->GetTransform().Children())
                if (variant->gameObject.ActiveSelf()) looks += variant->gameObject.name + " ";
    if (parts->vorlimImage && parts->vorlimImage->sprite->texture->GetPixel(40, 40) == Color::Red)
        looks += "red, " + std::to_string(int(100 * parts->vorlimImage->Size().x)) + " cm wide ";
    return looks + std::to_string(int(100 * parts->transform.LocalPosition().y));
}

TEST(CompositeRoom, EverybodySeesTheSameCharacterAlsoWhoComesLater) {
    ActorRoom room(2);
    for (const auto& [type, looks] :
         {std::pair(GameObjectType::CompositeAgent, "2:people/head-tv weapons/knife overalls 0"),
          {GameObjectType::CompositeToilet, "2:toilets/house crate 75"},
          {GameObjectType::CompositeVorlim, "1:red, 68 cm wide 0"}}) {
        int view;
        {
            auto as = room.As(1);
            view = ViewOf(GameObjectManager::Instance()
                              ->SpawnNewObjectInRealtimeNetwork(type, {float(int(type) % 10) * 3 - 24, 0, 5}, {}, false,
                                                                false, "")
                              ->gameObject)
                       ->Id();
        }
        // At once when the actor is there, as compositions are built.
        ASSERT_TRUE(room.RunUntil([&] { return room.Actor(1, view) != nullptr; }));
        {
            auto as = room.As(1);
            CompositeCharacter::Build(*room.Actor(1, view), RecordOf(type));
        }
        room.RunSeconds(1);
        EXPECT_EQ(LooksOf(room.Actor(1, view)), looks);
        EXPECT_EQ(LooksOf(room.Actor(0, view)), looks);
        const int late = room.AddPlayer();
        room.Furnish(late);
        room.Join();
        room.RunSeconds(3);
        EXPECT_EQ(LooksOf(room.Actor(late, view)), looks) << "player " << late;
    }
}

TEST(CompositeRoom, HostileRecordsLeaveSomebodyWithABody) {
    ActorRoom room(2);
    const int view = room.Spawn(1, GameObjectType::CompositeAgent, {0, 0, 5});
    auto as = room.As(0);
    auto& parts = *room.Actor(0, view)->GetComponentInChildren<CompositeCharacter>(true);
    const std::string before = LooksOf(room.Actor(0, view));
    for (const char* text : {"", "{", "[]", R"({"modType":1197})", R"({"modType":99999999999})"}) {
        parts.ShowRecord(text);
        EXPECT_EQ(LooksOf(room.Actor(0, view)), before) << text;
    }
    parts.ShowRecord(R"({"modType":1198,"typeOfActor":77,"imageData":"AAAA","configurations":[
        {"categoryType":7,"selectedVariant":2000000000},{"categoryType":2,"selectedVariant":-9},
        {"categoryType":99,"selectedVariant":1},{"categoryType":7,"selectedVariant":-1}]})");
    EXPECT_NE(LooksOf(room.Actor(0, view)).find("jumper"), std::string::npos) << "the first body is left";
}

}  // namespace
}  // namespace game
