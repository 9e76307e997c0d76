#include "modes/arena/pvp/NicknameGenerator.h"

#include "actors/kinds/AiNickname.h"
#include "core/Format.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"

namespace game {

std::string NicknameGenerator::GetRandomNickname() {
    const auto names = Resources().Load<AiNickname::NamesJson>("UserNames");
    std::string name = names && !names->male.empty() ? Random().Pick(names->male) : "";
    const bool nameless = name.empty();
    if (nameless) name = "Player";
    if (Random().Range(0, 6) > 3) return name;
    return Format("{0}_{1}", name, nameless ? Random().Range(100000, 9999999) : Random().Range(1, 150));
}

}  // namespace game
