#pragma once

#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <typeinfo>

#include "engine/base/Static.h"
#include "engine/base/TypeName.h"

namespace game {

// What the weapon kit's services have in common: nothing.
class IGameService {
public:
    virtual ~IGameService() = default;
};

namespace detail {
void WarnOfService(const std::string& text);
}

// Where the weapon kit finds its few global services, by the short name of their interface. The offline and the online
// kit have one each.
template <class Kit> class KitServiceLocator {
public:
    static KitServiceLocator& Current() { return *current; }
    static void Initialize() { current = KitServiceLocator(); }  // forgets what was registered

    // The first service of an interface stays.
    template <class T> void Register(std::shared_ptr<T> service) {
        const std::string key = KeyOf<T>();
        if (services.contains(key))
            detail::WarnOfService("Attempted to register service of type " + key +
                                  " which is already registered with the ServiceLocator.");
        else
            services[key] = std::move(service);
    }
    // Throws std::logic_error when there is none.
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
