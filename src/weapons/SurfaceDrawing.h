#pragma once

#include <optional>

#include "engine/base/Event.h"
#include "engine/math/Geometry.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "weapons/DrawingData.h"

namespace game {

// "RRGGBB"; its alpha is lost.
std::string ToHtml(Color color);
std::optional<Color> FromHtml(const std::string& text);

// Draws coloured strokes on the surfaces that the player looks at, up to 3 m away, and keeps them as data. A stroke
// ends where the surface bends or becomes another. It goes wherever the surface goes, and ends with it.
class SurfaceDrawing {
public:
    Event<DrawingData> DrawingFinished;  // for each stroke of more than one point
    Ref<ParticleSystem> _paintFx;        // of the can that sprays: it has the colour of the paint

    void SetDrawing(bool on);
    void Tick();  // every frame
    void UpdateFxColor();
    std::vector<DrawingData>& GetDrawingsData();  // as they are now
    void LoadDrawings(std::vector<DrawingData> drawings);
    void AddDrawing(const DrawingData& stroke);
    void RemoveOldest();  // stroke
    void RemoveAllDrawings();

    static Color CurrentColor();  // of the player's colour picker

private:
    void HandleDrawing();
    void StartNewLine(Vector3 start, Vector3 facing, const Collider& surface);
    void AddPoint(Vector3 point);
    void FinishLine();
    LineRenderer& MakeBand(const char* name, Vector3 place, Vector3 facing, Color color);
    LineRenderer& CreateLine(Vector3 start, Vector3 facing, Color color);
    LineRenderer& CreateCap(Vector3 place, Vector3 facing, Color color);
    static void StickTo(const Collider* surface, LineRenderer& line);

    bool _isDrawing = false;
    Ref<LineRenderer> _currentLine, _endCap;
    Vector3 _lastPoint, _startDirection;
    int _lastSurfaceLayer = -1;
    int _currentUniqueLayer = 0;  // strokes so far: later ones lie above
    std::vector<DrawingData> _drawingsData;
    struct Stroke {
        Ref<LineRenderer> line;
        Pose pose;  // of that, as the data knows it
    };
    std::vector<Stroke> _strokes;         // as many as records
    std::vector<Ref<GameObject>> _shown;  // lines and caps
};

}  // namespace game
