#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/math/Geometry.h"

namespace engine {

enum class AdFormat { Interstitial, Rewarded, Banner };

struct PaidImpression {
    std::string unit;
    AdFormat format = AdFormat::Rewarded;
    std::string network = "Local", placement = {}, networkPlacement = {};
    double revenue = 0;  // in US dollars
};

// The advertising service. Each place for ads is a unit with an id; an ad is loaded into it and then shown.
//
// No real ads appear: this replacement behaves like such a service, as `behaviour` says, in real time.
class Ads {
public:
    struct Behaviour {
        enum class End { Rewarded, ClosedEarly, Failed };

        bool available = true;  // whether loading succeeds
        float loadSeconds = 1;  // real time until an ad is loaded, or the service initialised
        float showSeconds = 1;  // real time for which an ad covers the game
        End end = End::Rewarded;
        double revenue = 0;  // of each ad
        std::string bid;     // the answer to RequestBid; empty: it fails
        Rect banner;         // where a banner is on the screen, in pixels
    } behaviour;

    Event<> OnInitialized;
    Event<AdFormat> OnLoaded, OnRewarded, OnHidden;
    Event<AdFormat, std::string> OnLoadFailed, OnDisplayFailed;  // with the error's name
    Event<PaidImpression> OnRevenuePaid;

    bool consent = false;  // the player allows ads that are chosen by what he does elsewhere
    std::string userId, country;

    void Initialize();
    bool IsInitialized() const { return initialized; }

    void Load(AdFormat format, const std::string& unit);
    bool IsReady(const std::string& unit) const;
    void Show(const std::string& unit);  // if the unit isn't ready, OnDisplayFailed follows
    // Texts to send along with the next load, by unit and name.
    std::map<std::string, std::map<std::string, std::string>> extras;

    void ShowBanner(const std::string& unit);
    void HideBanner();
    bool BannerIsShown() const { return !banner.empty(); }
    Rect BannerLayout() const { return BannerIsShown() ? behaviour.banner : Rect(); }

    // Asks other networks how much they would pay. `done` gets their answer, or an error.
    void RequestBid(const std::string& slot, int width, int height,
                    std::function<void(const std::string& answer, const std::string& error)> done);

    bool IsShowing() const { return !shown.empty(); }  // whether an ad covers the game

private:
    struct Unit {
        AdFormat format = AdFormat::Rewarded;
        bool loading = false, ready = false;
    };
    void Close(const std::string& unit);

    std::map<std::string, Unit> units;
    bool starting = false, initialized = false;
    std::string banner, shown;
};

}  // namespace engine
