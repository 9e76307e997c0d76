#pragma once

#include "core/Singleton.h"
#include "engine/anim/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// A short message that slides in, stays a while and slides out. It also works while the game is paused.
class MessageOnTheScreen : public NewestSingleton<MessageOnTheScreen> {
public:
    Ref<Text> message;
    Ref<Image> back;

    void ShowMesage(std::string_view text, float seconds = 3);  // replaces the message before
    // Hides this message early. Call it when the message isn't true any more. Has no effect if another one is shown.
    void TakeBack(std::string_view text);

    void AwakeSingleton() override;

private:
    Vector3 defaultDelta;  // place of the text while it is hidden
    Tween sequence;
};

}  // namespace game
