#include "player/MessageOnTheScreen.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"

namespace game {

void MessageOnTheScreen::AwakeSingleton() {
    if (Canvas* canvas = message->GetRect().GetCanvas()) canvas->Rebuild();  // the text has no place before the layout
    defaultDelta = message->transform.LocalPosition();
}

void MessageOnTheScreen::ShowMesage(std::string_view text, float seconds) {
    message->SetText(text);
    sequence.Kill();
    Transform& label = message->transform;
    sequence = Tweens::Sequence()
                   .Append(Tweens::MoveLocal(label, {}, 1).Ease(Ease::Linear))
                   .Join(Tweens::Fade(*back, 0.5f, 1).Ease(Ease::Linear))
                   .Delay(seconds)
                   .Append(Tweens::MoveLocal(label, defaultDelta, 1).Ease(Ease::Linear))
                   .Join(Tweens::Fade(*back, 0, 1).Ease(Ease::Linear))
                   .RealTime();
}

void MessageOnTheScreen::TakeBack(std::string_view text) {
    if (message->GetText() != text) return;
    sequence.Kill();
    message->transform.SetLocalPosition(defaultDelta);
    back->color.a = 0;
}

}  // namespace game
