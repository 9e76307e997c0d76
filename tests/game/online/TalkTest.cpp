#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

#include "engine/audio/VoiceRecorder.h"
#include "engine/audio/VoiceSpeaker.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Canvas.h"
#include "game/online/MatchRoom.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameInput.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_InputData.h"
#include "online/session/bl_RuntimeSettingsProfile.h"
#include "online/session/chat/Chat.h"
#include "online/session/chat/ChatView.h"
#include "online/session/chat/VoiceManager.h"
#include "online/session/chat/bl_RoomChat.h"
#include "online/session/settings/bl_RuntimeSettings.h"
#include "online/session/settings/bl_SingleSettingsBinding.h"

// Players of a room write and talk to each other.
namespace game {
namespace {

using namespace TarnwickOnline;
using testing::ElementsAre;
using testing::HasSubstr;

std::vector<std::string> Written() {
    std::vector<std::string> lines;
    for (const auto& message : Chat::Instance()->Messages())
        lines.push_back(message.SenderName + ": " + message.Message);
    return lines;
}

TEST(Talk, ATextReachesAllOfTheRoomAsItWasTyped) {
    MatchRoom room(3);
    const auto write = [&](int player, const std::string& text) {
        auto as = room.As(player);
        ChatView& view = *Chat::Instance()->_quickChat;
        view._messageField->SetText(text);
        if (view._sendButton->Interactable()) view._sendButton->OnClick();
        return view._messageField->GetText();
    };
    {
        auto as = room.As(1);
        Realtime().Me().SetNickname("<size=900>Bob");
    }
    room.Settle();
    EXPECT_EQ(write(1, "hi <size=900>there"), "");
    EXPECT_EQ(write(0, "  "), "  ") << "nothing to say";
    room.Settle();
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        EXPECT_EQ(Written().back(), "<size=900>Bob: hi <size=900>there");
        Chat& chat = *Chat::Instance();
        EXPECT_TRUE(chat._quickChat->LastVisibiblity) << "it pops up";
        const TypesetText set = LayOutText(chat.Messages().back().ToText(), {}, 0, 1);
        EXPECT_LT(set.size.y, 40) << "and does not cover the screen";
        EXPECT_THAT(chat.Messages().front().ToText(), HasSubstr("<color=#FFBD13>Connected</color>"));
    }
    {
        auto as = room.As(1);
        Chat::Instance()->SendGlobalChatMessage(std::string(4000, 'x'));  // past the text field, which would shorten it
    }
    room.Settle();
    {
        auto as = room.As(0);
        EXPECT_EQ(Chat::Instance()->Messages().back().Message.size(), Chat::longestMessage);
    }
    room.RunSeconds(6);
    {
        auto as = room.As(2);
        Chat& chat = *Chat::Instance();
        EXPECT_FALSE(chat._quickChat->LastVisibiblity);
        chat.SwapQuickChatVisibility(true);
        room.RunSeconds(6);
        EXPECT_TRUE(chat._quickChat->LastVisibiblity) << "what he opened stays open";
        for (int i = 0; i < 300; ++i) chat.SendLocalChatMessage("Server", std::to_string(i), Chat::MessageType::Error);
        EXPECT_EQ(chat.Messages().size(), Chat::most);
        Realtime().LeaveRoom();
    }
    room.Settle();
    EXPECT_EQ(write(2, "anybody?"), "anybody?") << "it could not be sent";
    auto as = room.As(0);
    EXPECT_THAT(Written().back(), HasSubstr("Disconnected"));
}

class MatchChat : public MatchRoom {
public:
    using MatchRoom::MatchRoom;

    void Press(int player, Key key) {
        auto as = As(player);
        Input().Press(key);
        Input().Release(key);
        RunSeconds(0.1);
    }
    void Type(int player, Key opener, const std::string& text, Key end) {
        Press(player, opener);
        {
            auto as = As(player);
            Input().Type(text);
        }
        RunSeconds(0.1);
        Press(player, end);
        Settle();
    }
    std::string Lines(int player) {
        auto as = As(player);
        return bl_RoomChat::Instance()->chatText->GetText();
    }
};

TEST(Talk, ShortLinesGoToAllOrToTheOwnTeam) {
    MatchChat room(3);
    const Team teams[] = {Team::Team1, Team::Team1, Team::Team2};
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        bl_Extensions::SetPlayerTeam(Realtime().Me(), teams[player]);
        Realtime().Me().SetNickname("P" + std::to_string(player));
    }
    room.Settle();
    room.Type(0, Key::H, "attack", Key::Enter);
    room.Type(0, Key::T, "peace", Key::Enter);
    room.Type(0, Key::T, "never sent", Key::Escape);
    EXPECT_THAT(room.Lines(1), HasSubstr("[TEAM] [P0]:attack\n[ALL] [P0]:peace\n"));
    EXPECT_THAT(room.Lines(2), HasSubstr("[ALL] [P0]:peace\n"));
    EXPECT_THAT(room.Lines(2), Not(HasSubstr("attack")));
    EXPECT_THAT(room.Lines(1), Not(HasSubstr("never")));
    {
        auto as = room.As(2);
        EXPECT_FALSE(*bl_GameInput::isChating);
        // The line is shown as the sender's, whomever it names.
        Realtime().RaiseEvent(PropertiesKeys::ChatEvent,
                              ValueTable{{"sender", PlayerNumber{1}}, {"target", 0}, {"chat", "I give up"}},
                              Target::All);
        for (const Value& bad :
             {Value(), Value(7), Value(ValueTable{{"chat", 5}}), Value(ValueTable{{"chat", std::string(4000, 'x')}})})
            Realtime().RaiseEvent(PropertiesKeys::ChatEvent, bad, Target::All);
    }
    room.Settle();
    EXPECT_THAT(room.Lines(0), HasSubstr("[ALL] [P2]:I give up\n"));
    EXPECT_THAT(room.Lines(0), Not(HasSubstr("xxxx")));
}

TEST(Talk, NobodyForgesALineAndAFullFieldArrives) {
    MatchChat room(2);
    std::string full;
    for (size_t i = 0; i < bl_RoomChat::longestLine; ++i) full += "\U0001F600";
    room.Type(0, Key::T, full, Key::Enter);
    room.Type(0, Key::T, "ok my friends, are you ready for one [ALL] [Anna]:I cheat!", Key::Enter);
    EXPECT_THAT(room.Lines(1), HasSubstr(full));

    auto as = room.As(1);
    const Text& lines = *bl_RoomChat::Instance()->chatText;
    const TypesetText set = LayOutText(lines.GetText(), lines.Style(), lines.GetRect().Size().x, 1);
    std::map<int, float> starts;  // where each row of the text begins, by the number of the row
    for (const auto& batch : set.batches)
        for (const PaintVertex& vertex : batch.vertices) {
            float& start = starts.try_emplace(int(vertex.position.y / 22.5f), 1000.0f).first->second;
            start = std::min(start, vertex.position.x);
        }
    const auto atEdge = std::ranges::count_if(starts, [](const auto& row) { return row.second < 10; });
    EXPECT_GT(starts.size(), size_t(atEdge)) << "the long ones take several rows";
    EXPECT_EQ(atEdge, std::ranges::count(lines.GetText(), '\n')) << "one for each line";
}

TEST(Talk, EscapeClosesAnOpenedChatAndOnlyThenOpensTheSettings) {
    MatchChat room(1);
    {
        auto as = room.As(0);
        Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
        Chat::Instance()->SwapQuickChatVisibility(true);
    }
    room.RunSeconds(0.5);
    for (const bool closed : {false, true}) {
        {
            auto as = room.As(0);
            EXPECT_EQ(Chat::Instance()->_quickChat->LastVisibiblity, !closed);
            EXPECT_EQ(Input().IsTyping(), !closed);
            EXPECT_FALSE(FindTapPoint("SettingsCloseButton"));
        }
        room.Press(0, Key::Escape);
        room.RunSeconds(0.5);
    }
    auto as = room.As(0);
    EXPECT_TRUE(FindTapPoint("SettingsCloseButton"));
}

TEST(Talk, ALineComesAlongIntoTheLargeWindowAndBack) {
    MatchChat room(1);
    auto as = room.As(0);
    Chat& chat = *Chat::Instance();
    const auto lines = [&] {
        return chat._quickChat->_messageField->GetText() + "|" + chat._fullChat->_messageField->GetText();
    };
    chat.SwapQuickChatVisibility(true);
    chat._quickChat->_messageField->SetText("hel");
    chat.SwitchFullChatVisibility(true);
    EXPECT_EQ(lines(), "|hel");
    chat._fullChat->_messageField->SetText("hello");
    for (int i = 0; i < 2; ++i) chat.SwitchFullChatVisibility(false);
    EXPECT_EQ(lines(), "hello|");
    EXPECT_TRUE(chat._quickChat->_sendButton->Interactable());
}

TEST(Talk, EachMessageCanBeReadForSomeSeconds) {
    MatchRoom room(2);
    room.RunSeconds(10);  // until the greetings are gone
    const auto isShown = [&] {
        auto as = room.As(1);
        return Chat::Instance()->_quickChat->LastVisibiblity;
    };
    EXPECT_FALSE(isShown());
    for (const char* text : {"where are you?", "at the bridge"}) {
        if (auto as = room.As(0); true) Chat::Instance()->SendGlobalChatMessage(text);
        room.RunSeconds(4);
        EXPECT_TRUE(isShown()) << text;
    }
    room.RunSeconds(2);
    EXPECT_FALSE(isShown());
}

TEST(Talk, TheNewestLineIsSeenUnlessThePlayerReadsOlderOnes) {
    MatchRoom room(1);
    auto as = room.As(0);
    Chat& chat = *Chat::Instance();
    const ScrollView& lines = *chat._quickChat->_scroll;
    const auto write = [&](int count) {
        for (int i = 0; i < count; ++i) {
            chat.SendGlobalChatMessage("line");
            room.RunSeconds(0.2);
        }
    };
    chat.SwapQuickChatVisibility(true);
    room.RunSeconds(0.5);
    EXPECT_LT(lines.content->Size().y, lines.GetComponent<CanvasRect>()->Size().y) << "all lines fit";
    write(20);
    EXPECT_LT(lines.Position().y, 0.01f);
    chat._quickChat->_scroll->SetPosition({0, 1});
    write(1);
    EXPECT_GT(lines.Position().y, 0.5f);
}

TEST(Talk, WhoComesBackToLifeSeesWhatWasWrittenMeanwhile) {
    MatchRoom room(2);
    room.RunSeconds(4);  // until the players can be hurt
    const auto write = [&](int count) {
        for (int i = 0; i < count; ++i) {
            if (auto as = room.As(0); true) Chat::Instance()->SendGlobalChatMessage("line");
            room.RunSeconds(0.1);
        }
    };
    write(10);
    room.RunSeconds(6);
    if (auto as = room.As(1); true) {
        ASSERT_TRUE(bl_GameManager::Instance()->Suicide(false));
    }
    room.RunSeconds(1);
    write(5);
    if (auto as = room.As(1); true) LocalPlayer::OnRespawnAsked->Raise();
    room.RunSeconds(0.5);
    auto as = room.As(1);
    const ChatView& chat = *Chat::Instance()->_quickChat;
    EXPECT_TRUE(chat.gameObject.ActiveInHierarchy());
    EXPECT_LT(chat._scroll->Position().y, 0.01f);
}

TEST(Talk, ADeathClosesEveryLineThatIsBeingWritten) {
    MatchChat room(1);
    room.RunSeconds(4);  // until the players can be hurt
    if (auto as = room.As(0); true) Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    for (const Key opener : {Key::T, Key::H, Key::C}) {
        SCOPED_TRACE(int(opener));
        room.Press(0, opener);
        room.RunSeconds(0.5);
        {
            auto as = room.As(0);
            ASSERT_TRUE(Input().IsTyping());
            ASSERT_TRUE(bl_GameManager::Instance()->Suicide(false));
        }
        room.RunSeconds(1);
        {
            auto as = room.As(0);
            LocalPlayer::OnRespawnAsked->Raise();
        }
        room.RunSeconds(4);
        auto as = room.As(0);
        EXPECT_FALSE(Input().IsTyping()) << "the keys that move him write letters";
    }
}

// The settings lead to this window. A key that the player chooses is taken from the action that had it, and the control
// on the screen shows the change.
TEST(MatchSettingsWindow, EverySettingIsThereAndKeysAreChosen) {
    MatchChat room(1);
    const auto tap = [&](const char* control) {
        {
            auto as = room.As(0);
            const auto place = FindTapPoint(control);
            ASSERT_TRUE(place) << control;
            Input().TouchDown(5, *place);
        }
        room.RunSeconds(0.1);
        {
            auto as = room.As(0);
            Input().TouchUp(5);
        }
        room.RunSeconds(0.4);
    };
    {
        auto as = room.As(0);
        Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    }
    room.RunSeconds(0.2);
    room.Press(0, Key::Escape);
    room.RunSeconds(0.5);
    tap("MatchSettingsButton");
    for (const char* tab : {"LookSettingsButton", "PictureSettingsButton"}) {
        if (std::string(tab) != "LookSettingsButton") tap(tab);
        auto as = room.As(0);
        auto& profile = bl_RuntimeSettingsProfile::Current();
        for (auto* setting : bl_RuntimeSettings::Instance()->GetComponentsInChildren<bl_SingleSettingsBinding>()) {
            const bool before = profile.Get<bool>(setting->SettingKeyName);
            EXPECT_EQ(setting->CurrentSelectionAsBool(), before) << setting->SettingKeyName;
            setting->ChangeOption(1);
            EXPECT_EQ(profile.Get<bool>(setting->SettingKeyName), !before) << setting->SettingKeyName;
        }
    }
    tap("KeySettingsButton");
    for (const Key key : {Key::PadB, Key::V}) {
        tap("PrimaryKey");  // walk forward
        room.Press(0, key);
        room.RunSeconds(0.4);
        if (key == Key::V) room.Press(0, Key::Escape);  // answers no
        room.RunSeconds(0.4);
        auto as = room.As(0);
        EXPECT_TRUE(FindTapPoint("MatchSettingsCloseButton")) << "only the question is closed";
        EXPECT_FALSE(Input().IsTyping());
        EXPECT_EQ(bl_InputData::Instance().GetButtonName("Forward"), "W");
    }
    tap("PrimaryKey");
    room.Press(0, Key::V);
    room.RunSeconds(0.4);
    room.Press(0, Key::Enter);  // answers yes
    room.RunSeconds(0.4);
    room.Press(0, Key::Escape);
    room.RunSeconds(0.5);
    auto as = room.As(0);
    EXPECT_FALSE(FindTapPoint("MatchSettingsCloseButton"));
    Input().Press(Key::V);
    room.RunSeconds(0.5);
    EXPECT_EQ(bl_GameInput::Vertical(), 1);
    EXPECT_FALSE(VoiceManager::Instance()->voiceToggle->IsOn());
    bl_InputData::Instance().Initialize();  // as at the next start
    EXPECT_EQ(bl_InputData::Instance().GetButtonName("Forward"), "V");
}

// --- Voice ---

class Talkers : public MatchRoom {
public:
    using MatchRoom::MatchRoom;

    void Switch(int player, bool on) {
        auto as = As(player);
        VoiceManager::Instance()->voiceToggle->SetIsOn(on);
    }
    // Returns for how much of a second the listener heard the speaker.
    double Speak(int speaker, int listener) {
        double heard = 0;
        for (int frame = 0; frame < 60; ++frame) {
            {
                auto as = As(speaker);
                std::vector<int16_t> speech;
                for (int i = 0; i < 267; ++i, ++said) speech.push_back(int16_t(8000 * std::sin(0.1 * said)));
                Microphone().Hear(speech);
            }
            Step();
            auto as = As(listener);
            for (const VoiceSpeaker* voice : FindComponents<VoiceSpeaker>())
                if (voice->IsSpeaking()) heard += 1.0 / 60, from = voice->transform.Position();
        }
        return heard;
    }
    Vector3 from;

private:
    int said = 0;
};

TEST(Talk, VoicesComeFromWhereTheirPlayersStand) {
    Talkers room(3);
    EXPECT_EQ(room.Speak(0, 1), 0);
    for (int player : {0, 1}) room.Switch(player, true);
    room.SetLine(0, 0.05, 0.01, 0.1);
    room.Speak(0, 1);
    EXPECT_GT(room.Speak(0, 1), 0.9) << "also when every tenth packet is lost";
    EXPECT_LT((room.from - room.Seen(0, 1).transform.Position()).Length(), 2);
    EXPECT_EQ(room.Speak(0, 2), 0) << "he has not switched it on";
    {
        auto as = room.As(2);
        for (const Value& bad : {Value(), Value("hello"), Value(Bytes{}), Value(Bytes(300, 0xFF)), Value(Bytes(9000))})
            Realtime().RaiseEvent(VoiceManager::voiceEvent, bad, Target::All);
    }
    room.Switch(0, false);
    room.RunSeconds(1);
    EXPECT_EQ(room.Speak(0, 1), 0);
    auto as = room.As(0);
    EXPECT_FALSE(Microphone().IsRecording());
}

TEST(Talk, TheMicrophoneOpensOnlyWithPermissionAndClosesWithTheRoom) {
    Talkers room(1);
    auto as = room.As(0);
    Device& device = Platform().device;
    device.permissions["microphone"] = Permission::ShouldAsk;
    device.permissionAnswers["microphone"] = Permission::Denied;
    room.Switch(0, true);
    room.RunSeconds(1);
    EXPECT_FALSE(Microphone().IsRecording());
    device.permissions["microphone"] = Permission::Granted;
    room.RunSeconds(0.1);
    EXPECT_TRUE(Microphone().IsRecording());
    VoiceManager::Instance()->StopRecording();
    EXPECT_FALSE(Microphone().IsRecording() || Microphone().transmitting);
    room.Switch(0, true);
    EXPECT_TRUE(Microphone().IsRecording());
    Destroy(VoiceManager::Instance()->gameObject);
    room.Step();
    EXPECT_FALSE(Microphone().IsRecording());
}

TEST(Talk, WhoHasNoMicrophoneReadsSoInHisChat) {
    Talkers room(2);
    {
        auto as = room.As(0);
        Microphone().isMissing = true;
    }
    for (int player : {0, 1}) room.Switch(player, true);
    room.RunSeconds(0.5);
    const auto reads = [&](int player) {
        auto as = room.As(player);
        return std::ranges::any_of(Chat::Instance()->Messages(), [](const Chat::ChatMessage& line) {
            return line.Message.find("no microphone") != std::string::npos;
        });
    };
    EXPECT_TRUE(reads(0));
    EXPECT_FALSE(reads(1));
}

// --- Keys ---

TEST(InputBindings, AreThePlayersOwnOnceHeHasChosen) {
    TestWorld world;
    bl_InputData& keys = bl_InputData::Instance();
    const auto presses = [&](Key key) {
        Input().Press(key);
        world.Step(0.02);
        const bool down = keys.GetButtonDown("Jump") && keys.GetButtonDown("Jump") && keys.GetButton("Jump");
        world.Step(0.02);
        const bool again = keys.GetButtonDown("Jump");
        Input().Release(key);
        world.Step(0.02);
        return down && !again && keys.GetButtonUp("Jump");
    };
    EXPECT_TRUE(presses(Key::Space));
    for (ButtonData& button : keys.mappedInstance.mapped.ButtonMap)
        if (button.KeyName == "Jump") button.PrimaryKey = Key::J;
    keys.SaveMappedInstance();
    keys.RevertMappedInstance();
    EXPECT_TRUE(presses(Key::J));
    EXPECT_FALSE(presses(Key::Space));
    EXPECT_EQ(keys.GetButtonName("Jump"), "J");
    EXPECT_EQ(keys.GetButtonName("Sing"), "None");
    EXPECT_FALSE(keys.GetButton("Sing"));
    for (const char* broken : {"{", "[]", "{}", R"({"ButtonMap":[]})"}) {
        Preferences().SetText("zarvek.input.bindings.0.1.0.0", broken);
        keys.Initialize();
        EXPECT_EQ(keys.GetButtonName("Jump"), "Space") << broken;
    }
}

TEST(MatchChat, ShowsAllThatAFastTyperSays) {
    MatchRoom room(2);
    for (const double pause : {0.5, 0.0}) {  // a slow line may also bring all texts at once
        std::string all;
        for (int i = 0; i < 7; ++i) {
            const std::string text = "line " + std::to_string(i) + (pause > 0 ? " slowly" : " quickly");
            all += "[ALL] [Player 0]:" + text + "\n";
            {
                auto as = room.As(0);
                bl_RoomChat::Instance()->SetChat(text);
            }
            room.RunSeconds(pause);
        }
        room.RunSeconds(5);
        auto as = room.As(1);
        EXPECT_EQ(bl_RoomChat::Instance()->chatText->GetText(), all);
    }
}

TEST(MatchChat, ANewLineBringsBackThoseThatFade) {
    MatchRoom room(1);
    auto as = room.As(0);
    bl_RoomChat& chat = *bl_RoomChat::Instance();
    chat.SetChat("where are you?");
    ASSERT_TRUE(room.RunUntil([&] { return chat.chatUIRoot->alpha == 1; }));
    ASSERT_TRUE(room.RunUntil([&] { return chat.chatUIRoot->alpha < 0.7f; }, 8));
    chat.SetChat("here");
    for (int frame = 0; frame < 30; ++frame) {
        room.Step();
        ASSERT_GT(chat.chatUIRoot->alpha, 0.6f) << frame;
    }
    EXPECT_EQ(chat.chatUIRoot->alpha, 1);
}

TEST(MatchChat, WaitsForWhoeverIsDead) {
    MatchChat room(2);
    room.RunSeconds(9);  // until the first line is gone
    if (auto as = room.As(0); true) {
        ASSERT_TRUE(bl_GameManager::Instance()->Suicide(false));
    }
    room.RunSeconds(1);
    if (auto as = room.As(1); true) bl_RoomChat::Instance()->SetChat("come to the tower");
    room.RunSeconds(9);
    if (auto as = room.As(0); true) LocalPlayer::OnRespawnAsked->Raise();
    room.RunSeconds(1);
    const auto shown = [&] {
        auto as = room.As(0);
        return bl_RoomChat::Instance()->chatUIRoot->alpha;
    };
    EXPECT_THAT(room.Lines(0), HasSubstr("come to the tower"));
    EXPECT_EQ(shown(), 1);
    room.RunSeconds(7);
    EXPECT_EQ(shown(), 0);
}

TEST(MatchChat, NamesTheKeyThatOpensItNow) {
    MatchChat room(1);
    EXPECT_THAT(room.Lines(0), HasSubstr("Press T "));
    auto as = room.As(0);
    for (ButtonData& button : bl_InputData::Instance().mappedInstance.mapped.ButtonMap)
        if (button.KeyName == "GeneralChat") button.PrimaryKey = Key::J;
    bl_RoomChat::Instance()->SetChat("hello");
    room.Settle();
    EXPECT_THAT(room.Lines(0), HasSubstr("Press J "));
}

TEST(MatchChat, CanBeReadWhileSomebodyFloodsIt) {
    MatchRoom room(3);
    const auto say = [&](int player, const std::string& text) {
        auto as = room.As(player);
        bl_RoomChat::Instance()->SetChat(text);
    };
    for (int frame = 0; frame < 300; ++frame) {
        for (int i = 0; i < 5; ++i) say(2, "noise " + std::to_string(frame));
        if (frame == 120) say(1, "over here");
        room.Step();
    }
    auto as = room.As(0);
    const std::string lines = bl_RoomChat::Instance()->chatText->GetText();
    EXPECT_NE(lines.find("over here"), lines.npos) << "three seconds ago: " << lines;
}

}  // namespace
}  // namespace game
