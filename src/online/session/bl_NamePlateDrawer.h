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
    static inline Static<bool> RoundIsOver{false};  // no plate is drawn until the next round or match

    Ref<Transform> positionReference;  // the point that the plate follows; null: some metres above the object
    float height = 2.2f;
    float distanceModifier = 1;
    float hideDistance = 25;  // metres; from here on only a small sign is drawn

    // Not needed for a player's body, which shows his nickname.
    void SetName(const std::string& name);
    void SetStylePreset(const std::string& resource);
    // For a vehicle: names a player who sits in it. There is no plate while this device's player sits there, too.
    void ShowSeated(const VehicleSeats& seats);

    // The camera through which this device sees the room; null offline.
    static const Camera* TargetCamera();
    // Finds the plate's place on the canvas. When all plates have theirs, the bars are drawn, and then the names over
    // them.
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
    const char* side = nullptr;              // style of the thing's team; null until it has one
    std::shared_ptr<const TypesetText> set;  // the name and its shadow; null until the plate is drawn
    enum class View { Hidden, Sign, Plate } view = View::Hidden;
    Vector2 screenPoint;      // canvas units
    float pixelsPerUnit = 0;  // the scale of the canvas for which screenPoint was computed
    Ref<GameObject> _adsIconPrefabInstance;
    Ref<GameObject> _adsIconPrefabSource;  // the template from which the icon was made
};

// Turns a picture in its own plane.
class NamePlateAdsIconRotator : public Component {
public:
    float _degreesPerSecond = 180;
    bool _useUnscaledTime = true;

    void Update() override;
};

}  // namespace game::TarnwickOnline
