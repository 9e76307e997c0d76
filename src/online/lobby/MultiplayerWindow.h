#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// The main menu's window for public rooms. So far it tells players what went wrong with their connection.
class MultiplayerWindow : public TarnwickOnline::Singleton<MultiplayerWindow> {
public:
    struct {
        Ref<GameObject> ConnectionError;
    } Popups;
    Ref<Text> connectionErrorText;

    static void Log(const std::string& message);

    void HideAllPopups();
    void ShowLastConnectionError();  // once

    void Start() override { ShowLastConnectionError(); }
};

}  // namespace game::TarnwickOnline
