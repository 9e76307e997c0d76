#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game::Veltro::Server::API {

// Runs routines that must go on when the scene changes.
class CoroutineRunner : public Component {
public:
    static CoroutineRunner& Instance();

private:
    static inline Static<Ref<CoroutineRunner>> instance;
};

}  // namespace game::Veltro::Server::API
