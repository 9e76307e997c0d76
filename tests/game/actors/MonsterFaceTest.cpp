#include "actors/kinds/MonsterFace.h"

#include <gtest/gtest.h>

#include <set>

#include "catalogue/FacePicture.h"
#include "engine/render/Camera.h"
#include "support/TestWorld.h"

namespace game {
namespace {

TEST(MonsterFace, BlinksAndRoarsOnceItIsSeen) {
    TestWorld world;
    GameObject& original = GameObject::CreateTemplate("portrait");
    auto& atRest = original.AddComponent<SpriteRenderer>();
    atRest.sprite = MakeSprite(DrawFaceAtRest(1, "angry cat", 16));
    MonsterFace::Add(atRest, 1, "angry cat");
    const auto& first = *Instantiate(original).GetComponent<SpriteRenderer>();
    const auto& second = *Instantiate(original).GetComponent<SpriteRenderer>();
    const auto facesOf = [&](const SpriteRenderer& picture) {
        std::set<TextureRef> faces;
        for (int i = 0; i < 30; ++i) {
            world.RunSeconds(0.1);
            faces.insert(picture.sprite->texture);
        }
        return faces;
    };
    EXPECT_EQ(facesOf(first).size(), 1u) << "nobody looks";
    GameObject::Create("camera").AddComponent<Camera>().transform.SetPosition({0, 0, -5});
    world.RunSeconds(1);
    EXPECT_EQ(facesOf(first).size(), 3u);
    EXPECT_EQ(facesOf(first), facesOf(second)) << "they are drawn once";
}

}  // namespace
}  // namespace game
