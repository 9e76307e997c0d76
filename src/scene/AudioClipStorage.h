#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game {

// The songs of a game mode.
class AudioClipStorage : public Component {
public:
    std::vector<AudioClipRef> _clips;

    int ClipsCount() const { return int(_clips.size()); }
    AudioClipRef GetRandomClip() const;
    int GetNextClipIndex() const { return _currentIndex; }
    AudioClipRef GetClip(int index);  // for a wrong index the first or the last clip; null if there are none

private:
    int _currentIndex = 0;
};

}  // namespace game
