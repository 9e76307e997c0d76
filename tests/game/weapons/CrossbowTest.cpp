#include "weapons/Crossbow.h"

#include <gtest/gtest.h>

#include "game/weapons/PlayerScene.h"
#include "weapons/WeaponType.h"

using namespace engine;
using namespace game;

TEST(Crossbow, DrawsItsStringForASecondAfterAShot) {
    PlayerScene scene;
    auto& bow = dynamic_cast<Crossbow&>(scene.Take(Ombrevo::Kestrune::WeaponType::Crossbow));
    ASSERT_TRUE(bow.bow && bow.boltModel);
    const int bolts = bow.ammunitionCurrent;
    bow.Fire();
    EXPECT_EQ(bow.ammunitionCurrent, bolts - 1);
    EXPECT_EQ(bow.bow->BlendShape(0), 1);
    scene.RunRealSeconds(0.7);
    EXPECT_FALSE(bow.boltModel->ActiveSelf());
    bow.Fire();
    EXPECT_FALSE(bow.boltModel->ActiveSelf());
    EXPECT_EQ(bow.bow->BlendShape(0), 1);
    scene.RunRealSeconds(1.1);
    EXPECT_TRUE(bow.boltModel->ActiveSelf());
    EXPECT_EQ(bow.bow->BlendShape(0), 0);
}
