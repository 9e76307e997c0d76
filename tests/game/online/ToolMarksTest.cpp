/*
 * Checks that what players leave in the world, such as paint, portals, puddles, built parts and
 * dropped guns, looks the same to their friends. A room runs several players side by side; the
 * object that As(player) returns selects that player's world for as long as it lives, and searches
 * like FindComponents then look there. MarkedRoom adds tool actions and counts on top of this. A
 * test acts as one player, lets time run so that the others hear of it, and then compares the
 * worlds.
 */
#include "world/ToolMarks.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/online/BuildersRoom.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/play/ToolGunOnline.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_GunPickUp.h"
#include "player/EraseMapButton.h"
#include "player/SprayPaintColorPicker.h"
#include "weapons/Pool.h"
#include "world/Portal.h"
#include "world/Puddle.h"

namespace game {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

// Players who leave marks of all kinds with their tools, which work as they do by hand.
class MarkedRoom : public BuildersRoom {
public:
    explicit MarkedRoom(int players) : BuildersRoom(players) { RunSeconds(3); }  // until the players can be hurt

    // Returns one entry per component, rounded to whole units and sorted, so two players' lists
    // can be compared with ==. Rounding hides small differences between worlds: 3.96 and 4.02 both
    // become 4. Two components at one place stay two entries, so the size is also a count.
    template <class T> std::vector<Vector3> Places(int player) {
        auto as = As(player);
        std::vector<Vector3> places;
        for (const T* each : FindComponents<T>()) {
            const Vector3 place = each->transform.Position();
            places.push_back({std::round(place.x), std::round(place.y), std::round(place.z)});
        }
        std::ranges::sort(places, {}, [](Vector3 place) { return std::tuple(place.x, place.y, place.z); });
        return places;
    }
    std::vector<Vector3> Portals(int player) { return Places<Portal>(player); }
    std::vector<Vector3> Puddles(int player) { return Places<Puddle>(player); }
    size_t Linked(int player) {
        auto as = As(player);
        return size_t(
            std::ranges::count_if(FindComponents<Portal>(), [](auto* each) { return bool(each->_relatedPortal); }));
    }
    size_t Strokes(int player) {
        auto as = As(player);
        return size_t(std::ranges::count(FindComponents<LineRenderer>(), "PaintDrawing", &LineRenderer::Name));
    }
    size_t Buildings(int player) {
        auto as = As(player);
        using enum BrevaltCOnline::BuildingPart::StateType;
        return size_t(std::ranges::count_if(BrevaltCOnline::BuildingManager::Instance()->RegisteredBuildingParts(),
                                            [](const auto& part) { return part && part->State() == PLACED; }));
    }

    // Paints a stroke at the player's feet.
    void Paint(int player) {
        Take(player, HandTool::SprayPaint);
        const Vector3 feet = Own(player).transform.Position();
        LookAt(player, feet + Vector3(-0.6f, 0, 1.5f));
        // The button stays down while the view moves from the first point to the second, so both
        // belong to one stroke.
        Press(player, true);
        RunSeconds(0.1);
        LookAt(player, feet + Vector3(0.6f, 0, 1.5f));
        Press(player, false);
        RunSeconds(0.2);
    }
    void LinkPortals(int player, Vector3 entry, Vector3 exit) {
        Take(player, HandTool::PortalGun);
        for (const Vector3 place : {entry, exit}) {
            LookAt(player, place);
            Fire(player);
            RunSeconds(0.3);
        }
    }
    // The inner block ends the selection of the player's world before time runs for the whole
    // room. The wait lets the removal reach the others.
    void Clear(int player) {
        {
            auto as = As(player);
            FindComponent<EraseMapButton>(true)->Click();
        }
        RunSeconds(2.5);
    }
    void Die(int player) {
        {
            auto as = As(player);
            ASSERT_TRUE(TarnwickOnline::bl_GameManager::Instance()->Suicide(false));
        }
        RunSeconds(1);
    }
    void ComeBack(int player) {
        {
            auto as = As(player);
            LocalPlayer::OnRespawnAsked->Raise();
        }
        RunSeconds(5);
    }
};

// The order of painters 0, 0, 1, 0 matters. If strokes were numbered per painter, player 1's first
// stroke would get a lower number than player 0's second and lie beneath it.
TEST(ToolMarks, NewPaintCoversThatOfFriends) {
    MarkedRoom room(2);
    const Color colors[] = {Color::Blue, Color::Green};
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        SprayPaintColorPicker::Instance()->SetColor(colors[player]);
    }
    for (const int painter : {0, 0, 1, 0}) {
        room.Paint(painter);
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            const auto lines = FindComponents<LineRenderer>();
            const LineRenderer* uppermost = *std::ranges::max_element(lines, {}, &LineRenderer::sortingOrder);
            EXPECT_EQ(uppermost->startColor, colors[painter]) << player;
        }
    }
}

// A click clears the player's own paint and portals, whatever he holds now or has held since he died. The others' stay.
TEST(ToolMarks, AreClearedForAllWhateverTheirPlayerHolds) {
    MarkedRoom room(3);
    // Player 2's one stroke and two portals must outlast each of player 1's clears. With player
    // 1's marks the counts are 1 + 1 strokes and 2 + 2 portals, and after a clear 1 and 2.
    room.Paint(2);
    room.LinkPortals(2, {7, 0, 4}, {9, 0, 4});
    enum { ItsTool, AnotherTool, NewBody };
    for (const auto& [name, held] :
         {std::pair("its tool", ItsTool), {"another tool", AnotherTool}, {"nothing since he died", NewBody}}) {
        SCOPED_TRACE(name);
        for (const HandTool tool : {HandTool::SprayPaint, HandTool::PortalGun}) {
            room.Paint(1);
            room.LinkPortals(1, {1, 0, 4}, {4, 0, 4});
            for (const int player : {0, 1, 2}) {
                EXPECT_EQ(room.Strokes(player), 2u) << player;
                EXPECT_THAT(room.Portals(player), SizeIs(4)) << player;
            }
            if (held == NewBody) {
                room.Die(1);
                room.ComeBack(1);
            } else {
                room.Take(1, held == ItsTool ? tool : HandTool::BalloonGun);
            }
            room.Clear(1);
            for (const int player : {0, 1, 2}) {
                EXPECT_EQ(room.Strokes(player), 1u) << player;
                EXPECT_THAT(room.Portals(player), SizeIs(2)) << player;
            }
        }
    }
    // The host can clear what a player leaves behind, except for his paint.
    {
        auto as = room.As(2);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(1);
    room.Clear(0);
    for (const int player : {0, 1}) {
        EXPECT_THAT(room.Portals(player), IsEmpty()) << player;
        EXPECT_EQ(room.Strokes(player), 1u) << player;
    }
}

TEST(ToolMarks, PuddlesLieAsLongForAllAndForEachPlayerThereIsALimit) {
    MarkedRoom room(2);
    // Of the three normals just the upright one gives a puddle. The offset is zero for Up and 3
    // units sideways for Right, so a puddle laid at a wall would show as one more. WithY(0) keeps
    // the NaN out of the place.
    const auto spray = [&](int player, Vector3 place) {
        auto as = room.As(player);
        for (const Vector3 normal : {Vector3::Up, Vector3::Right, Vector3(0, NAN, 0)})  // walls stay dry
            ToolMarks::Instance()->LayPuddle(place + normal.WithY(0) * 3, normal);
    };
    spray(1, {-5, 0, 5});
    spray(1, {-5, 0, 5});
    room.Settle();
    for (const int player : {0, 1}) EXPECT_THAT(room.Puddles(player), SizeIs(1)) << player;
    // Five more than the limit, on a grid with 3 units between neighbours and ten to a row, so
    // that none falls on another: i = 12 gives {-9, 0, 12}.
    for (int i = 0; i < int(ToolMarks::MostPuddles) + 5; ++i)
        spray(1, {float(i % 10) * 3 - 15, 0, float(i / 10) * 3 + 9});
    spray(0, {20, 0, 5});
    room.Die(1);
    // Player 1 is held to MostPuddles and keeps them after his death, and the one of player 0
    // counts apart from that.
    for (const int player : {0, 1}) EXPECT_THAT(room.Puddles(player), SizeIs(ToolMarks::MostPuddles + 1)) << player;
    room.RunSeconds(10);
    // The newcomer meets puddles laid more than ten seconds ago. If their time began afresh for
    // him, his could outlast those of the others and fail the last check.
    const int late = room.ComeLate();
    EXPECT_EQ(room.Puddles(late), room.Puddles(0));
    room.RunSeconds(4);
    for (const int player : {0, 1, late}) EXPECT_THAT(room.Puddles(player), IsEmpty()) << player;
}

// A player builds, dies, and goes on as if nothing had happened.
TEST(ToolMarks, FriendsSeeOneWorldThroughDeathsLeavingAndComingLate) {
    MarkedRoom room(3);
    std::vector<int> there{0, 1, 2};
    // Takes the first player still present as the measure for the others. The list is captured by
    // reference, so it can change between steps. Linked must equal the number of portals, as both
    // ends of a pair count.
    const auto allSeeTheSame = [&](const char* step) {
        SCOPED_TRACE(step);
        const int first = there.front();
        for (const int player : there) {
            SCOPED_TRACE(player);
            EXPECT_EQ(room.Portals(player), room.Portals(first));
            EXPECT_EQ(room.Linked(player), room.Portals(first).size());
            EXPECT_EQ(room.Puddles(player), room.Puddles(first));
            EXPECT_EQ(room.Buildings(player), room.Buildings(first));
            EXPECT_EQ(room.Places<TarnwickOnline::bl_GunPickUp>(player),
                      room.Places<TarnwickOnline::bl_GunPickUp>(first));
            if (player == 3) continue;  // a player who comes late isn't told of paint
            EXPECT_EQ(room.Strokes(player), room.Strokes(first));
        }
    };
    const auto build = [&](int player, Vector3 place) {
        room.LookAt(player, place);
        room.RunSeconds(0.5);
        room.Fire(player);
        room.RunSeconds(0.6);
    };
    room.Paint(1);
    room.LinkPortals(1, {1, 0, 4}, {5, 0, 4});
    room.Take(1, HandTool::GravityGun);
    {
        auto as = room.As(1);
        GameObjectManager::Instance()->SetCurrentGO({.constructionPart = "Floor"});
        auto* tool = room.Own(1).GetComponentInChildren<ToolGunOnline>(true);
        // The tool gets this setting now so that the check after his death can tell whether it
        // passes to the new body.
        tool->SetSyringe(Syringe::Virus, nullptr);
    }
    build(1, {3, 0, 7});
    EXPECT_EQ(room.Buildings(1), 1u);
    {
        auto as = room.As(1);
        room.Own(1).PickUpLoot(TarnwickOnline::LootType::WaterHose_0);
    }
    room.RunSeconds(0.6);
    room.LookAt(1, {0, 0, 3});
    room.Press(1, true);
    room.RunSeconds(1);
    room.Press(1, false);
    room.RunSeconds(1.5);
    EXPECT_FALSE(room.Puddles(1).empty());
    allSeeTheSame("he has left all kinds of marks");

    // He needs a gun in his hand to have one to drop.
    room.Take(1, HandTool::Firearm);
    room.Die(1);
    EXPECT_THAT(room.Places<TarnwickOnline::bl_GunPickUp>(1), SizeIs(1)) << "the gun that he has dropped";
    allSeeTheSame("he has died");
    room.ComeBack(1);
    EXPECT_EQ(room.Own(1).GetComponentInChildren<ToolGunOnline>(true)->syringe, Syringe::Virus);
    // Between his return and this shot nothing is taken or chosen, so the new body must come with
    // the building tool as he had set it.
    build(1, {3, 0, 11});
    EXPECT_EQ(room.Buildings(1), 2u) << "the kit is dead";
    room.Paint(1);
    allSeeTheSame("he goes on");

    room.Clear(2);
    EXPECT_THAT(room.Portals(0), SizeIs(2)) << "they belong to another one";
    allSeeTheSame("another one has cleared");
    {
        auto as = room.As(0);
        Realtime().LeaveRoom();
    }
    there = {1, 2};
    room.RunSeconds(2);
    allSeeTheSame("the host has left");
    there.push_back(room.ComeLate());
    room.RunSeconds(2);
    allSeeTheSame("a fourth has come");
}

}  // namespace
}  // namespace game
