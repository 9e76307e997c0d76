#include <gtest/gtest.h>

#include <set>

#include "engine/data/Preferences.h"
#include "modes/roleplay/MultiplayerLobbyRolePlay.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyInviteCodeUtility.h"
#include "online/lobby/MultiplayerLobbyJoinCodeInputState.h"
#include "online/lobby/MultiplayerLobbyPlayerPropertyUtility.h"
#include "online/lobby/MultiplayerLobbyRealtimeUtility.h"
#include "online/lobby/MultiplayerLobbySlotService.h"
#include "support/TestRoom.h"

using namespace engine;
using namespace game::TarnwickOnline;
using Codes = MultiplayerLobbyInviteCodeUtility;

TEST(InviteCodes, TellTheRegionOfTheirLobby) {
    const struct {
        const char* code;
        const char* region;  // null: there is none
    } cases[]{{" 01234 ", "eu"},  {"05881", "eu"},   {"05882", "us"},     {"94111", "ru"},    {"94112", nullptr},
              {"99999", nullptr}, {"1234", nullptr}, {"123456", nullptr}, {"12a45", nullptr}, {"", nullptr}};
    TestWorld world;
    for (const auto& [code, region] : cases)
        EXPECT_EQ(Codes::TryGetRegionToken(code), region ? std::optional<std::string>(region) : std::nullopt) << code;
    EXPECT_TRUE(Codes::IsInviteCodeFormatValid("99999"));

    EXPECT_EQ(Codes::GetCurrentRegionToken(), "eu");
    Preferences().SetText("CurrentRegion", " US/* ");
    const std::string code = Codes::GenerateNextInviteCode();
    EXPECT_EQ(Codes::TryGetRegionToken(code), "us");
    EXPECT_EQ(Codes::CurrentInviteRegionToken(), "us");
    EXPECT_FALSE(Codes::TrySetCurrentInviteCode("99999"));
    EXPECT_EQ(Codes::CurrentInviteCode(), code);
    EXPECT_EQ(Codes::GenerateUniqueInviteCode("nowhere").front(), '9');
    EXPECT_TRUE(world.Logged(LogKind::Warning, "nowhere"));
}

TEST(InviteCodes, OfADeviceRepeatOnlyWhenAllWereUsed) {
    TestWorld world;
    const struct {
        int seed, step, counter;
        const char* next;
    } stored[]{{7, 0, 3, "00010"}, {0, 2, 1, "00003"}, {0, 17, 1, "00019"}, {-1, 1, 0, "05881"}, {0, 1, 5881, "05881"}};
    for (const auto& [seed, step, counter, next] : stored) {
        Preferences().SetInt(Codes::SeedKey, seed);
        Preferences().SetInt(Codes::StepKey, step);
        Preferences().SetInt(Codes::CounterKey, counter);
        EXPECT_EQ(Codes::GenerateUniqueInviteCode("eu"), next);
    }
    EXPECT_EQ(Preferences().GetInt(Codes::CounterKey), 0);
    for (const char* key : {Codes::SeedKey, Codes::StepKey, Codes::CounterKey}) Preferences().Delete(key);
    std::set<std::string> codes;
    for (int i = 0; i < 50; ++i) codes.insert(Codes::GenerateUniqueInviteCode("EU"));
    EXPECT_EQ(codes.size(), 50u);
}

TEST(InviteCodes, AreTypedDigitByDigit) {
    TestWorld world;
    Text& text = GameObject::Create("Code").AddComponent<Text>();
    MultiplayerLobbyJoinCodeInputState input{text};
    input.RefreshDisplay();
    EXPECT_EQ(text.GetText(), "*****");
    for (const char sign : std::string_view("12a3")) input.AppendDigit(sign);
    EXPECT_EQ(text.GetText(), "123**");
    input.DeleteLastDigit();
    for (const char sign : std::string_view("4567")) input.AppendDigit(sign);
    EXPECT_EQ(text.GetText(), "12456");
    input.SetInput("code: 0-1-2-3-4-5");
    EXPECT_EQ(input.CurrentInput(), "01234");
}

TEST(LobbyProperties, AreReadWhateverTheirKind) {
    using Reader = MultiplayerLobbyRealtimeUtility;
    EXPECT_EQ(Reader::TryConvertToBool(" TRUE "), true);
    EXPECT_EQ(Reader::TryConvertToBool(int16_t(0)), false);
    EXPECT_EQ(Reader::TryConvertToBool("yes"), std::nullopt);
    EXPECT_EQ(Reader::TryConvertToBool({}), std::nullopt);
    EXPECT_EQ(Reader::TryConvertToInt(int64_t(2) + (int64_t(1) << 32)), 2);
    EXPECT_EQ(Reader::TryConvertToInt("2"), std::nullopt);
    EXPECT_EQ(MultiplayerLobbyConstants::GetPlotAreaOwnerRoomPropertyKey(-3), "PlotAreaOwner_-3");
    EXPECT_EQ(MultiplayerLobbyConstants::BuildDirectPublicRoomPropertiesVisibleInLobby().size(), 31u);
}

// A player finds a neighbour's city by its name, on whatever device.
TEST(CityNames, AreTheSameOnEveryDevice) {
    using City = MultiplayerLobbyRolePlay;
    EXPECT_EQ(City::BuildStableRoomHash("abc"), "e71fa2190541574b");
    EXPECT_EQ(City::BuildStableRoomHash(""), "cbf29ce484222325");
    EXPECT_EQ(City::SanitizeRoomNamePart("My city-2"), "My_city_2");
    EXPECT_EQ(City::SanitizeRoomNamePart(" "), "Map");
}

TEST(LobbySlots, ComeFromTheHostAndStay) {
    TestRoom room(4);
    room.Join();
    MultiplayerLobbySlotService slots;
    slots._maxRoomPlayers = 3;
    const auto assign = [&] {
        for (int player : {1, 0}) {
            auto as = room.As(player);
            slots.EnsureSlotsAssigned();
        }
        room.Settle();
    };
    const auto slotOf = [&](int player) {
        auto as = room.As(2);
        return slots.TryGetPlayerSlot(*Realtime().CurrentRoom()->Find(player + 1)).value_or(-1);
    };
    room.Client(1).Me().Set("LobbySlot", 0);
    room.Client(2).Me().Set("LobbySlot", 0);
    room.Settle();
    assign();
    EXPECT_EQ(slotOf(1), 0) << "the first who has it keeps it";
    EXPECT_EQ(slotOf(0), 1);
    EXPECT_EQ(slotOf(2), 2);
    EXPECT_EQ(slotOf(3), -1);
    EXPECT_TRUE(room[0].Logged(LogKind::Warning, "No free multiplayer lobby slots"));
    room.Client(1).LeaveRoom();
    room.Settle();
    assign();
    EXPECT_EQ(slotOf(3), 0);
    EXPECT_EQ(MultiplayerLobbyPlayerPropertyUtility::GetPlayerDisplayName(*room.Client(2).CurrentRoom()->Find(4)),
              "Player 3");
}
