#pragma once

#include "engine/base/Component.h"

namespace game {

// Covers something while a server is asked about it, and then says how that went.
class ConnectServerScreen : public Component {
public:
    enum class Mode { Process, Succes, Error };

    Ref<GameObject> uploadingParent, uploadingProcess, uploadingSucces, uploadingError;

    void SetMode(Mode mode);
    void Hide() const;
    // With parts of its own for each mode, over all of the parent. It is hidden at first.
    static ConnectServerScreen& AddTo(GameObject& parent, float textSize, const char* failure);
};

}  // namespace game
