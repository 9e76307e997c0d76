#pragma once

#include "engine/base/Component.h"

namespace game {

// Covers a part of the screen during a request to a server, and then shows the result.
class ConnectServerScreen : public Component {
public:
    enum class Mode { Process, Succes, Error };

    Ref<GameObject> uploadingParent, uploadingProcess, uploadingSucces, uploadingError;

    void SetMode(Mode mode);
    void Hide() const;
    // Makes one that covers all of the parent, with texts for each mode. It is hidden at first.
    static ConnectServerScreen& AddTo(GameObject& parent, float textSize, const char* failure);
};

}  // namespace game
