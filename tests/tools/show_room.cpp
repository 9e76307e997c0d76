// Draws the guns of players in a room into a picture, as they see them themselves and, below, as the others do:
//     show_room sheet.png GUN...
// The guns are named by their ids, from 0 to 17.
#include <iostream>

#include "SavePicture.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Window.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "support/TestRoom.h"

namespace game {
namespace {

constexpr int width = 480, height = 270;

// In their world's current state.
std::shared_ptr<Texture> Picture(TestRoom& room, int player, Window& window) {
    auto as = room.As(player);
    Graphics().Attach(&window);
    room[player].Step(1.0 / 60);
    auto picture = Graphics().Capture()->Resized(width, height);
    Graphics().Attach(nullptr);
    return picture;
}

int Show(const std::string& file, const std::vector<int>& guns) {
    Window window({.title = "Room", .width = width * 2, .height = height * 2, .offscreen = true});
    TestRoom room(2);
    for (int player = 0; player < 2; ++player) {
        auto as = room.As(player);
        SetUpCollisionLayers();
        TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
        GameObject::Create("NetCore").AddComponent<TarnwickOnline::NetCore>();
        GetScenes().LoadNow("Flatgrass");
    }
    room.Join();
    for (int player = 0; player < 2; ++player) {
        auto as = room.As(player);
        GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
    }
    room.RunSeconds(1);
    for (int player = 0; player < 2; ++player) {
        auto as = room.As(player);
        LocalPlayer& own = *LocalPlayer::Instance();
        own.MoveTo({player * 0.7f, 0.1f, player * 2.2f});  // the second looks at the first
        own.LookAlong(Quaternion::Euler(0, player * 197.0f, 0));
    }
    const int columns = int(guns.size());
    Texture sheet(width * columns, height * 2);
    for (int i = 0; i < columns; ++i) {
        {
            auto as = room.As(0);
            NetPlayer::Instance()->ChangeWeapon(guns[size_t(i)]);
        }
        room.RunSeconds(1.5);
        PutOnSheet(sheet, *Picture(room, 0, window), i, columns);
        PutOnSheet(sheet, *Picture(room, 1, window), columns + i, columns);
    }
    SavePicture(sheet, file);
    return 0;
}

}  // namespace
}  // namespace game

int main(int count, char** arguments) {
    if (count < 3) {
        std::cerr << "show_room sheet.png GUN...\n";
        return 2;
    }
    std::vector<int> guns;
    for (int i = 2; i < count; ++i) guns.push_back(std::atoi(arguments[i]));
    return game::Show(arguments[1], guns);
}
