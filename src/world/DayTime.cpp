#include "world/DayTime.h"

#include "engine/base/Static.h"
#include "engine/render/Environment.h"
#include "weapons/Character.h"
#include "world/NightLights.h"

namespace game {

namespace {
// The map's own day, kept while it is night.
struct Day {
    Ref<Environment> map;
    Atmosphere light;
};
Static<Day> day;
}  // namespace

void SetNight(bool night) {
    Environment& environment = Environment::Current();
    Atmosphere& now = environment;
    const bool isNight = day->map == &environment;
    if (night && !isNight) {
        *day = {Ref<Environment>(environment), now};
        now.skyHorizon = now.skyHorizon * Color(0.07f, 0.09f, 0.16f);
        now.skyTop = Color(0.006f, 0.01f, 0.035f);
        now.stars = 1;
        now.clouds *= 0.5f;
        now.sunColor = Color(0.55f, 0.68f, 1);
        now.sunIntensity *= 0.22f;
        now.ambientIntensity *= 0.35f;
    } else if (!night && isNight) {
        now = day->light;
        day->map = nullptr;
    }
    for (NightLights* lights : FindComponents<NightLights>()) lights->Switch(night);
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (player && player->flashLight) player->flashLight->SetActive(night);
}

}  // namespace game
