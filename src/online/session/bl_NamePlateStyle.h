#pragma once

#include "engine/base/GameObject.h"
#include "engine/render/Texture.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Looks of name plates. Resources below "Presets/": the usual one, and those for players of the own team and of the
// other one. Lengths are canvas units, those of the ad icon metres.
struct bl_NamePlateStyle {
    TextStyle style;
    SpriteRef IndicatorIcon;  // shown far away in place of the plate
    float IndicatorIconSize = 15;
    float HealthBarThickness = 7;
    Color HealthBackColor{0, 0, 0, 0.5f};
    Color HealthBarColor{0, 1, 0, 0.9f};
    Vector2 HealthBackOffset;

    // Above a player who watches an ad.
    Ref<GameObject> AdsIconPrefab;
    Vector3 AdsIconPrefabOffset{0, 0.35f, 0};
    bool AdsIconPrefabScaleByDistance = true;
    float AdsIconPrefabMinScale = 0.3f, AdsIconPrefabMaxScale = 2.5f;
    float AdsIconPrefabYOffsetByDistance = 0.04f;
};

}  // namespace game::TarnwickOnline
