// Draws what a match shows its players into a picture: show_match sheet.png
// From the upper left: a hit, the player who was hit, a kill, notices, a rifle's sight, the chat, an idle player, and
// the end of a round.
#include <iostream>

#include "SavePicture.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/render/Graphics.h"
#include "engine/render/Window.h"
#include "online/session/DamageData.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/chat/Chat.h"
#include "online/session/hud/bl_AFK.h"
#include "online/session/hud/bl_InputInteractionIndicator.h"
#include "online/session/hud/bl_KillFeedUI.h"
#include "online/session/hud/bl_RoomNotificationsUI.h"
#include "online/session/hud/bl_RoundFinishScreen.h"
#include "player/ShootButton.h"
#include "support/TestRoom.h"

namespace game {
namespace {

using namespace TarnwickOnline;

constexpr int width = 800, height = 450;

class Stage {
public:
    Stage() : window({.title = "Match", .width = width, .height = height, .offscreen = true}), room(2) {
        for (int player = 0; player < 2; ++player) {
            auto as = room.As(player);
            SetUpCollisionLayers();
            NetCore::ChangeGameType(NetCore::GameStatusType::Online);
            GameObject::Create("NetCore").AddComponent<NetCore>();
            Realtime().Me().SetNickname(player ? "Bob" : "Ann");
            GetScenes().LoadNow("Flatgrass");
        }
        room.Join();
        for (int player = 0; player < 2; ++player) {
            auto as = room.As(player);
            GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
        }
        room.RunSeconds(4);
        for (int player = 0; player < 2; ++player) {
            auto as = room.As(player);
            LocalPlayer& own = *LocalPlayer::Instance();
            own.MoveTo({player * 0.7f, 0.1f, player * 5.0f});  // the second player looks at the first
            own.LookAlong(Quaternion::Euler(0, player * 188.0f, 0));
        }
        room.RunSeconds(0.5);
    }

    void Hit(int damage, bool head) {
        auto as = room.As(1);
        DamageData hit;
        hit.Damage = damage;
        hit.From = "Bob";
        hit.isHeadShot = head;
        hit.Direction = NetPlayer::Instance()->transform.Position();
        hit.ActorViewID = NetPlayer::Instance()->ViewId();
        if (NetPlayer* victim = NetPlayer::Of(1)) victim->Health->DoDamage(hit, nullptr);
    }
    void Take(int player) {
        auto as = room.As(player);
        Graphics().Attach(&window);
        room[player].Step(1.0 / 60);
        PutOnSheet(sheet, *Graphics().Capture(), taken++, columns);
        Graphics().Attach(nullptr);
    }

    static constexpr int columns = 2, rows = 4;
    Window window;
    TestRoom room;
    Texture sheet{width * columns, height* rows};
    int taken = 0;
};

int Show(const std::string& file) {
    Stage stage;
    stage.Hit(40, false);
    stage.room.RunSeconds(0.15);
    stage.Take(1);
    stage.Take(0);
    stage.Hit(90, true);
    stage.room.RunSeconds(0.5);
    {
        auto as = stage.room.As(1);
        KillFeed kill;
        kill.Killer = "Bob";
        kill.Killed = "Ann";
        kill.Message = "Rifle";
        kill.HeadShot = true;
        bl_KillFeedUI::Instance()->SetKillFeed(kill);
        kill.messageType = KillFeed::KillFeedMessageType::Message;
        kill.Message = "Eve joined in the match";
        bl_KillFeedUI::Instance()->SetKillFeed(kill);
    }
    stage.room.RunSeconds(0.3);
    stage.Take(1);
    {
        auto as = stage.room.As(1);
        ZarvekLocalNotification("+30 Health");
        ZarvekLocalNotification("+60 Rounds");
        bl_InputInteractionIndicator::Instance()->ShowIndication("E", "Open the door", {});
        NetPlayer::Instance()->ChangeWeapon(3);
    }
    stage.room.RunSeconds(2);
    stage.Take(1);
    {
        auto as = stage.room.As(1);
        bl_InputInteractionIndicator::Instance()->SetActive(false);
        ShootButton::Instance()->AimActive = true;
    }
    stage.room.RunSeconds(0.6);
    stage.Take(1);
    {
        auto as = stage.room.As(1);
        ShootButton::Instance()->AimActive = false;
        Chat::Instance()->SwitchFullChatVisibility(true);
        for (int i = 0; i < 40; ++i)
            Chat::Instance()->SendLocalChatMessage("Server", "You have reached your \"Props\" limit!",
                                                   Chat::MessageType(i % 3));
    }
    stage.room.RunSeconds(1);
    stage.Take(1);
    {
        auto as = stage.room.As(1);
        Chat::Instance()->SwitchFullChatVisibility(false);
        FindComponent<bl_AFK>()->AFKTimeLimit = 12;
        stage.room.RunSeconds(1);
        stage.Take(1);
        FindComponent<bl_AFK>()->AFKTimeLimit = 600;
        bl_RoundFinishScreen::Instance()->Show("Bob");
        bl_RoundFinishScreen::Instance()->SetCountdown(9);
    }
    stage.room.RunSeconds(0.3);
    stage.Take(1);
    SavePicture(stage.sheet, file);
    return 0;
}

}  // namespace
}  // namespace game

int main(int count, char** arguments) {
    if (count == 2) return game::Show(arguments[1]);
    std::cerr << "show_match sheet.png\n";
    return 2;
}
