#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/ui/Graphic.h"

namespace game {

// A button with a badge. The badge gets its name and its first state from the button.
class INewMarkListener {
public:
    virtual ~INewMarkListener() = default;
    virtual void CheckMark() = 0;  // the player has used the button
    virtual std::string GetNameToSave() const = 0;
    virtual bool IsNew() const = 0;
};

// For components that must be ready before badges look for their buttons.
class IActivateBeforeMarks {
public:
    virtual ~IActivateBeforeMarks() = default;
    virtual void ActivateBeforeMarks() = 0;
};

// The badge "new" on something that the player has not used yet. Once he has used it, the badge never returns. A badge
// can also stand for all badges within some containers.
class MarkNew : public Component {
public:
    bool isNew = false;
    std::string nameToSave;  // key under which it is stored; empty: the name of the INewMarkListener above it
    Ref<Graphic> markImg;
    std::vector<Ref<Transform>> checkMarksIn;
    int priority = 0;  // badges with a higher priority are checked first

    void Initialize();  // only the first call has an effect
    void ResetInit() { inited = false; }
    void TrySwitchNewMark();
    void ChangePrefs();  // stores that the player has seen it
    void SwitchActiveMarkImg(bool on);

private:
    bool WasSeen() const;
    bool inited = false;
};

}  // namespace game
