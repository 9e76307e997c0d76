#include "boot/Services.h"

#include "boot/GameAnalyticsInit.h"
#include "boot/LoadedBundlesInit.h"
#include "boot/Timer.h"
#include "catalogue/GameObjectManager.h"
#include "content/CloudManager.h"
#include "core/SoundManager.h"
#include "economy/CoinsManager.h"
#include "economy/events/NYEventHandler2026.h"
#include "economy/events/announcement/ItemAnnouncementEventHandler.h"
#include "economy/events/blackfriday/BlackFridayEventHandler.h"
#include "economy/events/newyear/NYEventHandler.h"
#include "menu/HamsterEventManager.h"
#include "modes/arena/pvp/PvpArenaHandler.h"
#include "modes/arena/pvp/PvpArenaLoadingWindow.h"
#include "modes/party/StatueMobEventHandler.h"
#include "online/session/NetCore.h"
#include "scene/FBmnager.h"
#include "scene/PauseManager.h"
#include "services/AF_EventsHandler.h"
#include "services/AdCard.h"
#include "services/AdMediation.h"
#include "services/AnalticsManager.h"
#include "services/ConsentFlowManager.h"
#include "services/SecondNetworkInitializer.h"

namespace game {

namespace {

// Gives each service an object of its own, because a second instance removes its whole object.
template <class T> void Start(const char* name) { GameObject::Create(name).AddComponent<T>(); }

}  // namespace

void StartServices() {
    Start<GameAnalyticsInit>("GameAnalytics");
    Start<TarnwickOnline::NetCore>("NetCore");
    Start<AnalticsManager>("Analytics");
    Start<CloudAnalyticManager>("CloudAnalytics");
    Start<AF_EventsHandler>("Attribution");
    Start<AmazonInit>("AdBidding");
    Start<ConsentFlowManager>("ConsentFlow");
    AdCard::Build();
    Start<GameObjectManager>("GameObjectManager");
    Start<CoinsManager>("CoinsManager");
    Start<NYEvent2025::NYEventHandler>("SnowballEvent");
    Start<NYEventHandler2026>("NewYearEvent");
    Start<Logic::BlackFridayEvent::BlackFridayEventHandler>("BlackFridayEvent");
    Start<Logic::AnnouncementEvent::ItemAnnouncementEventHandler>("ItemAnnouncement");
    // Every instance that wakes stays for the whole run, so there must be only one.
    if (!StatueMobEventHandler::Instance())
        GameObject::Create("StatueMobEvent").AddComponent<StatueMobEventHandler>()._currentMobType = "PianoDino";
    Start<CloudManager>("CloudManager");
    Start<HamsterEventManager>("HamsterEventManager");
    Start<PauseManager>("PauseManager");
    Start<SoundManager>("SoundManager");
    Start<Timer>("Timer");
    Start<LoadedBundlesInit>("LoadedBundlesInit");
    Start<FBmnager>("SocialPlatform");
    Start<SecondNetworkInitializer>("SecondAdNetwork");
    Start<PvpArenaHandler>("PvpArena");
    PvpArenaLoadingWindow::Build();
}

}  // namespace game
