#include "world/DayTime.h"

#include "engine/base/Static.h"
#include "engine/render/Palette.h"
#include "player/Character.h"
#include "world/NightLights.h"

namespace game {

namespace {

// The map's own hour, kept while the sky shows another one.
struct Day {
    Ref<Sky> sky;
    float hour = 10;
};
Static<Day> day;

Sky* CurrentSky() {
    if (!day->sky)
        if (Sky* found = FindComponent<Sky>()) *day = {Ref<Sky>(found), found->Hour()};
    return day->sky.Get();
}

}  // namespace

void SetHour(float hour) {
    if (Sky* sky = CurrentSky()) sky->SetHour(hour);
    const bool dark = hour < 6 || hour > 18.2f;
    for (NightLights* lights : FindComponents<NightLights>()) lights->Switch(dark);
}

float DayHour() { return CurrentSky() ? day->hour : 10; }

void SetNight(bool night) {
    SetHour(night ? nightHour : DayHour());
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (player && player->flashLight) player->flashLight->SetActive(night);
}

std::shared_ptr<const SkyProfile> MakeWeather(const MapData::Sky& data) {
    auto weather = std::make_shared<SkyProfile>();
    weather->clouds = data.clouds;
    weather->fogDensity = data.fog;
    weather->sunlight = data.sunlight;
    weather->ambient = data.ambient;
    weather->stars = data.stars;
    weather->below = data.below;
    if (const auto color = PaletteColor(data.horizon)) weather->horizon = color->ToLinear();
    if (const auto color = PaletteColor(data.top)) weather->top = color->ToLinear();
    if (data.tint.size() >= 3) weather->tint = {data.tint[0], data.tint[1], data.tint[2]};
    return weather;
}

}  // namespace game
