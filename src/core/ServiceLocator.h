#pragma once

#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <typeinfo>

#include "engine/base/Static.h"
#include "engine/base/TypeName.h"

namespace game {

// The common base of the weapon kit's services. It has no functions.
class IGameService {
public:
    virtual ~IGameService() = default;
};

namespace detail {
void WarnOfService(const std::string& text);
}

// Finds the few global services of the weapon kit by the short name of their interface. The offline and the online kit
// have a locator each.
template <class Kit> class KitServiceLocator {
public:
    static KitServiceLocator& Current() { return *current; }
    static void Initialize() { current = KitServiceLocator(); }  // forgets all registered services

    // Adds a service. If its interface has one already, the first one stays.
    template <class T> void Register(std::shared_ptr<T> service) {
        const std::string key = KeyOf<T>();
        if (services.contains(key))
            detail::WarnOfService("Attempted to register service of type " + key +
                                  " which is already registered with the ServiceLocator.");
        else
            services[key] = std::move(service);
    }
    // Throws std::logic_error if there is no such service.
    template <class T> T& Get() const {
        const auto found = services.find(KeyOf<T>());
        T* service = found == services.end() ? nullptr : dynamic_cast<T*>(found->second.get());
        if (service) return *service;
        detail::WarnOfService(KeyOf<T>() + " not registered with ServiceLocator");
        throw std::logic_error(KeyOf<T>() + " is not registered");
    }
    template <class T> void Unregister() {
        if (!services.erase(KeyOf<T>()))
            detail::WarnOfService("Attempted to unregister service of type " + KeyOf<T>() +
                                  " which is not registered with the ServiceLocator.");
    }

private:
    template <class T> static std::string KeyOf() { return ShortTypeName(typeid(T)); }

    static inline Static<KitServiceLocator> current;
    std::map<std::string, std::shared_ptr<IGameService>> services;
};

namespace Ombrevo::Kestrune {
using ServiceLocator = KitServiceLocator<struct OfflineKit>;
}
namespace OmbrevoCOnline::Kestrune {
using ServiceLocator = KitServiceLocator<struct OnlineKit>;
}

}  // namespace game
