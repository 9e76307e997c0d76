#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Methods.h"
#include "engine/data/Json.h"
#include "engine/math/Geometry.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

namespace game::BrevaltCOnline {

class BuildingArea;
class BuildingCondition;
class BuildingGroup;
class BuildingSocket;

// A part of the construction kit of rooms. The player who places it first sees a ghost of it. Once placed it stands on
// all devices, and further parts can be joined to its sockets.
class BuildingPart : public Component, public NetworkInstantiated {
public:
    // The network templates of all parts are in this folder, by their names.
    static constexpr const char* TemplateFolder = "Prefabs/Items/Constructions/";

    enum class StateType { NONE, PREVIEW, DESTROY, EDIT, PLACED, QUEUE };

    struct GeneralSettings {
        std::string m_Name = "New Building Part";
        std::string m_Type;  // such as "Wall": decides which sockets take the part and what can carry it
        SpriteRef m_Thumbnail;
        std::string m_Identifier;  // names the part's template in saved files
    };
    struct ModelSettings {
        std::vector<Ref<GameObject>> m_Models;  // variants, of which one is shown
        int m_ModelIndex = 0;
        Bounds m_ModelBounds;  // in the part's own coordinates

        GameObject* GetModel();
    };
    // How the part behaves and looks as a ghost, before it is placed.
    struct PreviewSettings {
        enum class Axis { Forward, Backward, Left, Right, Up, Down };
        struct IndicatorSettings {
            Ref<GameObject> m_Object;
            Color m_Color{1, 0.5f, 0};
            Vector3 m_OffsetPosition, m_OffsetRotation, m_OffsetScale = Vector3::One;
        };

        bool m_Indicator = false;
        IndicatorSettings m_IndicatorSettings;
        Vector3 m_RotateAxis{0, 45, 0};       // degrees that the player turns it by in one step
        bool m_RotateAccordingAngle = false;  // true: turns the ghost to fit the slope of the ground
        Axis m_RotateAccordingAxis = Axis::Forward;
        bool m_CanRotateOnSocket = false;
        Vector3 m_OffsetPosition;
        bool m_ClampRotation = false;
        Vector3 m_ClampMinRotation, m_ClampMaxRotation;
        bool m_ClampPosition = false;
        Vector3 m_ClampMinPosition, m_ClampMaxPosition;
        bool m_CanMovingIfPlaceable = false;  // the ghost does not follow the view to places where it may not stand
        std::vector<Ref<GameObject>> m_DisableGameObjects;
        std::vector<Ref<Component>> m_DisableComponents;
        MaterialRef m_Material;
        std::vector<Ref<Renderer>> m_IgnoreRenderers;  // keep their materials in all states
        Color m_PlacingColor{0, 1, 0, 0.2f}, m_EditingColor{0, 1, 1, 0.2f}, m_DestroyingColor{1, 0, 0, 0.2f};
    };
    // A record of the file of buildings.
    struct SaveSettings {
        std::string m_Identifier, m_Name;
        Vector3 m_Position, m_Rotation, m_Scale;  // rotation in degrees; scale relative to the parent
        std::string m_BuildersMark = {};          // empty in files of earlier versions

        RECORD_FIELDS(m_Identifier, m_Name, m_Position, m_Rotation, m_Scale, m_BuildersMark)
    };

    GeneralSettings m_GeneralSettings;
    ModelSettings m_ModelSettings;
    PreviewSettings m_PreviewSettings;
    Ref<BuildingArea> AttachedBuildingArea;
    Ref<BuildingGroup> AttachedBuildingGroup;
    Ref<BuildingSocket> AttachedBuildingSocket;  // the socket to which the ghost has snapped
    Ref<GameObject> InstancedIndicatorObject;
    Event<StateType> OnChangedStateEvent;
    // Number of the player who removed the part, or removed what carried it. Only set if he was allowed to: it tells
    // BuildingSaver that the part is gone for good.
    std::optional<int> takenAwayBy;
    std::string buildersMark;  // see BuildersMark; empty if nobody knows who has built the part
    std::string shownSecret;   // the mark's secret, if the part was taken away with it

    StateType State() const { return m_State; }
    bool IsStanding() const { return m_State != StateType::NONE && m_State != StateType::PREVIEW; }
    virtual void ChangeState(StateType state);
    bool CheckPlacingCondition();
    bool CheckDestroyCondition();
    bool CheckEditingCondition();
    void UpdatePreviewMaterials(Color color);
    void ShowPreviewIndicator();
    void SetSoccerBallCollisionIgnored(bool ignored);
    SaveSettings GetSaveData() const;
    // Places the part for good. `inGroup`: joins it to the nearest group of parts.
    void Stand(Vector3 scale, bool inGroup);
    // Whether the player may take the part away. `secret` is that of the builder's mark, if the player knows it.
    bool MayDemolish(const Player& player, const std::string& secret = {}) const;
    void Demolish(const CallInfo& info) { DemolishAsBuilder({}, info); }
    void DemolishAsBuilder(const std::string& secret, const CallInfo& info);

    std::vector<BuildingSocket*> Sockets() const;
    std::vector<Collider*> Colliders() const { return GetComponentsInChildren<Collider>(true); }
    std::vector<Renderer*> Renderers();
    template <class T> T* TryGetCondition() const { return GetComponent<T>(); }

    void Start() override;
    void OnEnable() override;
    void OnDestroy() override;
    void OnApplicationQuit() override { m_IsQuitting = true; }
    void OnNetworkInstantiated(NetworkView& view) override;

    static MethodTable Methods();

private:
    bool Ask(bool (BuildingCondition::*question)());
    bool IsIgnored(const Renderer& renderer) const;
    void ShowGhostMaterial();
    void ShowDefaultMaterials();
    void Freeze(bool still, bool solid, bool sockets);

    StateType m_State = StateType::PLACED;
    bool m_SoccerBallCollisionIgnored = false;
    bool m_IsQuitting = false;
    std::unordered_map<Ref<Renderer>, std::vector<MaterialRef>> m_DefaultMaterials;
};

}  // namespace game::BrevaltCOnline
