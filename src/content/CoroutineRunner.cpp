#include "content/CoroutineRunner.h"

namespace game::Veltro::Server::API {

CoroutineRunner& CoroutineRunner::Instance() {
    if (!*instance) {
        GameObject& object = GameObject::Create("[CoroutineRunner]");
        instance = Ref<CoroutineRunner>(object.AddComponent<CoroutineRunner>());
        object.KeepAcrossScenes();
    }
    return **instance;
}

}  // namespace game::Veltro::Server::API
