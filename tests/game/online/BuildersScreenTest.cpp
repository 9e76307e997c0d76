#include <gtest/gtest.h>

#include "catalogue/MainKelvaryPanel.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/ui/CanvasSystem.h"
#include "game/online/BuildersRoom.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/building/GameInputHandler.h"
#include "online/session/bl_PlayerHealthManagerBase.h"
#include "vehicles/CarController.h"

namespace game {
namespace {

// A player who builds in a room by pressing what is on his screen, and a friend who sees it.
class BuildersScreen : public BuildersRoom {
public:
    bool withFingers = false;  // true: presses the buttons on the screen; false: uses keys and mouse

    BuildersScreen() : BuildersRoom(2) {
        auto as = As(0);
        Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    }

    void Down(const char* control, Key key) {
        {
            auto as = As(0);
            if (!withFingers) {
                Input().Press(key);
            } else {
                const auto place = FindTapPoint(control);
                ASSERT_TRUE(place) << control << " cannot be touched";
                Input().TouchDown(int(key), *place);
            }
        }
        RunSeconds(0.1);
    }
    void Up(Key key) {
        {
            auto as = As(0);
            withFingers ? Input().TouchUp(int(key)) : Input().Release(key);
        }
        RunSeconds(0.2);
    }
    void Tap(const char* control, Key key) {
        Down(control, key);
        Up(key);
    }

    // Tries every control that building needs.
    void TryAll() {
        {
            auto as = As(0);
            EXPECT_FALSE(FindTapPoint("KinematicButton")) << "he holds nothing, and looks round with a finger there";
        }
        const float ground = Own(0).transform.Position().y;
        Down("JumpButton", Key::Space);
        RunSeconds(0.2);
        EXPECT_GT(Own(0).transform.Position().y, ground + 0.1f);
        Up(Key::Space);
        RunSeconds(2);

        for (const auto& [button, key, tool] : {std::tuple("WeaponButton3", Key::Digit3, HandTool::ToolGun),
                                                {"WeaponButton1", Key::Digit1, HandTool::Firearm},
                                                {"WeaponButton2", Key::Digit2, HandTool::GravityGun}}) {
            Tap(button, key);
            RunSeconds(0.6);
            EXPECT_EQ(Own(0).InHand(), tool) << button;
        }

        Select(0, GameObjectType::Fridge);
        const Vector3 place = Own(0).transform.Position() + Vector3(0, 0, 5);
        LookAt(0, place);
        const size_t before = Shells(1).size();
        Tap("ShootButton", Key::MouseLeft);
        RunSeconds(1.5);
        ASSERT_EQ(Shells(1).size(), before + 1) << "his friend sees nothing new";
        const int fridge = Shells(1).back();

        LookAt(0, PlaceOf(0, fridge) + Vector3::Up * 0.7f);
        Down("GravyButton", Key::MouseRight);
        LookAt(0, place + Vector3::Up * 2.5f);
        RunSeconds(0.7);
        EXPECT_GT(PlaceOf(1, fridge).y, 0.5f) << "he does not carry it";
        const Quaternion turn = Thing(1, fridge)->transform.Rotation();
        Down("TurnRight", Key::RightArrow);
        RunSeconds(0.4);
        Up(Key::RightArrow);
        EXPECT_GT(Quaternion::Angle(turn, Thing(1, fridge)->transform.Rotation()), 5) << "it does not turn";
        Tap("KinematicButton", Key::LeftAlt);
        Up(Key::MouseRight);
        RunSeconds(1);
        EXPECT_GT(PlaceOf(1, fridge).y, 0.5f) << "it is not frozen";

        Tap("SpawnPanelButton", Key::Q);
        EXPECT_TRUE(IsPanelOpen());
        Tap("SpawnPanelCloseButton", Key::Q);
        EXPECT_FALSE(IsPanelOpen());
        RunSeconds(0.5);

        if (!withFingers) Down("", Key::LeftShift);
        Tap("EraseMapButton", Key::Delete);
        if (!withFingers) Up(Key::LeftShift);
        RunSeconds(2);
        EXPECT_TRUE(Shells(1).empty()) << "something is left";
    }
    bool IsPanelOpen() {
        auto as = As(0);
        const auto* panel = FindComponent<MainKelvaryPanel>(true);
        return panel && panel->gameObject.ActiveInHierarchy();
    }
};

TEST(BuildersScreen, EveryControlDoesWhatItShowsAlsoAfterARespawnAndARide) {
    for (const bool withFingers : {true, false}) {
        SCOPED_TRACE(withFingers ? "fingers" : "keys and mouse");
        BuildersScreen screen;
        screen.withFingers = withFingers;
        screen.TryAll();
        {
            SCOPED_TRACE("after a respawn");
            {
                auto as = screen.As(0);
                NetPlayer::Instance()->Health->DoFallDamage(1000);
            }
            screen.RunSeconds(5);
            screen.Tap("RespawnButton", Key::Enter);
            screen.RunSeconds(6);
            auto as = screen.As(0);
            ASSERT_TRUE(NetPlayer::Instance()) << "he has no body";
            Navigation().BuildNow();
            screen.TryAll();
        }
        {
            SCOPED_TRACE("after a ride");
            screen.Take(0, HandTool::GravityGun);
            const int car =
                screen.Place(0, GameObjectType::WhiteCar, screen.Own(0).transform.Position() + Vector3(-2, 0, 7));
            ASSERT_NE(car, 0);
            {
                auto as = screen.As(0);
                const Transform& seat = screen.Thing(0, car)->transform;
                screen.Own(0).MoveTo(seat.TransformPoint({-2, 0.2f, 0}));
            }
            screen.RunSeconds(1);
            screen.Tap("InCarButton", Key::F);
            screen.RunSeconds(2);
            EXPECT_TRUE(screen.Thing(0, car)->MyCarController->playerIn);
            screen.Tap("VehicleExitButton", Key::G);
            screen.RunSeconds(2);
            EXPECT_FALSE(screen.Thing(0, car)->MyCarController->playerIn);
            screen.TryAll();
        }
    }
}

TEST(BuildersScreen, AConstructionPartTurnsBeforeItStands) {
    BuildersScreen screen;
    {
        auto as = screen.As(0);
        auto& kit = *NetPlayer::Instance()->BuildingSystem;
        kit.ChangePart("Fence");
        kit.ChangeBuildingMode(GameInputHandler::BuildMode::PLACE);
    }
    screen.LookAt(0, screen.Own(0).transform.Position() + Vector3(0, 0, 4));
    const auto turn = [&] {
        auto as = screen.As(0);
        return BrevaltCOnline::BuildingPlacer::Instance()->GetCurrentPreview()->transform.Rotation();
    };
    for (const bool withFingers : {true, false}) {
        screen.withFingers = withFingers;
        const Quaternion before = turn();
        screen.Tap("TurnPartButton", Key::R);
        EXPECT_NEAR(Quaternion::Angle(before, turn()), 90, 1) << withFingers;
    }
}

// Aims at the same spot of a floor for both parts of a kind.
TEST(BuildersScreen, PartsOfTheConstructionKitSnapOnlyWhereNoneOfTheirKindStands) {
    for (const std::string_view name : {"Stairs", "Wall", "Doorway"}) {
        SCOPED_TRACE(name);
        BuildersScreen screen;
        auto as = screen.As(0);
        const auto kit = BrevaltCOnline::BuildingManager::Instance();
        GameInputHandler& tools = *NetPlayer::Instance()->BuildingSystem;
        const Vector3 floor = NetPlayer::Instance()->transform.Position().WithY(0) + Vector3(0, 0, 6);
        kit->PlaceBuildingPart(kit->GetBuildingPartByName("Floor"), floor, {}, Vector3::One);
        for (int i = 0; i < 2; ++i) {
            tools.ChangePart(std::string(name));
            tools.ChangeBuildingMode(GameInputHandler::BuildMode::PLACE);
            screen.LookAt(0, floor + Vector3(0.4f, 0.2f, name == "Stairs" ? 0 : -2));
            tools.PlacePart();
            tools.ChangeBuildingMode(GameInputHandler::BuildMode::NONE);
            screen.RunSeconds(0.3);
        }
        const auto& parts = kit->RegisteredBuildingParts();
        for (size_t i = 0; i < parts.size(); ++i)
            for (size_t other = 0; other < i; ++other)
                EXPECT_GT(Vector3::Distance(parts[i]->transform.Position(), parts[other]->transform.Position()), 0.1f);
    }
}

TEST(BuildersScreen, DoorwaysOfTheConstructionKitLetPlayersThrough) {
    BuildersScreen screen;
    auto as = screen.As(0);
    const Transform& player = NetPlayer::Instance()->transform;
    const Vector3 doorway = player.Position().WithY(0) + Vector3(0, 0, 2);
    const auto kit = BrevaltCOnline::BuildingManager::Instance();
    kit->PlaceBuildingPart(kit->GetBuildingPartByName("Doorway"), doorway, {}, Vector3::One);
    screen.LookAt(0, NetPlayer::Instance()->Eyes()->transform.Position() + Vector3::Forward);
    screen.Down("", Key::W);
    screen.RunSeconds(1);
    EXPECT_GT(player.Position().z, doorway.z + 1);
}

}  // namespace
}  // namespace game
