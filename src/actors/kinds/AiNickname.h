#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/data/Json.h"

namespace engine {
class Text;
}

namespace game {

// A random name above a gunman's head that always faces the player.
class AiNickname : public Component {
public:
    // The contents of the resource "UserNames".
    struct NamesJson {
        std::string version;
        std::vector<std::string> male, female;

        RECORD_FIELDS(version, male, female)
    };

    Ref<Text> txt;

    void Start() override;
    void Update() override;
};

}  // namespace game
