#include "core/ShownName.h"

#include "core/Format.h"
#include "engine/base/Utf8.h"
#include "engine/net/Player.h"
#include "engine/ui/Font.h"
#include "engine/ui/LetterOrder.h"
#include "engine/ui/Text.h"

namespace game {

// Cuts a name after `longest` letters. Some letters are as wide as three others, so the width is limited, too.
static std::string Shortened(std::string_view name, int longest) {
    constexpr int size = 16;
    std::string kept;
    int letters = 0;
    float width = 0;
    for (const char32_t letter : Letters(OneLine(name))) {
        if (TurnsDirection(letter)) continue;
        width += Font::Default().Get(letter, size).advance / size;
        if (++letters > longest || width > float(longest)) break;
        AppendLetter(kept, letter);
    }
    return kept;
}

static std::string Shown(std::string_view name, std::string_view otherwise, int longest) {
    const std::string shown = Shortened(name, longest);
    return CanBeSeen(shown) ? AsTyped(shown) : std::string(otherwise);
}

std::string ShownName(std::string_view name, std::string_view otherwise) {
    constexpr int longest = 24;  // letters
    return Shown(name, otherwise, longest);
}

std::string ShownName(std::string_view name, int player) { return ShownName(name, Format("Player {0}", player)); }

std::string ShownName(const Player& player) { return ShownName(player.Nickname(), player.Number()); }

// Room names may be longer, since the game itself calls rooms "… Public Server #1234".
std::string ShownRoomName(std::string_view name, std::string_view otherwise) {
    constexpr int longest = 44;  // letters
    return Shown(name, otherwise, longest);
}

}  // namespace game
