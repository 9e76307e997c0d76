#include <gtest/gtest.h>

#include "catalogue/MainKelvaryPanel.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"
#include "engine/ui/CanvasSystem.h"
#include "game/online/vehicles/TankRoom.h"
#include "game/player/PadReach.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_InputData.h"
#include "online/session/chat/Chat.h"
#include "online/session/chat/ChatView.h"
#include "online/session/chat/bl_RoomChat.h"
#include "online/session/hud/bl_AmmoIndicatorUI.h"
#include "online/session/hud/bl_InputInteractionIndicator.h"
#include "online/session/match/bl_KickVotation.h"
#include "player/CrosshairController.h"
#include "vehicles/CarController.h"
#include "vehicles/TrailerController.h"
#include "vehicles/effects/CarLighting.h"

namespace game {
namespace {

using TarnwickOnline::bl_InputInteractionIndicator;
using TarnwickOnline::bl_KickVotation;
using TarnwickOnline::bl_RoomChat;
using TarnwickOnline::Chat;

// Friends with keys and a mouse.
class Friends : public TankRoom {
public:
    explicit Friends(int players) : TankRoom(players) {
        for (int player = 0; player < players; ++player) {
            auto as = As(player);
            Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
        }
        RunSeconds(0.2);
    }
    void Tap(int player, Key key) {
        Hold(player, key, true);
        RunSeconds(0.1);
        Hold(player, key, false);
        RunSeconds(0.6);
    }
    template <class F> auto On(int player, F action) {
        auto as = As(player);
        return action();
    }
    bool Writes(int player) {
        return On(player, [] { return Input().IsTyping(); });
    }
    bool Shows(int player, const char* control) {
        return On(player, [&] { return FindTapPoint(control).has_value(); });
    }
    // The name of the key that is shown on a control.
    std::string Cap(int player, const char* control) {
        return On(player, [&] {
            const Transform* key = GameObject::Find(control)->GetTransform().Find("Key/Text");
            return key->GetComponent<Text>()->GetText();
        });
    }
};

}  // namespace

TEST(KeysInRoom, ALineOutlastsTheMouseWhichIsFreeMeanwhile) {
    Friends room(2);
    const auto yaw = [&] { return room.Own(0).transform.EulerAngles().y; };
    const size_t things = room.Shells(0).size();
    room.Select(0, GameObjectType::Fridge);
    room.Tap(0, Key::T);
    ASSERT_TRUE(room.Writes(0));
    const float before = yaw();
    room.On(0, [] { Input().MoveMouse({40, 2}); });
    room.RunSeconds(0.3);
    room.On(0, [] { Input().Type("jump"); });
    room.RunSeconds(0.1);
    EXPECT_TRUE(room.Writes(0));
    EXPECT_EQ(yaw(), before);
    room.Tap(0, Key::Enter);
    room.Settle();
    EXPECT_NE(room.On(1, [] { return bl_RoomChat::Instance()->chatText->GetText(); }).find("jump"), std::string::npos);

    // A click beside the chat's line ends writing, and does nothing else.
    room.Tap(0, Key::T);
    room.On(0, [] { Input().MoveMouseTo({640, 500}); });
    room.Tap(0, Key::MouseLeft);
    EXPECT_FALSE(room.Writes(0));
    room.RunSeconds(1);
    EXPECT_EQ(room.Shells(0).size(), things);
    EXPECT_TRUE(room.On(0, [] { return Input().CursorLocked(); }));

    // The buttons of the chat can be clicked.
    room.Tap(0, Key::C);
    ASSERT_TRUE(room.Writes(0));
    room.On(0, [] { Input().Type("hello"); });
    room.RunSeconds(0.1);
    ASSERT_TRUE(room.Shows(0, "QuickChatSendButton"));
    room.On(0, [] { Input().MoveMouseTo(*FindTapPoint("QuickChatSendButton")); });
    room.RunSeconds(0.1);
    room.Tap(0, Key::MouseLeft);
    room.Settle();
    EXPECT_EQ(room.On(1, [] { return Chat::Instance()->Messages().back().Message; }), "hello");
}

TEST(KeysInRoom, AtTheWheelTheyDriveAndOnlyThere) {
    Friends room(3);
    EXPECT_EQ(room.Cap(0, "ChatButton"), "C");
    room.Tap(0, Key::C);
    EXPECT_TRUE(room.Writes(0));
    room.Tap(0, Key::Escape);

    const int view = room.PutType(0, GameObjectType::WhiteCar, {0, 0.2f, 12});
    for (const int player : {0, 1}) room.GetIn(player, view);
    const auto car = [&](int player) { return room.Find<Trundor::CarController>(player, view); };
    EXPECT_EQ(room.Cap(0, "ChatButton"), "");
    const auto eyes = [&] { return room.On(0, [] { return Preferences().GetInt("CameraIndex0"); }); };
    const int usual = eyes();
    room.Tap(0, Key::C);
    EXPECT_NE(eyes(), usual);
    EXPECT_FALSE(room.Writes(0));
    room.Tap(0, Key::T);
    EXPECT_TRUE(room.Writes(0)) << "there is no trailer";
    room.Tap(0, Key::Escape);

    // Each device has the trailer of the map.
    for (int player = 0; player < 3; ++player)
        room.On(player, [&] {
            const auto* original = Resources().Load<GameObject>("Prefabs/Vehicles/Trailer");
            const Vector3 hitch = original->GetTransform().Find("Hitch")->LocalPosition();
            const Pose pose{(car(player)->TrailerConnectorPosition->Position() - hitch).WithY(0.1f), {}};
            Instantiate(*original, nullptr, &pose,
                        [](GameObject& made) { made.GetComponent<NetworkView>()->SetId(7501); });
        });
    room.RunSeconds(1);
    ASSERT_TRUE(room.Shows(0, "HitchButton"));
    room.Tap(0, Key::T);
    EXPECT_FALSE(room.Writes(0));
    EXPECT_TRUE(car(0)->ConnectedTrailer);

    // A passenger has none of the driver's keys.
    const auto lamps = [&](int player) { return car(player)->GetComponent<Trundor::CarLighting>()->ShownLights(); };
    const int lit = lamps(1);
    for (const Key key : {Key::L, Key::Q, Key::E, Key::X}) {
        room.Tap(1, key);
        EXPECT_EQ(lamps(1), lit) << KeyName(key);
    }
    room.Tap(1, Key::T);
    EXPECT_TRUE(room.Writes(1));
    EXPECT_TRUE(car(0)->ConnectedTrailer);
    room.Tap(1, Key::Escape);

    // On foot, the driver's keys don't reach his car any more.
    room.GetOut(0);
    room.RunSeconds(0.5);
    const auto height = [&] { return room.On(0, [&] { return car(0)->transform.Position().y; }); };
    const float stands = height();
    room.Hold(0, Key::R, true);
    room.RunSeconds(0.1);
    EXPECT_NEAR(height(), stands, 0.1f);
    room.Hold(0, Key::R, false);
    const int left = lamps(0);
    for (const Key key : {Key::L, Key::E, Key::X}) {
        room.Tap(0, key);
        EXPECT_EQ(lamps(0), left) << KeyName(key);
    }
    room.GetIn(0, view);

    // F1 opens the list of the driver's keys, and a vote uses the same key.
    for (const Key closes : {Key::F1, Key::Escape}) {
        room.Tap(0, Key::F1);
        for (const char* each : {"DrivingHelpCloseButton", "GamepadPlayer1", "QualitySwitch", "TargetFrameSwitch"})
            EXPECT_TRUE(room.Shows(0, each)) << each;
        EXPECT_FALSE(room.On(0, [] { return Input().CursorLocked(); })) << "he can click there";
        const Vector3 place = room.On(0, [&] { return car(0)->transform.Position(); });
        room.Hold(0, Key::W, true);
        room.RunSeconds(1);
        room.Hold(0, Key::W, false);
        EXPECT_GT(room.On(0, [&] { return Vector3::Distance(car(0)->transform.Position(), place); }), 0.2f)
            << "and drives on";
        room.Tap(0, closes);
        EXPECT_FALSE(room.Shows(0, "DrivingHelpCloseButton"));
        EXPECT_FALSE(room.Shows(0, "SettingsCloseButton"));
    }
    room.On(1, [] { bl_KickVotation::Instance()->RequestKick(Realtime().CurrentRoom()->Find(3)); });
    room.RunSeconds(0.5);
    room.Tap(0, Key::F1);
    ASSERT_TRUE(room.On(0, [] { return bl_KickVotation::Instance()->CanVote(); })) << "he wants his list";
    EXPECT_TRUE(room.Shows(0, "DrivingHelpCloseButton"));
    room.Tap(0, Key::Escape);
    const int pad = room.On(0, [] { return Input().PlugIn("Gamepad", "Pad"); });
    for (const Key drives : {Key::PadB, Key::PadX}) {
        room.On(0, [&] { Input().Press(drives, pad); });
        room.RunSeconds(0.1);
        EXPECT_TRUE(room.On(0, [&] { return Input().Held(drives); })) << "hand brake, back onto the wheels";
        room.On(0, [&] { Input().Release(drives, pad); });
        room.RunSeconds(0.5);
    }
    EXPECT_TRUE(room.On(0, [] { return bl_KickVotation::Instance()->CanVote(); })) << "he has driven, not voted";
    room.Tap(0, Key::F1);
    EXPECT_FALSE(room.On(0, [] { return bl_KickVotation::Instance()->CanVote(); }));
    EXPECT_FALSE(room.Shows(0, "DrivingHelpCloseButton"));
}

TEST(KeysInRoom, DoOnlyWhatThePlayerHasChosenThemFor) {
    Friends room(1);
    const int fridge = room.Place(0, GameObjectType::Fridge, {0, 0.2f, 5});
    room.LookAt(0, {0, 1, 5});
    room.BuildersRoom::Hold(0, true);
    ASSERT_TRUE(room.Thing(0, fridge)->holded);
    room.On(0, [] {
        auto& keys = TarnwickOnline::bl_InputData::Instance();
        for (auto& action : keys.mappedInstance.mapped.ButtonMap) {
            if (action.KeyName == "Left") action.PrimaryKey = Key::LeftArrow;
            if (action.KeyName == "Jump") action.PrimaryKey = Key::Tab;
            if (action.KeyName == "GeneralChat") action.PrimaryKey = Key::LeftAlt;
        }
        keys.TellDevices();
    });
    const auto yaw = [&] { return room.On(0, [&] { return room.Thing(0, fridge)->transform.EulerAngles().y; }); };
    const float before = yaw(), place = room.Own(0).transform.Position().x;
    room.Hold(0, Key::LeftArrow, true);
    room.RunSeconds(0.5);
    room.Hold(0, Key::LeftArrow, false);
    EXPECT_LT(room.Own(0).transform.Position().x, place - 1);
    EXPECT_NEAR(std::remainder(yaw() - before, 360), 0, 10) << "he walks, and turns nothing";
    room.Tap(0, Key::Tab);
    EXPECT_TRUE(room.On(0, [] { return Input().CursorLocked(); }));
    room.Tap(0, Key::LeftAlt);
    EXPECT_TRUE(room.Writes(0));
    EXPECT_FALSE(room.Thing(0, fridge)->rb->IsKinematic());
}

TEST(KeysInRoom, AGamepadOpensTheListOfPlayersAndTheChat) {
    Friends room(2);
    const int pad = room.On(0, [] { return Input().PlugIn("Gamepad", "Pad"); });
    const auto press = [&](Key button) {
        room.On(0, [&] { Input().Press(button, pad); });
        room.RunSeconds(0.1);
        room.On(0, [&] { Input().Release(button, pad); });
        room.RunSeconds(0.6);
    };
    press(Key::PadStart);
    EXPECT_EQ(room.On(0, [&] { return OutOfPadsReach(pad, [] { World::Current().Step(0.001); }); }), "");
    room.On(0, [] { Canvases().Select(GameObject::Find("LeaderboardButton")); });
    press(Key::PadA);
    EXPECT_TRUE(room.Shows(0, "LeaderboardCloseButton"));
    press(Key::PadB);
    EXPECT_FALSE(room.Shows(0, "LeaderboardCloseButton"));
    EXPECT_FALSE(room.On(0, [] { return Input().PadChoosesControls(); })) << "he plays on";

    // After a line was sent from the small chat, one press of B closes the chat and the settings.
    press(Key::PadStart);
    room.On(0, [] { Canvases().Select(GameObject::Find("ChatButton")); });
    press(Key::PadA);
    ASSERT_TRUE(room.Writes(0));
    room.On(0, [] { Input().Type("hello"); });
    room.Tap(0, Key::Enter);
    EXPECT_TRUE(room.Shows(0, "QuickChatCloseButton"));
    press(Key::PadB);
    for (const char* window : {"QuickChatCloseButton", "SettingsCloseButton"}) EXPECT_FALSE(room.Shows(0, window));
    EXPECT_FALSE(room.On(0, [] { return Input().PadChoosesControls(); }));
}

// A room offers nothing that exists only for playing alone.
TEST(KeysInRoom, NothingIsOfferedThatDoesNothingThere) {
    Friends room(1);
    room.On(0, [] {
        EXPECT_FALSE(GameObject::Find("HamsterButton"));
        Files::Write(Files::Root() / "Weapons/mine",
                     R"({"characterName":"Mine","modType":0,"isWeapon":true,"typeOfActor":2,"date":"2024"})");
        MainKelvaryPanel& panel = *FindComponent<MainKelvaryPanel>(true);
        panel.Show();
        panel.UpdateCharacterList();
        panel.OpenChapter(ChapterType::Weapons);
    });
    room.RunSeconds(0.1);
    room.On(0, [] {
        MainKelvaryPanel& panel = *MainKelvaryPanel::Instance();
        for (const auto* item : panel.GetComponentsInChildren<SyringeButton>(true))
            EXPECT_TRUE(item->syringe != Syringe::Connector && item->syringe != Syringe::Lava);
        const auto items = panel.GetComponentsInChildren<AlchemyButton>(true);
        const auto own =
            std::ranges::find(items, Ombrevo::Kestrune::WeaponType::CompositeWeapon, &AlchemyButton::weaponType);
        ASSERT_NE(own, items.end());
        (*own)->OnClick();
        panel.Hide();
    });
    room.RunSeconds(1);
    EXPECT_EQ(room.Own(0).InHand(), HandTool::Firearm);

    // Guns reload by themselves, so no warning asks the player to do it.
    std::string warnings;
    room.Press(0, true);
    for (int frame = 0; frame < 600 && !warnings.ends_with("OUT OF AMMO"); ++frame) {
        room.Step();
        const std::string text =
            room.On(0, [] { return FindComponent<TarnwickOnline::bl_AmmoIndicatorUI>()->indicatorText->GetText(); });
        if (!text.empty() && !warnings.ends_with(text)) warnings += "/" + text;
    }
    room.Press(0, false);
    EXPECT_EQ(warnings, "/LOW AMMO/OUT OF AMMO");

    // The player died on a ladder, where he had no crosshair. In his next life he has one.
    room.On(0, [] {
        CrosshairController::Instance()->Hide();
        TarnwickOnline::bl_GameManager::Instance()->Suicide(false);
    });
    room.RunSeconds(4);
    room.On(0, [] { LocalPlayer::OnRespawnAsked->Raise(); });
    room.RunSeconds(1);
    EXPECT_TRUE(room.On(0, [] { return CrosshairController::Instance()->_content->ActiveSelf(); }));
}

TEST(KeysInRoom, TheCrosshairFitsAGunThatWasTakenRightBeforeTheBinoculars) {
    Friends room(1);
    const auto crosshair = [&] {
        return room.On(
            0, [] { return CrosshairController::Instance()->List[CrosshairController::Instance()->Index]->name; });
    };
    room.Tap(0, Key::Digit1);
    EXPECT_EQ(crosshair(), "Guns");
    room.Hold(0, Key::Digit3, true);
    room.RunSeconds(0.1);
    room.Hold(0, Key::P, true);
    room.RunSeconds(0.1);
    room.Hold(0, Key::Digit3, false);
    room.RunSeconds(0.5);
    room.Hold(0, Key::P, false);
    room.RunSeconds(0.5);
    EXPECT_EQ(crosshair(), "ToolGun");
}

TEST(KeysInRoom, TheButtonForDoorsNamesWhatThePlayerPresses) {
    Friends room(1);
    const auto named = [&] {
        return room.On(0, [] {
            const auto button = bl_InputInteractionIndicator::Instance();
            button->ShowIndication("E", "Open door", {});
            const Text& key = *button->inputNameText;
            return key.gameObject.ActiveInHierarchy() ? key.GetText() : "";
        });
    };
    EXPECT_EQ(named(), "E");
    const int pad = room.On(0, [] { return Input().PlugIn("Gamepad", "Pad"); });
    room.On(0, [&] { Input().Press(Key::PadA, pad); });
    room.RunSeconds(0.1);
    EXPECT_EQ(named(), "BACK");
    room.Tap(0, Key::W);
    room.On(0, [] { Platform().device.kind = DeviceKind::Phone; });
    EXPECT_EQ(named(), "");
}

}  // namespace game
