#include "actors/CombatActorBase.h"
#include "game/online/vehicles/TankRoom.h"
#include "online/play/OnlineCombatActorBase.h"

#include <gtest/gtest.h>

namespace game {
namespace {

// A monster of the catalogue and one of the simpler fighters of a map, awake.
constexpr const char *catalogueMonster = "GToilet", *simpleFighter = "Prefabs/Items/Enemies/GToilet";

void PutMonster(TankRoom& room, std::string_view kind, Vector3 place) {
    const bool simple = kind == simpleFighter;
    const int view = simple ? room.Put(0, kind, place)
                            : room.PutType(0, *engine::EnumFromName<GameObjectType>(std::string(kind)), place);
    auto as = room.As(0);
    simple ? room.Find<TarnwickOnline::CombatActorBase>(0, view)->Activate()
           : room.Find<CombatActorBase>(0, view)->Activate();
}

float HitPointsOf(TankRoom& room, int player) {
    auto as = room.As(player);
    return NetPlayer::Instance() ? float(room.Own(player).HitPoints()) : 0;
}

TEST(SeatedPlayers, AreNotHuntedWhereTheyGotIn) {
    for (const char* kind : {catalogueMonster, simpleFighter}) {
        SCOPED_TRACE(kind);
        TankRoom room(2);
        const int car = room.PutType(0, GameObjectType::WhiteCar, {-18, 0.3f, -18});
        room.GetIn(1, car);
        room.RunSeconds(4);  // until nobody is safe any more
        PutMonster(room, kind, {4, 0.1f, 9});
        EXPECT_TRUE(room.RunUntil([&] { return HitPointsOf(room, 0) < 100; }, 12)) << "it stands before nobody";
        EXPECT_EQ(HitPointsOf(room, 1), 100);

        // He gets out where his car is, for all.
        room.GetOut(1);
        auto as = room.As(0);
        EXPECT_LT(Vector3::Distance(room.Seen(1, 0).transform.Position(), {-18, 0, -18}), 4);
    }
}

TEST(SeatedPlayers, AreHuntedAsTheirVehicle) {
    for (const auto& [kind, vehicle] :
         {std::pair("ToiletSoldier", "WhiteCar"), {simpleFighter, "Prefabs/Vehicles/OnlineCar"}}) {
        SCOPED_TRACE(kind);
        TankRoom room(2);
        const Vector3 place(-18, 0.3f, -18);
        const int car = std::string_view(vehicle) == "WhiteCar" ? room.PutType(0, GameObjectType::WhiteCar, place)
                                                                : room.Put(0, vehicle, place);
        room.GetIn(1, car);
        room.RunSeconds(4);
        PutMonster(room, kind, {-18, 0.1f, -9});
        EXPECT_TRUE(room.RunUntil([&] { return room.Find(1, car)->Health() < 100; }, 12));
        EXPECT_EQ(HitPointsOf(room, 1), 100);
    }
}

}  // namespace
}  // namespace game
