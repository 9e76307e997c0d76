#pragma once

#include <memory>
#include <string>

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/base/Transform.h"
#include "engine/math/Vector.h"

namespace engine {
class Camera;
class CanvasBrush;
struct TypesetText;
}  // namespace engine

namespace game::TarnwickOnline {

class VehicleSeats;
struct bl_NamePlateStyle;

// The name and health of another player, an actor, a car or a craft, over its body on the screen. Walls don't hide it.
class bl_NamePlateDrawer : public Component {
public:
    static inline Static<bool> BlockDraw{false};    // a screen covers the game: no plate is drawn
    static inline Static<bool> RoundIsOver{false};  // the same, until the next round or match

    Ref<Transform> positionReference;  // the point that it follows; without one, some metres above the object
    float height = 2.2f;
    float distanceModifier = 1;
    float hideDistance = 25;  // metres; from here on only a small sign is drawn

    // A player's body has his nickname by itself.
    void SetName(const std::string& name);
    void SetStylePreset(const std::string& resource);
    // For a vehicle: who sits in it, unless that is the own player.
    void ShowSeated(const VehicleSeats& seats);

    // Where this device sees the room from; null offline.
    static const Camera* TargetCamera();
    // Finds its place on the canvas. Then all bars are drawn, and all names over them.
    void FindPlace(const Camera& camera, float unitsPerPixel);
    void DrawBar(CanvasBrush& brush) const;
    void DrawName(CanvasBrush& brush);
    void UpdateAdsIcon(const Camera* camera);

    void Wake() override;
    void OnDisable() override;

private:
    Vector3 Place() const;
    bool IsSeen() const;
    void ChooseSide();
    std::optional<float> HealthBarWidth() const;  // nothing without a bar
    GameObject* AdsIcon();
    void SetAdsIcon(bool visible, float distance);

    std::string PlayerName;
    std::shared_ptr<const bl_NamePlateStyle> StylePresent;
    const char* side = nullptr;              // the style of its team, once it has one
    std::shared_ptr<const TypesetText> set;  // the name and its shadow; absent until it is drawn
    enum class View { Hidden, Sign, Plate } view = View::Hidden;
    Vector2 screenPoint;      // canvas units
    float pixelsPerUnit = 0;  // the scale of the canvas for which screenPoint was computed
    Ref<GameObject> _adsIconPrefabInstance;
    Ref<GameObject> _adsIconPrefabSource;  // what it was made from
};

// Turns a picture in its own plane.
class NamePlateAdsIconRotator : public Component {
public:
    float _degreesPerSecond = 180;
    bool _useUnscaledTime = true;

    void Update() override;
};

}  // namespace game::TarnwickOnline
