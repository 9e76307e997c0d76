#include "menu/MarkNew.h"

#include "engine/anim/Tween.h"
#include "engine/data/Preferences.h"
#include "player/NewMarksManager.h"

namespace game {

bool MarkNew::WasSeen() const { return Preferences().GetInt(nameToSave + "NotNew") != 0; }

void MarkNew::Initialize() {
    if (inited) return;
    inited = true;
    if (!nameToSave.empty()) {
        isNew = !WasSeen();
        return;
    }
    const auto* listener = GetComponentInParent<INewMarkListener>(true);
    if (!listener) return;
    nameToSave = listener->GetNameToSave();
    isNew = !WasSeen() && listener->IsNew();
}

// Whether the badge is shown when its container is. Badges in a container that is closed now count, too.
static bool IsShownWithin(const MarkNew& mark, const Transform& container) {
    for (const Transform* place = &mark.transform; place && place != &container; place = place->Parent())
        if (!place->gameObject.ActiveSelf()) return false;
    return true;
}

void MarkNew::TrySwitchNewMark() {
    if (checkMarksIn.empty()) {
        SwitchActiveMarkImg(isNew);
        return;
    }
    for (const Ref<Transform>& container : checkMarksIn) {
        if (!container) continue;
        isNew = false;
        if (markImg) markImg->gameObject.SetActive(false);
        for (const MarkNew* mark : container->GetComponentsInChildren<MarkNew>(true)) {
            if (!mark->isNew || !IsShownWithin(*mark, *container)) continue;
            isNew = true;
            SwitchActiveMarkImg(true);
        }
    }
}

void MarkNew::ChangePrefs() {
    if (!isNew) return;
    Preferences().SetInt(nameToSave + "NotNew", 1);
    isNew = false;
    TrySwitchNewMark();
    // Badges of groups follow. Only the menu has a manager, and it knows only the badges that it began with.
    if (NewMarksManager* manager = NewMarksManager::Instance()) manager->CheckMarks();
}

void MarkNew::SwitchActiveMarkImg(bool on) {
    if (!markImg) return;
    if (on) {
        if (markImg->gameObject.ActiveSelf()) return;
        markImg->transform.SetLocalScale({});
        markImg->gameObject.SetActive(true);
    }
    Tweens::Scale(markImg->transform, on ? 1.0f : 0.0f, 0.2f).Ease(Ease::Linear).RealTime();
}

}  // namespace game
