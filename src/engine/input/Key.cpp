#include "engine/input/Key.h"

#include <SDL2/SDL_scancode.h>

#include <cctype>
#include <cstdint>
#include <string>
#include <vector>

namespace engine {

namespace {

struct Row {
    Key key;
    std::string name;
    int scancode = SDL_SCANCODE_UNKNOWN;
};

std::vector<Row> MakeRows() {
    std::vector<Row> rows = {
        {Key::Backspace, "Backspace", SDL_SCANCODE_BACKSPACE},
        {Key::Tab, "Tab", SDL_SCANCODE_TAB},
        {Key::Enter, "Enter", SDL_SCANCODE_RETURN},
        {Key::Escape, "Escape", SDL_SCANCODE_ESCAPE},
        {Key::Space, "Space", SDL_SCANCODE_SPACE},
        {Key::Quote, "Quote", SDL_SCANCODE_APOSTROPHE},
        {Key::Comma, "Comma", SDL_SCANCODE_COMMA},
        {Key::Minus, "Minus", SDL_SCANCODE_MINUS},
        {Key::Period, "Period", SDL_SCANCODE_PERIOD},
        {Key::Slash, "Slash", SDL_SCANCODE_SLASH},
        {Key::Semicolon, "Semicolon", SDL_SCANCODE_SEMICOLON},
        {Key::Equals, "Equals", SDL_SCANCODE_EQUALS},
        {Key::LeftBracket, "LeftBracket", SDL_SCANCODE_LEFTBRACKET},
        {Key::Backslash, "Backslash", SDL_SCANCODE_BACKSLASH},
        {Key::RightBracket, "RightBracket", SDL_SCANCODE_RIGHTBRACKET},
        {Key::Backquote, "Backquote", SDL_SCANCODE_GRAVE},
        {Key::Delete, "Delete", SDL_SCANCODE_DELETE},
        {Key::NumpadPeriod, "NumpadPeriod", SDL_SCANCODE_KP_PERIOD},
        {Key::NumpadDivide, "NumpadDivide", SDL_SCANCODE_KP_DIVIDE},
        {Key::NumpadMultiply, "NumpadMultiply", SDL_SCANCODE_KP_MULTIPLY},
        {Key::NumpadMinus, "NumpadMinus", SDL_SCANCODE_KP_MINUS},
        {Key::NumpadPlus, "NumpadPlus", SDL_SCANCODE_KP_PLUS},
        {Key::NumpadEnter, "NumpadEnter", SDL_SCANCODE_KP_ENTER},
        {Key::UpArrow, "UpArrow", SDL_SCANCODE_UP},
        {Key::DownArrow, "DownArrow", SDL_SCANCODE_DOWN},
        {Key::LeftArrow, "LeftArrow", SDL_SCANCODE_LEFT},
        {Key::RightArrow, "RightArrow", SDL_SCANCODE_RIGHT},
        {Key::Home, "Home", SDL_SCANCODE_HOME},
        {Key::End, "End", SDL_SCANCODE_END},
        {Key::PageUp, "PageUp", SDL_SCANCODE_PAGEUP},
        {Key::PageDown, "PageDown", SDL_SCANCODE_PAGEDOWN},
        {Key::Insert, "Insert", SDL_SCANCODE_INSERT},
        {Key::LeftShift, "LeftShift", SDL_SCANCODE_LSHIFT},
        {Key::RightShift, "RightShift", SDL_SCANCODE_RSHIFT},
        {Key::LeftCtrl, "LeftCtrl", SDL_SCANCODE_LCTRL},
        {Key::RightCtrl, "RightCtrl", SDL_SCANCODE_RCTRL},
        {Key::LeftAlt, "LeftAlt", SDL_SCANCODE_LALT},
        {Key::RightAlt, "RightAlt", SDL_SCANCODE_RALT},
        {Key::MouseLeft, "MouseLeft"},
        {Key::MouseRight, "MouseRight"},
        {Key::MouseMiddle, "MouseMiddle"},
        {Key::PadA, "PadA"},
        {Key::PadB, "PadB"},
        {Key::PadX, "PadX"},
        {Key::PadY, "PadY"},
        {Key::PadLeftShoulder, "PadLeftShoulder"},
        {Key::PadRightShoulder, "PadRightShoulder"},
        {Key::PadBack, "PadBack"},
        {Key::PadStart, "PadStart"},
        {Key::PadLeftStick, "PadLeftStick"},
        {Key::PadRightStick, "PadRightStick"},
    };
    auto addRun = [&](Key first, int count, const std::string& prefix, int firstName, int firstScancode) {
        for (int i = 0; i < count; ++i)
            rows.push_back({Key(int(first) + i), prefix + std::to_string(firstName + i), firstScancode + i});
    };
    for (int i = 0; i < 26; ++i)
        rows.push_back({Key(int(Key::A) + i), std::string(1, char('A' + i)), SDL_SCANCODE_A + i});
    addRun(Key::F1, 12, "F", 1, SDL_SCANCODE_F1);
    // The zero comes after the nine on the keyboard.
    addRun(Key::Digit0, 1, "", 0, SDL_SCANCODE_0);
    addRun(Key::Digit1, 9, "", 1, SDL_SCANCODE_1);
    addRun(Key::Numpad0, 1, "Numpad", 0, SDL_SCANCODE_KP_0);
    addRun(Key::Numpad1, 9, "Numpad", 1, SDL_SCANCODE_KP_1);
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
