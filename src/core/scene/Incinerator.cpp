/*
 * Scrolls a belt's picture by moving the texture offset of one material, which Wake finds by its
 * name; without a match `belt` stays -1 and Update moves nothing.
 */
#include "core/scene/Incinerator.h"

#include "engine/base/Clock.h"

namespace game {

void Incinerator::Wake() {
    if (!beltMeshRenderer) return;
    for (int i = 0; i < int(beltMeshRenderer->materials.size()); ++i)
        if (beltMeshRenderer->OwnMaterial(i).name == "Belt (Instance)") belt = i;
}

void Incinerator::Update() {
    offset += Time().Delta() * offsetSpeed;
    if (belt >= 0 && beltMeshRenderer) beltMeshRenderer->OwnMaterial(belt).textureOffset = {0, offset};
}

}  // namespace game
