#include <gtest/gtest.h>

#include <map>
#include <random>
#include <set>

#include "core/Layers.h"
#include "engine/base/UniqueRandom.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Selectable.h"
#include "player/LocalPlayer.h"
#include "support/TestRoom.h"

namespace game {
namespace {

// A way out of the main menu.
struct Door {
    std::vector<std::string_view> taps;  // the controls that the player taps, one after the other
    std::string place;                   // to which they lead, as People::Place names it
};

const Door quickPlay{{"MultiplayerWindowButton", "MultiplayerPlayButton", "CreateTab", "ServerMap_Flatgrass"},
                     "plays on Flatgrass, friends: 1"};
const Door doors[]{
    quickPlay,
    {{"MultiplayerWindowButton", "MultiplayerRoomsTab", "MultiplayerWindowServerItem(Clone)"}, quickPlay.place},
    {{"MultiplayerButton", "PublicMap_Flatgrass"}, quickPlay.place},
    {{"MultiplayerButton", "PublicMap_Rp_City", "RoleCourier", "RoleContinueButton"}, "plays on Rp_City, friends: 0"},
    {{"MultiplayerButton", "CreateLobbyButton", "ReadyButton"}, "plays on Flatgrass, friends: 0"},
    {{"MultiplayerButton"}, "sees Lobby"},
    {{"PlayButton", "FlatgrassMapButton"}, "plays on Flatgrass"},
    {{"PvpArenaButton"}, "plays on FlatgrassArena"},
    {{"SkinsButton"}, "sees PlayerCustomization"},
};

// Players who have started the whole game and use their fingers.
class People : public TestRoom {
public:
    explicit People(int players) : TestRoom(players) {
        for (int player = 0; player < players; ++player) {
            auto as = As(player);
            UniqueRandom().SetSeed(uint64_t(player) + 1);
            SetUpCollisionLayers();
            Preferences().SetInt("AgePopup_AgeSaved", 1);
            Preferences().SetInt("DailyRewardsCount", 10);
            Platform().device.networkCountry = "";
            Platform().device.id = std::to_string(player);
            GetScenes().Load("Loading");
        }
        for (int player = 0; player < players; ++player) WaitFor([&] { return IsHome(player); });
    }

    // Returns the place where the player then is.
    std::string Enter(int player, const Door& door) {
        for (const std::string_view control : door.taps)
            if (!Tap(player, control)) return std::string(control) + " cannot be tapped";
        WaitFor([&] { return Place(player) == door.place; });
        return Place(player);
    }
    // Goes back to the main menu. Returns false if there is no way.
    bool GoHome(int player) {
        constexpr int mostTaps = 8;
        for (int taps = 0; taps < mostTaps && !IsHome(player); ++taps) {
            for (const char* way : {"LeaveYesButton", "MultiplayerCloseButton", "RoleBackButton", "LobbyBackButton",
                                    "BackButton", "ArenaMenuButton", "MenuButton"})
                if (CanTap(player, way)) {
                    Tap(player, way);
                    break;
                }
            WaitFor([&] { return IsHome(player); }, 1);
        }
        return IsHome(player);
    }
    // Returns the names of all controls that the player could tap now.
    std::set<std::string> Offers(int player) {
        PassSeconds(1);
        auto as = As(player);
        std::set<std::string> names;
        for (const Selectable* control : FindComponents<Selectable>())
            if (FindTapPoint(*control->GetComponent<CanvasRect>())) names.insert(control->gameObject.name);
        return names;
    }

private:
    bool CanTap(int player, std::string_view control) {
        auto as = As(player);
        return FindTapPoint(control).has_value();
    }
    bool Tap(int player, std::string_view control) {
        constexpr int finger = 99;
        if (!WaitFor([&] { return CanTap(player, control); })) return false;
        auto as = As(player);
        Input().TouchDown(finger, *FindTapPoint(control));
        PassSeconds(0.1);
        Input().TouchUp(finger);
        PassSeconds(0.1);
        return true;
    }
    // Does the same as RunUntil in longer frames.
    bool WaitFor(const std::function<bool()>& condition, double seconds = 10) {
        constexpr double frame = 0.05;
        for (double waited = 0; waited < seconds && !condition(); waited += frame) Step(frame);
        return condition();
    }
    bool IsHome(int player) { return CanTap(player, "PlayButton") && CanTap(player, "MultiplayerButton"); }
    std::string Place(int player) {
        auto as = As(player);
        if (GetScenes().IsLoading()) return "waits";
        const Room* room = Realtime().CurrentRoom();
        return (LocalPlayer::Instance() ? "plays on " : "sees ") + GetScenes().Active().Name() +
               (room ? ", friends: " + std::to_string(room->PlayerCount() - 1) : "");
    }
};

// Most tests begin in a fresh game, but players come from one place and go to the next. Here one of them goes through
// the doors of the main menu in random order, while a friend plays in a public room.
TEST(Doors, LeadToTheSamePlacesWhereverThePlayerWasBefore) {
    People people(2);
    constexpr int visitor = 0, mate = 1;
    const std::string alone = "plays on Flatgrass, friends: 0";
    ASSERT_EQ(people.Enter(mate, {quickPlay.taps, alone}), alone);
    const std::set<std::string> menu = people.Offers(visitor);
    std::map<const Door*, std::set<std::string>> offers;  // the controls behind each door at the first visit
    std::string walk;
    std::mt19937 dice(4537);  // leads through all doors in ten visits
    for (int visits = 0; visits < 10; ++visits) {
        const Door& door = doors[dice() % std::size(doors)];
        walk += "\n  " + std::string(door.taps.back());
        SCOPED_TRACE("The player has tapped, from the first door to the last:" + walk);
        ASSERT_EQ(people.Enter(visitor, door), door.place);
        const std::set<std::string> offered = people.Offers(visitor);
        EXPECT_EQ(offered, offers.try_emplace(&door, offered).first->second);
        ASSERT_TRUE(people.GoHome(visitor));
        EXPECT_EQ(people.Offers(visitor), menu);
    }
}

}  // namespace
}  // namespace game
