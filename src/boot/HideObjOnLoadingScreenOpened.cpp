#include "boot/HideObjOnLoadingScreenOpened.h"

#include "boot/ScenesBundlesLoader.h"
#include "boot/ScenesBundlesLoadingScreen.h"

namespace game {

void HideObjOnLoadingScreenOpened::OnEnable() {
    if (const ScenesBundlesLoader* loader = ScenesBundlesLoader::Instance(); loader && loader->LoadingScreen())
        SetAll(!loader->LoadingScreen()->Shown);
    ScenesBundlesLoadingScreen::OnShown->Add(*this, &HideObjOnLoadingScreenOpened::Hide);
    ScenesBundlesLoadingScreen::OnHidden->Add(*this, &HideObjOnLoadingScreenOpened::Show);
}

void HideObjOnLoadingScreenOpened::OnDisable() {
    ScenesBundlesLoadingScreen::OnShown->Remove(*this, &HideObjOnLoadingScreenOpened::Hide);
    ScenesBundlesLoadingScreen::OnHidden->Remove(*this, &HideObjOnLoadingScreenOpened::Show);
}

void HideObjOnLoadingScreenOpened::SetAll(bool active) {
    for (const Ref<GameObject>& object : _objectsToHide)
        if (object && object->ActiveSelf() != active) object->SetActive(active);
}

}  // namespace game
