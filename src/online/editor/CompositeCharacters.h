#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/anim/Animator.h"
#include "engine/base/Component.h"
#include "engine/data/Json.h"
#include "engine/platform/Platform.h"
#include "online/editor/ModEditorConfiguration.h"

namespace game::TarnwickOnline {

class CombatActorBase;

// A character of the player's own, as a file of his.
template <class Parts> struct CompositeRecord {
    std::optional<std::string> Name;
    std::string Icon;  // a picture as Base64 text
    bool IsAllies = false;
    Parts RendererData;
    std::string Version = Platform().device.applicationVersion;

    RECORD_FIELDS(Name, Icon, IsAllies, RendererData, Version)
};

// Shows one object of a group, or none for a number that it does not have: records come from files.
void ShowPart(const std::vector<Ref<GameObject>>& group, int id);

// A character on a toilet, with all parts that one can have. The number of a part is its place in its group.
class CompositeToilet : public Component {
public:
    struct RendererDataPreset {
        int ToiletsId = 0, ColorsId = 0, HeadsId = 0;
        int AccessoriesId = -1, PlatformsId = -1, ArmsId = -1, SystemsId = -1;

        int& IdOf(ToiletCharacterPartType type);

        RECORD_FIELDS(ToiletsId, ColorsId, HeadsId, AccessoriesId, PlatformsId, ArmsId, SystemsId)
    };
    using DataPreset = CompositeRecord<RendererDataPreset>;

    struct Parts {
        std::vector<Ref<GameObject>> Toilets, Heads, Accessories, Platforms, Systems;
        std::vector<Ref<GameObject>> Arms;  // each with an animator
    };
    Parts _parts;
    std::vector<float> platformHeights;  // metres by which each lifts the toilet

    void SetPart(const ToiletsPartsPreset& preset);
    // All parts of a record. Those that do not exist are left out.
    void SetParts(RendererDataPreset ids);
    void PlayFightAnimation();
};

// A character on two legs: several bodies, and parts that sit on whichever is shown.
class CompositeAgent : public Component {
public:
    struct RendererDataPreset {
        int BodiesId = 0, HeadsId = 0;
        int AccessoriesId = -1, SystemsId = -1, WeaponsId = -1;

        int& IdOf(AgentCharacterPartType type);

        RECORD_FIELDS(BodiesId, HeadsId, AccessoriesId, SystemsId, WeaponsId)
    };
    using DataPreset = CompositeRecord<RendererDataPreset>;

    // The objects of a group share one parent, which moves from body to body.
    struct Parts {
        std::vector<Ref<GameObject>> Heads, Accessories, Systems, Weapons;
    };
    struct BodiesPreset {
        struct BodiespointsPreset {
            Ref<Transform> Heads, Accessories, Systems, Weapons;
        };
        Ref<Animator> Body;
        BodiespointsPreset Points;
    };
    Parts _parts;
    std::vector<BodiesPreset> _bodies;

    void SetPart(const AgentsPartsPreset& preset);
    // Makes it the character of the record for good: the other bodies go. Answers the actor of the one that stays.
    CombatActorBase* PrepareOneBody(const DataPreset& record);
};

// The same models as the editor for playing alone has, with what turns one into the other. Null without a template.
// What is made below `place` has never woken.
CompositeToilet* MakeCompositeToilet(GameObject& place);
CompositeAgent* MakeCompositeAgent(GameObject& place);

}  // namespace game::TarnwickOnline
