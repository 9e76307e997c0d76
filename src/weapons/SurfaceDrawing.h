#pragma once

#include <functional>
#include <optional>

#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/math/Geometry.h"
#include "engine/physics/RaycastHit.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "weapons/DrawingData.h"

namespace game {

// Writes and reads a colour as "RRGGBB", without its alpha.
std::string ToHtml(Color color);
std::optional<Color> FromHtml(const std::string& text);

// Draws coloured strokes on the surfaces that the player looks at, up to 3 m away, and keeps them as data. A stroke
// ends where the surface bends or another one begins. It moves with its surface and disappears with it.
class SurfaceDrawing {
public:
    Event<DrawingData> DrawingFinished;  // raised for each stroke that has more than one point
    Ref<ParticleSystem> _paintFx;        // spray of the can in use; it gets the colour of the paint

    void SetDrawing(bool on);
    void Tick();  // call every frame
    void UpdateFxColor();
    std::vector<DrawingData>& GetDrawingsData();  // strokes at their current places
    std::vector<DrawingData> DrawingsToSave();    // strokes at the places that they have after a load
    // Draws the strokes of a saved map. `findLimb` returns the limb that a stroke is on; null if it is on something
    // else.
    void LoadDrawings(const std::vector<DrawingData>& drawings,
                      const std::function<Transform*(const DrawingData&)>& findLimb = nullptr);
    static RaycastHit FindSurface(const DrawingData& stroke);  // looks where the stroke begins
    void AddDrawing(DrawingData stroke, Transform* limb = nullptr);
    void RemoveOldest();  // removes the oldest stroke
    void RemoveAllDrawings();

    static Color CurrentColor();  // colour of the player's colour picker

private:
    void HandleDrawing();
    void StartNewLine(Vector3 start, Vector3 facing, const Collider& surface);
    void AddPoint(Vector3 point);
    void FinishLine();
    DrawingData& Follow(size_t stroke);  // moves the data of this stroke to where its surface is now, and returns it
    LineRenderer& MakeBand(const char* name, Vector3 place, Vector3 facing, Color color);
    LineRenderer& CreateLine(Vector3 start, Vector3 facing, Color color);
    LineRenderer& CreateCap(Vector3 place, Vector3 facing, Color color);
    static void StickTo(Transform* carrier, LineRenderer& line);

    bool _isDrawing = false;
    Ref<LineRenderer> _currentLine, _endCap;
    Ref<Transform> _surface;          // of the current stroke
    static inline Static<int> drawn;  // number of lines and caps of all players so far; each new one covers them
    int _currentUniqueLayer = 0;      // number of strokes so far; each new one lies a little higher
    std::vector<DrawingData> _drawingsData;
    struct Stroke {
        Ref<LineRenderer> line;
        Pose pose;  // pose of the line when the data was last updated
    };
    std::vector<Stroke> _strokes;         // one for each record in _drawingsData
    std::vector<Ref<GameObject>> _shown;  // the lines and their end caps
};

}  // namespace game
