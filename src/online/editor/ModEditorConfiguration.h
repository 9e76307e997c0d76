#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/render/Texture.h"

namespace game::TarnwickOnline {

enum class ToiletCharacterPartType { Toilets, Colors, Heads, Accessories, Platforms, Arms, Systems };
enum class AgentCharacterPartType { Bodies, Heads, Accessories, Systems, Weapons };

// A part that a character can have.
template <class T> struct CharacterPartPreset {
    std::string Name = {};
    int Id = 0;  // stored; -1 stands for no part
    SpriteRef Icon = {};
    engine::Color Color = engine::Color::Clear;  // of a colour
    bool IsAd = false;                           // hidden behind an ad
    T Type{};
};
using ToiletsPartsPreset = CharacterPartPreset<ToiletCharacterPartType>;
using AgentsPartsPreset = CharacterPartPreset<AgentCharacterPartType>;

// All parts for characters of the player's own. The first of each type is the one that a new character has. Toilets,
// colours and heads stand at the place of their number, the other parts of toilets one behind: no part comes first.
class ModEditorConfiguration {
public:
    std::vector<ToiletsPartsPreset> Toilets;
    std::vector<AgentsPartsPreset> Agents;

    static const ModEditorConfiguration& Data();

    std::vector<ToiletsPartsPreset> GetToiletsParts(ToiletCharacterPartType type) const;
    std::vector<AgentsPartsPreset> GetAgentParts(AgentCharacterPartType type) const;
};

}  // namespace game::TarnwickOnline
