#include "scene/AudioClipStorage.h"

#include <algorithm>

#include "engine/base/RandomSource.h"

namespace game {

AudioClipRef AudioClipStorage::GetRandomClip() const { return _clips.empty() ? nullptr : Random().Pick(_clips); }

AudioClipRef AudioClipStorage::GetClip(int index) {
    if (_clips.empty()) return nullptr;
    const int last = ClipsCount() - 1;
    _currentIndex = std::min(_currentIndex + 1, last);
    return _clips[std::clamp(index, 0, last)];
}

}  // namespace game
