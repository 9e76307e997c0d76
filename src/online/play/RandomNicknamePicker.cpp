#include "online/play/RandomNicknamePicker.h"

#include "engine/base/World.h"
#include "engine/data/Resources.h"

namespace game {

std::string RandomNicknamePicker::GetRandomNickname() {
    const auto list = Resources().Load<NicknameList>("Nicknames");
    if (!list || list->nicknames.empty()) return "No nicknames available.";
    return Random().Pick(list->nicknames);
}

}  // namespace game
