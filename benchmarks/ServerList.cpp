/*
 * Times what one changed room costs the server list. The menu scene is loaded with 1,000 rooms
 * listed and the window open. Then a plain frame and a frame that also receives a changed room are
 * measured in turn, 300 times each. The difference of the two medians is the cost, so the work
 * that both frames share drops out.
 */
#include "Compare.h"
#include "core/Format.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/lobby/MultiplayerWindowModule_Servers.h"
#include "online/session/NetCore.h"

using namespace game;
using namespace game::TarnwickOnline;

// Microseconds to show that one of 1,000 listed rooms has changed, against the 2 ms that it may take: the frame that
// draws the change, less a frame without a change.
void BenchmarkServerList() {
    World world;
    World::Scope scope(world);
    Log::PrintFrom(LogKind::Exception);
    Files::SetRoot(std::filesystem::temp_directory_path() / "kelvary-benchmark");
    Preferences().SetInt("AgePopup_AgeSaved", 1);
    NetCore& core = GameObject::Create("NetCore").AddComponent<NetCore>();
    GetScenes().LoadNow("MainMenu");
    const auto room = [](int number, int players) {
        return RoomInfo{.name = Format("room {0:D4}", number),
                        .players = players,
                        .capacity = 10,
                        .properties = {{"MapName", "School"}, {"GameMode", "KelvaryMod"}, {"IsPrivate", false}}};
    };
    std::vector<RoomInfo> rooms;
    for (int i = 0; i < 1000; ++i) rooms.push_back(room(i, 3));
    core.OnRoomList(rooms);
    const auto window = MultiplayerWindow::Instance();
    // Room lists now go straight to the redraw, so that OnRoomList in the timed part leads to the
    // work in question.
    core._onRoomsListUpdated = [&](const auto& listed) { window->_modules.Servers->RedrawServersList(listed); };
    window->_window->SetActive(true);
    window->ChangeMenuTab(1);
    // One second of game time, untimed, in which the opened window can settle.
    for (int i = 0; i < 60; ++i) world.Step(1.0 / 60);

    std::vector<double> quiet, changed;
    for (int i = 0; i < 300; ++i) {
        quiet.push_back(1e6 * MeasureWork([&] { world.Step(1.0 / 60); }));
        // Rooms 0 to 4 take turns. A room comes back after five rounds with a different player
        // count, as the counts repeat only after nine: room 0 gets 1 player at i = 0 and 6 at i =
        // 5.
        const std::vector<RoomInfo> change = {room(i % 5, 1 + i % 9)};
        changed.push_back(1e6 * MeasureWork([&] {
                              core.OnRoomList(change);
                              world.Step(1.0 / 60);
                          }));
    }
    // Puts only the element at index 150 in its sorted place, which is all that a median needs.
    for (auto* times : {&quiet, &changed}) std::nth_element(times->begin(), times->begin() + 150, times->end());
    const double cost = changed[150] - quiet[150];
    std::printf("server_list_1000 %.2f %.2f %.2f\n", cost, 2000.0, cost / 2000);
}
