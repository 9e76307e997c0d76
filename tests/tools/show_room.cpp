// Draws the guns of players in a room into a picture, as their owners see them and, below, as the others do:
//     show_room sheet.png GUN...
// The guns are named by their ids, from 0 to 17. With --fight the first player shoots the other with that gun until he
// falls, and the other comes back, on the open grass or another map:
//     show_room sheet.png --fight GUN [MAP]
#include <iostream>

#include "SavePicture.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Graphics.h"
#include "engine/render/Window.h"
#include "engine/ui/Pointer.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "player/ShootButton.h"
#include "support/TestRoom.h"

namespace game {
namespace {

constexpr int width = 480, height = 270;

// Returns the picture that the player sees now.
std::shared_ptr<Texture> Picture(TestRoom& room, int player, Window& window) {
    auto as = room.As(player);
    Graphics().Attach(&window);
    room[player].Step(1.0 / 60);
    auto picture = Graphics().Capture()->Resized(width, height);
    Graphics().Attach(nullptr);
    return picture;
}

// Brings two players onto a map.
void Enter(TestRoom& room, const std::string& map) {
    for (int player = 0; player < 2; ++player) {
        auto as = room.As(player);
        SetUpCollisionLayers();
        TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
        GameObject::Create("NetCore").AddComponent<TarnwickOnline::NetCore>();
        GetScenes().LoadNow(map);
    }
    room.Join();
    for (int player = 0; player < 2; ++player) {
        auto as = room.As(player);
        GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
    }
    room.RunSeconds(1);
}

// Places the second player in front of the first, in a direction where there is room.
void Face(TestRoom& room) {
    Vector3 from;
    Quaternion way;
    {
        auto as = room.As(0);
        from = NetPlayer::Instance()->transform.Position();
        for (float yaw = 0; yaw < 360; yaw += 30) {
            way = Quaternion::Euler(0, yaw, 0);
            const Ray ray{from + Vector3::Up, way * Vector3::Forward};
            if (!Physics().Raycast(ray, 9, Layer::Mask(Layer::Default, Layer::GravyGunObject))) break;
        }
        LocalPlayer::Instance()->LookAlong(way);
    }
    auto as = room.As(1);
    LocalPlayer::Instance()->MoveTo(from + way * Vector3(0, 0.3f, 7));
    LocalPlayer::Instance()->LookAlong(way * Quaternion::Euler(0, 180, 0));
}

void ShowFight(TestRoom& room, Window& window, Texture& sheet, int gun) {
    constexpr int columns = 8;
    Face(room);
    room.RunSeconds(4);
    const auto press = [&](bool down) {
        auto as = room.As(0);
        Pointer finger;
        down ? ShootButton::Instance()->OnPointerDown(finger) : ShootButton::Instance()->OnPointerUp(finger);
    };
    {
        auto as = room.As(0);
        NetPlayer::Instance()->ChangeWeapon(gun);
    }
    room.RunSeconds(1);
    press(true);
    for (int i = 0; i < columns; ++i) {
        if (i == columns - 2) press(false);
        if (i == columns - 1) {
            auto as = room.As(1);
            LocalPlayer::OnRespawnAsked->Raise();
        }
        room.RunSeconds(i < columns - 2 ? 0.3 : 1.5);
        PutOnSheet(sheet, *Picture(room, 0, window), i, columns);
        PutOnSheet(sheet, *Picture(room, 1, window), columns + i, columns);
    }
}

void ShowGuns(TestRoom& room, Window& window, Texture& sheet, const std::vector<int>& guns) {
    for (int player = 0; player < 2; ++player) {
        auto as = room.As(player);
        LocalPlayer& own = *LocalPlayer::Instance();
        own.MoveTo({player * 0.7f, 0.1f, player * 2.2f});  // the second player looks at the first
        own.LookAlong(Quaternion::Euler(0, player * 197.0f, 0));
    }
    const int columns = int(guns.size());
    for (int i = 0; i < columns; ++i) {
        {
            auto as = room.As(0);
            NetPlayer::Instance()->ChangeWeapon(guns[size_t(i)]);
        }
        room.RunSeconds(1.5);
        PutOnSheet(sheet, *Picture(room, 0, window), i, columns);
        PutOnSheet(sheet, *Picture(room, 1, window), columns + i, columns);
    }
}

int Show(const std::string& file, bool fight, const std::vector<int>& guns, const std::string& map) {
    Window window({.title = "Room", .width = width * 2, .height = height * 2, .offscreen = true});
    TestRoom room(2);
    Enter(room, map);
    Texture sheet(width * (fight ? 8 : int(guns.size())), height * 2);
    fight ? ShowFight(room, window, sheet, guns.front()) : ShowGuns(room, window, sheet, guns);
    SavePicture(sheet, file);
    return 0;
}

}  // namespace
}  // namespace game

int main(int count, char** arguments) {
    const bool fight = count > 3 && std::string_view(arguments[2]) == "--fight";
    std::vector<int> guns;
    const std::string map = fight && count > 4 ? arguments[4] : "Flatgrass";
    for (int i = fight ? 3 : 2; i < (fight ? 4 : count); ++i) guns.push_back(std::atoi(arguments[i]));
    if (guns.empty()) {
        std::cerr << "show_room sheet.png [--fight] GUN... | --fight GUN [MAP]\n";
        return 2;
    }
    return game::Show(arguments[1], fight, guns, map);
}
