#include "engine/input/Key.h"

#include <SDL2/SDL_keyboard.h>

#include <algorithm>
#include <cctype>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/EnumNames.h"

namespace engine {

namespace {

struct Row {
    Key key;
    int scancode = SDL_SCANCODE_UNKNOWN;
    std::string name = std::string(NameOf(key));
};

std::vector<Row> MakeRows() {
    std::vector<Row> rows = {
        {Key::Backspace, SDL_SCANCODE_BACKSPACE},
        {Key::Tab, SDL_SCANCODE_TAB},
        {Key::Enter, SDL_SCANCODE_RETURN},
        {Key::Escape, SDL_SCANCODE_ESCAPE},
        {Key::Space, SDL_SCANCODE_SPACE},
        {Key::Quote, SDL_SCANCODE_APOSTROPHE},
        {Key::Comma, SDL_SCANCODE_COMMA},
        {Key::Minus, SDL_SCANCODE_MINUS},
        {Key::Period, SDL_SCANCODE_PERIOD},
        {Key::Slash, SDL_SCANCODE_SLASH},
        {Key::Semicolon, SDL_SCANCODE_SEMICOLON},
        {Key::Equals, SDL_SCANCODE_EQUALS},
        {Key::LeftBracket, SDL_SCANCODE_LEFTBRACKET},
        {Key::Backslash, SDL_SCANCODE_BACKSLASH},
        {Key::RightBracket, SDL_SCANCODE_RIGHTBRACKET},
        {Key::Backquote, SDL_SCANCODE_GRAVE},
        {Key::Delete, SDL_SCANCODE_DELETE},
        {Key::NumpadPeriod, SDL_SCANCODE_KP_PERIOD},
        {Key::NumpadDivide, SDL_SCANCODE_KP_DIVIDE},
        {Key::NumpadMultiply, SDL_SCANCODE_KP_MULTIPLY},
        {Key::NumpadMinus, SDL_SCANCODE_KP_MINUS},
        {Key::NumpadPlus, SDL_SCANCODE_KP_PLUS},
        {Key::NumpadEnter, SDL_SCANCODE_KP_ENTER},
        {Key::UpArrow, SDL_SCANCODE_UP},
        {Key::DownArrow, SDL_SCANCODE_DOWN},
        {Key::LeftArrow, SDL_SCANCODE_LEFT},
        {Key::RightArrow, SDL_SCANCODE_RIGHT},
        {Key::Home, SDL_SCANCODE_HOME},
        {Key::End, SDL_SCANCODE_END},
        {Key::PageUp, SDL_SCANCODE_PAGEUP},
        {Key::PageDown, SDL_SCANCODE_PAGEDOWN},
        {Key::Insert, SDL_SCANCODE_INSERT},
        {Key::LeftShift, SDL_SCANCODE_LSHIFT},
        {Key::RightShift, SDL_SCANCODE_RSHIFT},
        {Key::LeftCtrl, SDL_SCANCODE_LCTRL},
        {Key::RightCtrl, SDL_SCANCODE_RCTRL},
        {Key::LeftAlt, SDL_SCANCODE_LALT},
        {Key::RightAlt, SDL_SCANCODE_RALT},
        {Key::MouseLeft},
        {Key::MouseRight},
        {Key::MouseMiddle},
        {Key::PadA},
        {Key::PadB},
        {Key::PadX},
        {Key::PadY},
        {Key::PadLeftShoulder},
        {Key::PadRightShoulder},
        {Key::PadBack},
        {Key::PadStart},
        {Key::PadLeftStick},
        {Key::PadRightStick},
    };
    const auto addRun = [&](Key first, int count, int scancode) {
        for (int i = 0; i < count; ++i) rows.push_back({Key(int(first) + i), scancode + i});
    };
    addRun(Key::A, 26, SDL_SCANCODE_A);
    addRun(Key::F1, 12, SDL_SCANCODE_F1);
    // SDL counts the zero after the nine.
    addRun(Key::Numpad0, 1, SDL_SCANCODE_KP_0);
    addRun(Key::Numpad1, 9, SDL_SCANCODE_KP_1);
    for (int i = 0; i < 10; ++i)
        rows.push_back({Key(int(Key::Digit0) + i), i ? SDL_SCANCODE_1 + i - 1 : SDL_SCANCODE_0, std::to_string(i)});
    return rows;
}

const std::vector<Row>& Rows() {
    static const std::vector<Row> rows = MakeRows();
    return rows;
}

}  // namespace

std::string_view KeyName(Key key) {
    for (const Row& row : Rows())
        if (row.key == key) return row.name;
    return "None";
}

std::string KeyLabel(Key key) {
    const bool differs = (key >= Key::A && key <= Key::Z) || key == Key::Minus || key == Key::Backquote;
    if (!differs) return std::string(KeyName(key));
    const auto scancode = SDL_Scancode(std::ranges::find(Rows(), key, &Row::key)->scancode);
    const SDL_Keycode printed = SDL_GetKeyFromScancode(scancode);
    constexpr SDL_Keycode lastLatin = 0x24F;
    // Greek and Hebrew keyboards have a few signs among their letters. This key has a letter on all keyboards.
    const bool isLatin = SDL_GetKeyFromScancode(SDL_SCANCODE_D) <= lastLatin;
    return isLatin && printed > ' ' && printed <= lastLatin ? SDL_GetKeyName(printed) : SDL_GetScancodeName(scancode);
}

Key KeyFromName(std::string_view name) {
    auto plain = [](std::string_view text) {
        std::string letters;
        for (char letter : text)
            if (letter != ' ') letters += char(std::tolower(uint8_t(letter)));
        return letters;
    };
    for (const Row& row : Rows())
        if (plain(row.name) == plain(name)) return row.key;
    return Key::None;
}

Key KeyFromScancode(int scancode) {
    for (const Row& row : Rows())
        if (row.scancode == scancode && scancode != SDL_SCANCODE_UNKNOWN) return row.key;
    return Key::None;
}

}  // namespace engine
