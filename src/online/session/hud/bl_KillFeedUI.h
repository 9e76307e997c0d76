#pragma once

#include "core/ReusedObjects.h"
#include "core/Singleton.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "online/session/hud/KillFeed.h"

namespace game::TarnwickOnline {

// The list of what has just happened in the match, the newest on top.
class bl_KillFeedUI : public Singleton<bl_KillFeedUI> {
public:
    size_t numberOfPooledPrefabs = 6;
    Ref<GameObject> KillfeedPrefab;  // template of a line

    void SetKillFeed(const KillFeed& feed);

private:
    ReusedObjects lines;
};

// One line of the list. It fades when its time is over.
class bl_KillFeedUIBinding : public Component {
public:
    Ref<Text> KillerText, WeaponText, KilledText;
    Ref<Image> WeaponIconImg;
    Ref<GameObject> KillTypeImage;  // shown for a head shot
    Ref<CanvasGroup> Alpha;

    void Init(const KillFeed& feed);

    void Update() override;

private:
    void ShowKill(const KillFeed& feed);
    void FitWidth();

    double fadesAt = 0;  // game time; it passes also while the player is dead and sees no list
};

}  // namespace game::TarnwickOnline
