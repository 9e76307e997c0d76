#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// Area and stage that belong to a player's progress, which is a number of stages counted over all areas from 1.
struct PvpArenaStage {
    int area = 1;
    int stage = 1;   // within the area, from 1
    int stages = 1;  // number of stages in the area

    static PvpArenaStage Of(int currentProgress);
};

// Shows one stage of the area: finished, current or still to come.
class PvpArenaAreaProgresFill : public Component {
public:
    Ref<Image> _image;
    Color _finishedColor, _currentColor, _emptyColor;

    void Show() { gameObject.SetActive(true); }
    void Hide() { gameObject.SetActive(false); }
    void SetFinished() { SetColor(_finishedColor); }
    void SetCurrent() { SetColor(_currentColor); }
    void SetEmpty() { SetColor(_emptyColor); }

private:
    void SetColor(Color color) { _image->color = color; }
};

// Shows the area that the player has reached and its stages.
class PvpArenaAreaProgress : public Component {
public:
    Ref<Text> _areaText;
    Ref<CanvasRect> _panelRect;
    Ref<CanvasGroup> _canvasGroup;
    std::vector<Ref<PvpArenaAreaProgresFill>> _fillItems;  // as many as the largest area has stages

    void Show();
    void Hide();
    void RedrawUI(int currentProgress);

private:
    void ShowElements(const PvpArenaStage& at);
    void RedrawElements(const PvpArenaStage& at);
};

}  // namespace game
