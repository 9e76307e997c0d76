#include "actors/ActorLooks.h"

#include <algorithm>

#include "actors/BehaviourDecor.h"
#include "actors/CombatActorBase.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"

namespace game {

static bool IsEffect(const Renderer& renderer) {
    return renderer.GetComponent<ParticleSystem>() || renderer.GetComponent<LineRenderer>();
}

void ActorLooks::FindRenderers() {
    renderers.clear();
    for (Renderer* renderer : _actor.GetComponentsInChildren<Renderer>())
        if (!IsEffect(*renderer)) renderers.emplace_back(renderer);
}

void ActorLooks::SetupRenderersMats() {
    FindRenderers();
    defaultMats.clear();
    for (Renderer* renderer : _actor.GetComponentsInChildren<Renderer>(true))  // includes parts that are hidden now
        if (!IsEffect(*renderer)) defaultMats.emplace_back(renderer, renderer->materials);
}

void ActorLooks::CoverWith(const MaterialRef& material) {
    for (auto& [renderer, own] : defaultMats)
        if (renderer) renderer->materials.assign(own.size(), material);
}

void ActorLooks::Uncover() {
    for (auto& [renderer, own] : defaultMats)
        if (renderer) renderer->materials = own;
}

Routine ActorLooks::Disolve() {
    co_await NextFrame();
    std::vector<std::pair<Ref<Renderer>, int>> parts;
    for (const auto& renderer : renderers)
        for (int i = 0; renderer && i < int(renderer->materials.size()); ++i)
            if (renderer->materials[i]) parts.emplace_back(renderer, i);
    for (float gone = 0; gone < 1;) {
        gone = std::min(gone + Time().Delta() * 0.5f, 1.0f);
        for (auto& [renderer, index] : parts)
            if (renderer) renderer->OwnMaterial(index).dissolve = gone;
        co_await NextFrame();
    }
}

void ActorLooks::ShowLivingParts(bool shown) {
    for (const auto& part : _actor.deactivateOnDie)
        if (part) part->SetActive(shown);
}

// --- Signs of the behaviour ---

void ActorLooks::ShowAngelDecor() {
    FindAngelDecor();
    if (!AngelWings && !AngelNimbus) {
        AddAngelDecor(_actor);
        FindAngelDecor();
    }
    if (AngelWings) AngelWings->SetActive(true);
    if (AngelNimbus) AngelNimbus->SetActive(true);
}

void ActorLooks::HideAngelDecor() {
    FindAngelDecor();
    if (AngelWings) AngelWings->SetActive(false);
    if (AngelNimbus) AngelNimbus->SetActive(false);
    if (AngelMusic) AngelMusic->Stop();
}

void ActorLooks::FindAngelDecor() {
    const auto find = [this](Ref<GameObject>& decor, std::string_view name) {
        if (decor) return;
        if (Transform* holder = _actor.transform.FindChildByName(name)) decor = holder->gameObject;
    };
    find(AngelWings, "WingsHolder");
    find(AngelNimbus, "NimbusHolder");
}

void ActorLooks::ShowLonerFlag(bool shown) {
    if (shown && !lonerFlag) lonerFlag = AddLonerFlag(_actor);
    if (lonerFlag) lonerFlag->SetActive(shown);
}

}  // namespace game
