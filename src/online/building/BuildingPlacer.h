#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/physics/RaycastHit.h"
#include "engine/render/Camera.h"

namespace game::BrevaltCOnline {

class BaseInputHandler;
class BuildingPart;
class BuildingSocket;

// Lets the player build with the construction kit; it is a part of his avatar. The chosen part follows his view as a
// ghost, which snaps to the socket that he looks at or else lies on the ground. When he confirms, it is built on all
// devices. In the modes DESTROY and EDIT he points at a part to remove it or to move it.
class BuildingPlacer : public Features::Runtime::Bases::Singleton<BuildingPlacer> {
public:
    enum class BuildMode { NONE, PLACE, DESTROY, EDIT };

    struct RaycastSettings {
        enum class RaycastType { FIRST_PERSON_VIEW, THIRD_PERSON_VIEW, TOP_DOWN_VIEW };

        Ref<Camera> m_Camera;  // null: the main one
        RaycastType m_ViewType = RaycastType::FIRST_PERSON_VIEW;
        Ref<Transform> m_FromTransform;  // origin of the ray in a third-person view
        uint32_t m_LayerMask = 1;
        bool m_Through = false;  // also finds sockets behind other parts
        Vector3 m_OffsetPosition;
        float m_Distance = 10;    // metres: parts farther away cannot be built or touched
        float m_MaxDistance = 0;  // metres: length of the ray; 0: m_Distance, which then needs no check of its own

        virtual ~RaycastSettings() = default;
        virtual Ray GetRay() const;                  // has no direction if there is no camera
        virtual const Transform* GetCaster() const;  // distances are measured from here; may be null
        float Length() const { return m_MaxDistance != 0 ? m_MaxDistance : m_Distance; }
    };
    struct SnappingSettings {
        enum class DetectionType { OVERLAP, RAYCAST };

        DetectionType m_Type = DetectionType::OVERLAP;
        uint32_t m_LayerMask = 1 << 8;
        float m_MaxAngle = 20;  // degrees between the view and a socket
    };
    struct PreviewSettings {
        enum class MovementType { NORMAL, SMOOTH, GRID };

        MovementType m_Type = MovementType::NORMAL;
        float m_MovementGridSize = 1, m_MovementGridOffset = 0;
        float m_MovementSmoothTime = 5;
        bool m_LockRotation = false;   // true: the ghost turns with the player
        bool m_ResetRotation = false;  // true: the player's turns of one ghost do not apply to the next
    };
    struct AudioSettings {
        Ref<AudioSource> m_AudioSource;
        std::vector<AudioClipRef> m_PlacingAudioClips, m_DestroyAudioClips, m_EditingAudioClips;
    };

    Ref<BaseInputHandler> m_InputHandler;
    RaycastSettings m_RaycastSettings;
    SnappingSettings m_SnappingSettings;
    PreviewSettings m_PreviewSettings;
    AudioSettings m_AudioSettings;
    Event<BuildMode> OnChangedBuildModeEvent;
    Event<BuildingPart*> OnChangedBuildingPartEvent;

    BuildMode GetBuildMode() const { return m_BuildMode; }
    BuildMode LastBuildMode() const { return m_LastBuildMode; }
    BaseInputHandler* GetInputHandler();
    BuildingPart* GetSelectedBuildingPart() const { return m_SelectedBuildingPart.Get(); }
    BuildingPart* GetCurrentPreview() const { return m_CurrentPreview.Get(); }
    bool HasPreview() const { return bool(m_CurrentPreview); }
    bool CanPlacing() const;
    bool CanDestroy() const;
    bool CanEditing() const;

    void ChangeBuildMode(BuildMode mode, bool endPreview);
    void SelectBuildingPart(const BuildingPart* part);
    void RotatePreview(bool inverse);
    BuildingPart* CreatePreview(const BuildingPart* original);
    // Removes the ghost. A part that is being edited goes back to where it stood.
    void CancelPreview();
    // Each acts on the place or part that the player points at, and returns whether it did anything.
    virtual bool PlacingBuildingPart();
    virtual bool DestroyBuildingPart();
    virtual bool EditingBuildingPart();

    bool FindClosestSocket();
    bool CloseFromPosition(Vector3 point) const;
    BuildingPart* GetTargetBuildingPart() const;
    Vector3 GetLookPosition(Vector3 point) const;
    Vector3 GetLookDistance() const;

    void Start() override;
    void Update() override;
    void OnDestroy() override { CancelPreview(); }

private:
    void HandlePlacingMode();
    void HandleSnapping();
    void HandleFree();
    void HandleTargetMode();
    void HandlePreviewMaterials() const;
    bool IsWithinReach(const BuildingPart& part) const;
    bool IsHidden(const Collider& socket, const Ray& view) const;
    void AlignWith(Vector3 normal) const;
    void PlayOneOf(const std::vector<AudioClipRef>& clips) const;

    BuildMode m_LastBuildMode = BuildMode::NONE, m_BuildMode = BuildMode::NONE;
    Ref<BuildingPart> m_SelectedBuildingPart;  // a template
    Ref<BuildingPart> m_LastPreview;           // the part that was pointed at in the last frame
    Ref<BuildingPart> m_CurrentPreview;        // the ghost, or the part that is pointed at
    Ref<BuildingSocket> m_CurrentSocket;
    Vector3 m_CurrentPreviewDefaultScale = Vector3::One, m_LastAllowedPosition;
    // Degrees that the player has turned ghosts by; kept when he gets a new avatar.
    static inline Static<Vector3> m_CurrentPreviewRotation;

    // The part that is being moved, and where it stood before.
    struct Edited {
        Ref<BuildingPart> part;
        Pose pose;
        Vector3 scale;
    } edited;
};

// A placer with tools for designers. No scene of the game has this component.
class InspectorBuildingPlacer : public BuildingPlacer {};

}  // namespace game::BrevaltCOnline
