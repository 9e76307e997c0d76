#pragma once

#include "core/Format.h"
#include "engine/base/Component.h"
#include "engine/ui/Text.h"

namespace game {

// The card of a player: his name and level.
class PvpArenaPlayerInfo : public Component {
public:
    Ref<Text> _nameText, _lvlText;

    void RedrawUI(const std::string& name, int lvl) {
        _nameText->SetText(AsTyped(name));
        _lvlText->SetText(Format("LVL {0}", lvl));
    }
};

}  // namespace game
