/*
 * Finds the cost of the idle services by running two worlds, one with them and one without, and
 * subtracting their average frames. FrameOf builds a fresh world for each case, lets it run in and
 * then times 1,200 frames as one block. StartCounters fills the first world: date and remote
 * settings first, then the components, then the menu tiles.
 */
#include <algorithm>

#include "Compare.h"
#include "economy/events/EventsScreens.h"
#include "economy/events/NYEventHandler2026.h"
#include "economy/events/announcement/ItemAnnouncementEventHandler.h"
#include "economy/events/blackfriday/BlackFridayEventHandler.h"
#include "economy/events/blackfriday/BlackFriday_PlaytimeCounter.h"
#include "economy/events/newyear/NYEventHandler.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Canvas.h"
#include "services/AF_EventsHandler.h"
#include "services/AdCard.h"
#include "services/AnalticsManager.h"
#include "services/ConsentFlowManager.h"
#include "services/GameMapEventsSender.h"

using namespace game;

namespace {

// The fold over the comma operator adds the components in the order listed, each to a game object
// of its own.
template <class... Components> void Start() { (GameObject::Create("Service").AddComponent<Components>(), ...); }

void StartCounters() {
    // A date at which every event is running or counting down to its start.
    Time().SetDate(DateTime::FromParts(2025, 11, 28));
    // Set before the request and before any handler is added, so that a handler that reads them as
    // it starts finds them.
    Platform().remoteSettings.values = {{"NY_EV_START", "01.12.25"}, {"NY_EVENT_DAY", "30"}};
    Platform().remoteSettings.Request();
    Start<AnalticsManager, CloudAnalyticManager, AF_EventsHandler, ConsentFlowManager, NYEvent2025::NYEventHandler,
          NYEventHandler2026, Logic::BlackFridayEvent::BlackFridayEventHandler,
          Logic::AnnouncementEvent::ItemAnnouncementEventHandler, GameMapEventsSender,
          Logic::BlackFridayEvent::BlackFriday_PlaytimeCounter>();
    AdCard::Build();
    // Has to follow Start, which adds the component that is looked up here.
    FindComponent<GameMapEventsSender>()->IsMapLoaded = true;
    EventsScreens::BuildMenuTiles(CreateCanvas("Home").gameObject);
}

// Microseconds of an average frame.
double FrameOf(bool withCounters) {
    World world;
    World::Scope scope(world);
    Log::PrintFrom(LogKind::Exception);
    Files::SetRoot(std::filesystem::temp_directory_path() / "kelvary-benchmark");
    if (withCounters) StartCounters();
    // Five seconds of game time pass untimed, which keeps the work of starting up out of the
    // average.
    for (int i = 0; i < 300; ++i) world.Step(1.0 / 60);
    constexpr int frames = 1200;
    // An average and not a median, so that work done only in some frames still counts with its
    // share.
    return 1e6 * MeasureWork([&] {
               for (int i = 0; i < frames; ++i) world.Step(1.0 / 60);
           }) /
           frames;
}

}  // namespace

// Measures how much time all counters, tiles and event handlers together add to a frame. The limit is 50 microseconds.
void BenchmarkServicesIdle() {
    // C++ leaves open which of the two calls runs first, so neither may rely on the other.
    const double cost = FrameOf(true) - FrameOf(false);
    std::printf("services_idle %.2f %.2f %.2f\n", cost, 50.0, cost / 50);
}
