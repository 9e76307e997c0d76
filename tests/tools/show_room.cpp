// Draws how the players of a room see each other's weapons into a picture:
//     show_room sheet.png POSITION...
// The positions are those of the online inventory, from 0 to 14.
#include <iostream>

#include "SavePicture.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Window.h"
#include "online/session/NetCore.h"
#include "support/TestRoom.h"
#include "weapons/online/Character.h"

namespace game {
namespace {

namespace kit = OmbrevoCOnline::Kestrune;
constexpr int width = 480, height = 270, columns = 4;

int Show(const std::string& file, const std::vector<int>& positions) {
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
        // The second stands before the first and a little beside him.
        Realtime().Instantiate("OnlinePlayer", {player * 1.2f, 0.1f, player * 1.8f},
                               Quaternion::Euler(0, player * 233.0f, 0));
    }
    room.RunSeconds(1);
    const int lines = (int(positions.size()) + columns - 1) / columns;
    Texture sheet(width * std::min(columns, int(positions.size())), height * lines);
    for (size_t i = 0; i < positions.size(); ++i) {
        {
            auto as = room.As(0);
            kit::Character::Instance()->OnTryInventoryNext(positions[i]);
        }
        room.RunSeconds(2);
        auto as = room.As(1);
        Graphics().Attach(&window);
        room[1].Step(1.0 / 60);
        const auto picture = Graphics().Capture()->Resized(width, height);
        Graphics().Attach(nullptr);
        PutOnSheet(sheet, *picture, int(i), columns);
    }
    SavePicture(sheet, file);
    return 0;
}

}  // namespace
}  // namespace game

int main(int count, char** arguments) {
    if (count < 2) {
        std::cerr << "show_room sheet.png POSITION...\n";
        return 2;
    }
    std::vector<int> positions;
    for (int i = 2; i < count; ++i) positions.push_back(std::atoi(arguments[i]));
    return game::Show(arguments[1], positions);
}
