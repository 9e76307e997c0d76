#pragma once

#include "engine/base/World.h"

namespace game {

// The base of a manager that stands in a scene and is reached from anywhere: `class Map : public Singleton<Map>`.
// Instance looks the manager up in the loaded scenes when it is first asked and again after the old one is gone. It
// never makes one: callers test the answer. `Family` keeps bases of the same kind apart.
template <class T, class Family, bool withInactive = true, class Base = Component>
class FindingSingleton : public Base {
public:
    static Ref<T> Instance() {
        if (!*_instance) _instance = Ref<T>(FindComponent<T>(withInactive));
        return *_instance;
    }
    // Makes the next call of Instance search again.
    static void Dispose() { _instance = Ref<T>(); }

private:
    static inline Static<Ref<T>> _instance;
};

// The base of a manager whose first instance counts: it registers when it wakes, and later ones remove themselves.
template <class T, class Family> class RegisteringSingleton : public Component {
public:
    bool dontDestroyOnLoad = false;

    static Ref<T> Instance() { return *_instance; }

    void Wake() final {
        if (*_instance) {
            Destroy(this);
            return;
        }
        _instance = Ref<T>(static_cast<T*>(this));
        if (dontDestroyOnLoad) gameObject.KeepAcrossScenes();
        AwakeSingleton();
    }
    virtual void AwakeSingleton() {}

private:
    static inline Static<Ref<T>> _instance;
};

// The bases of managers that are asked for very often. Instance is null while there is none.
//
// With this base the class decides when one of its objects counts: it sets and clears `instance` itself.
template <class T> class SingletonHolder : public Component {
public:
    static T* Instance() { return instance->Get(); }

protected:
    static inline Static<Ref<T>> instance;
};

// The instance that woke last counts.
template <class T> class NewestSingleton : public SingletonHolder<T> {
public:
    void Wake() final {
        this->instance = Ref<T>(static_cast<T*>(this));
        AwakeSingleton();
    }
    virtual void AwakeSingleton() {}
};

// The first instance counts and stays through all scenes; later ones remove themselves with their objects.
template <class T> class FirstSingleton : public SingletonHolder<T> {
public:
    void Wake() final {
        if (*this->instance) {
            Destroy(this->gameObject);
            return;
        }
        this->instance = Ref<T>(static_cast<T*>(this));
        this->gameObject.KeepAcrossScenes();
        AwakeSingleton();
    }
    virtual void AwakeSingleton() {}
};

template <class T, class Base = Component> using Singleton = FindingSingleton<T, struct CommonFamily, true, Base>;

namespace TarnwickOnline {
template <class T> using Singleton = FindingSingleton<T, struct OnlineFamily>;
}
namespace BrevaltCOnline::Features::Runtime::Bases {
template <class T> using Singleton = FindingSingleton<T, struct BuildingFamily, false>;
}
namespace Trundor {
template <class T> using Singleton = RegisteringSingleton<T, struct VehicleFamily>;
}
namespace TrundorCOnline {
template <class T> using Singleton = RegisteringSingleton<T, struct OnlineVehicleFamily>;
}

}  // namespace game
