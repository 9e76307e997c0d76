#include "actors/kinds/MonsterFace.h"

#include <map>

#include "catalogue/FacePicture.h"
#include "engine/base/Coroutine.h"
#include "scene/GifSequence.h"

namespace game {

void MonsterFace::Add(SpriteRenderer& picture, uint32_t seed, std::string words) {
    GameObject& object = picture.gameObject;
    object.AddComponent<GifSequence>([&](GifSequence& sequence) {
        sequence.spriteRenderer = picture;
        sequence.animationTime = 2.4f;
        sequence.SetEnabled(false);
    });
    object.AddComponent<MonsterFace>([&](MonsterFace& face) {
        face.portrait = std::make_shared<Portrait>(Portrait{seed, std::move(words), false, {}});
    });
}

Routine MonsterFace::ComeAlive() {
    const auto& picture = *GetComponent<SpriteRenderer>();
    while (!picture.IsVisible()) co_await Seconds(0.25f);
    if (!std::exchange(portrait->isAsked, true)) Draw(portrait, picture.sprite);
    while (portrait->frames.empty()) co_await NextFrame();
    auto& sequence = *GetComponent<GifSequence>();
    sequence.sprites = portrait->frames;
    sequence.SetEnabled(true);
}

Task<> MonsterFace::Draw(std::shared_ptr<Portrait> portrait, SpriteRef rest) {
    static std::map<std::pair<uint32_t, std::string>, std::vector<TextureRef>> drawn;  // shared by all worlds
    std::vector<TextureRef> faces = drawn[{portrait->seed, portrait->words}];
    if (faces.empty()) {
        auto drawing = InBackground([seed = portrait->seed, words = portrait->words] { return DrawFace(seed, words); });
        faces = co_await drawing;
        drawn[{portrait->seed, portrait->words}] = faces;
    }
    for (const TextureRef& face : faces) {
        const auto frame = std::make_shared<Sprite>(*rest);
        frame->texture = face;
        portrait->frames.push_back(frame);
    }
}

}  // namespace game
