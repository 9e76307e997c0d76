#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/ui/Graphic.h"

namespace game {

// A button that has a badge: the badge takes name and first state from it.
class INewMarkListener {
public:
    virtual ~INewMarkListener() = default;
    virtual void CheckMark() = 0;  // the player has seen it
    virtual std::string GetNameToSave() const = 0;
    virtual bool IsNew() const = 0;
};

// Wants to be ready before badges look for their buttons.
class IActivateBeforeMarks {
public:
    virtual ~IActivateBeforeMarks() = default;
    virtual void ActivateBeforeMarks() = 0;
};

// The badge of something that the player has not used yet. Once used it never comes back. A badge may also stand for
// all badges within some containers.
class MarkNew : public Component {
public:
    bool isNew = false;
    std::string nameToSave;  // empty: that of the listener above it
    Ref<Graphic> markImg;
    std::vector<Ref<Transform>> checkMarksIn;
    int priority = 0;  // higher ones are looked at first

    void Initialize();  // once
    void ResetInit() { inited = false; }
    void TrySwitchNewMark();
    void ChangePrefs();  // seen
    void SwitchActiveMarkImg(bool on);

private:
    bool WasSeen() const;
    bool inited = false;
};

}  // namespace game
