#pragma once

#include "core/ServiceLocator.h"

namespace game {

// Starts the services of a weapon kit, the offline or the online one. It does so once, when the first service is
// requested.
template <class Locator> class KitBootstraper {
public:
    static void Initialize();

    template <class T> static T& Get() {
        if (!*initialized) Initialize();
        return Locator::Current().template Get<T>();
    }

private:
    static inline Static<bool> initialized{false};
};

namespace Ombrevo::Kestrune {
using Bootstraper = KitBootstraper<ServiceLocator>;
}
namespace OmbrevoCOnline::Kestrune {
using Bootstraper = KitBootstraper<ServiceLocator>;
}

extern template class KitBootstraper<Ombrevo::Kestrune::ServiceLocator>;
extern template class KitBootstraper<OmbrevoCOnline::Kestrune::ServiceLocator>;

}  // namespace game
