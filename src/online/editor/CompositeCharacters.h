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

// A character that the player has made, as it is stored in a file.
template <class Parts> struct CompositeRecord {
    std::optional<std::string> Name;
    std::string Icon;  // a picture as Base64 text
    bool IsAllies = false;
    Parts RendererData;
    std::string Version = Platform().device.applicationVersion;

    RECORD_FIELDS(Name, Icon, IsAllies, RendererData, Version)
};

// Shows one object of a group and hides the others. Any number is allowed, as records come from files; one that is not
// in the group hides all.
void ShowPart(const std::vector<Ref<GameObject>>& group, int id);

// A character on a toilet, with every part that such a character can have. The number of a part is its index in its
// group.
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
    std::vector<float> platformHeights;  // metres by which each platform lifts the toilet

    void SetPart(const ToiletsPartsPreset& preset);
    // Shows the parts of a record, except those that do not exist.
    void SetParts(RendererDataPreset ids);
    void PlayFightAnimation();
};

// A character on two legs: several bodies of which one is shown, and parts that are attached to that one.
class CompositeAgent : public Component {
public:
    struct RendererDataPreset {
        int BodiesId = 0, HeadsId = 0;
        int AccessoriesId = -1, SystemsId = -1, WeaponsId = -1;

        int& IdOf(AgentCharacterPartType type);

        RECORD_FIELDS(BodiesId, HeadsId, AccessoriesId, SystemsId, WeaponsId)
    };
    using DataPreset = CompositeRecord<RendererDataPreset>;

    // The objects of a group share one parent, which moves to the body that is shown.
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
    // Turns this into the character of the record for good, by removing all other bodies. Returns the actor of the
    // remaining body.
    CombatActorBase* PrepareOneBody(const DataPreset& record);
};

// Each makes a model that can show any character of its kind, with the same parts as in the editor for playing alone.
// Returns null if the catalogue has no template. `place` must never have woken, and neither has what is made below it.
CompositeToilet* MakeCompositeToilet(GameObject& place);
CompositeAgent* MakeCompositeAgent(GameObject& place);

}  // namespace game::TarnwickOnline
