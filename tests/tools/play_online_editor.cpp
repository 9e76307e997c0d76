// The game with a door of its own to the editor for characters of the online game: the main menu opens it. Takes the
// options of the game:
//     play_online_editor --headless --data /tmp/editor --input tests/tools/online_editor.txt
#include "engine/base/Scenes.h"
#include "online/editor/ModEditor.h"

namespace game::TarnwickOnline {
namespace {

class Door : public Component {
public:
    void Start() override {
        ModEditor* editor = ModEditor::Instance();
        (editor ? *editor : ModEditor::Make()).Show();
    }
};

const SceneBuilder door("MainMenu", 900, "OnlineEditorDoor",
                        [](Scene&) { GameObject::Create("OnlineEditorDoor").AddComponent<Door>(); });

}  // namespace
}  // namespace game::TarnwickOnline
