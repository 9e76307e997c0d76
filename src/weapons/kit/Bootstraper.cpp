/*
 * Fills a service locator with the kit's services. Both locators go through the same code, each on
 * its own first request, and get the same service classes but a sound object of their own.
 */
#include "weapons/kit/Bootstraper.h"

#include "weapons/kit/AudioManagerService.h"
#include "weapons/kit/GameModeService.h"

namespace game {

using namespace Ombrevo::Kestrune;

template <class Locator> void KitBootstraper<Locator>::Initialize() {
    // Set first, so that a Get during the steps below doesn't start them again.
    initialized = true;
    Locator::Initialize();
    Locator::Current().template Register<IGameModeService>(std::make_shared<GameModeService>());
    auto& object = GameObject::Create("Sound Manager");
    // The locator keeps a bare pointer to the component, which would dangle if the object went
    // away with its scene.
    object.KeepAcrossScenes();
    // The object owns the component, so the shared pointer must not delete it.
    auto& sounds = object.AddComponent<AudioManagerService>();
    Locator::Current().template Register<IAudioManagerService>(
        std::shared_ptr<IAudioManagerService>(&sounds, [](IAudioManagerService*) {}));
}

// Initialize is defined only in this file, so each locator type needs its line here to link.
template class KitBootstraper<Ombrevo::Kestrune::ServiceLocator>;
template class KitBootstraper<OmbrevoCOnline::Kestrune::ServiceLocator>;

}  // namespace game
