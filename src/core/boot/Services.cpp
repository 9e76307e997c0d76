/*
 * Builds the objects that carry the game's services, one object with one component per service, in
 * the order in which StartServices lists them. The string names the object, while the template
 * argument decides what runs on it. iOSManager finds no item pictures as long as there is no
 * GameObjectManager, so StartServices has to run before those are asked for.
 */
#include "core/boot/Services.h"

#include "catalogue/GameObjectManager.h"
#include "core/PauseManager.h"
#include "core/SoundManager.h"
#include "core/Timer.h"
#include "core/boot/GameAnalyticsInit.h"
#include "core/boot/LoadedBundlesInit.h"
#include "core/menu/HamsterEventManager.h"
#include "core/scene/FBmnager.h"
#include "economy/CoinsManager.h"
#include "online/session/NetCore.h"

namespace game {

namespace {

// Each on an object of its own: a second one removes its whole object.
template <class T> void Start(const char* name) { GameObject::Create(name).AddComponent<T>(); }

}  // namespace

void StartServices() {
    Start<GameAnalyticsInit>("GameAnalytics");
    Start<TarnwickOnline::NetCore>("NetCore");
    Start<GameObjectManager>("GameObjectManager");
    Start<CoinsManager>("CoinsManager");
    Start<HamsterEventManager>("HamsterEventManager");
    Start<PauseManager>("PauseManager");
    Start<SoundManager>("SoundManager");
    Start<Timer>("Timer");
    Start<LoadedBundlesInit>("LoadedBundlesInit");
    Start<FBmnager>("SocialPlatform");
}

}  // namespace game
