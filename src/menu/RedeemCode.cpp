/*
 * Runs the window in which a player trades a gift code for coins. Show creates the single window,
 * Start connects its buttons, and a click on the get button leads to TryRedeem, which either pays
 * and swaps the views or returns false, so that the input flashes. The valid codes and their
 * amounts come from the remote configuration, and used codes are remembered in the preferences.
 */
#include "menu/RedeemCode.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/RemoteConfig.h"
#include "economy/CoinsManager.h"
#include "engine/anim/Tween.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/ui/Widgets.h"
#include "services/AnalticsManager.h"

namespace game {

void RedeemCode::Show() {
    GameObject* original = Resources().Load<GameObject>("RedeemCode");
    // While a window is open, another call creates no second one.
    if (original && !*_instance) _instance = Ref<RedeemCode>(Instantiate(*original).GetComponent<RedeemCode>());
}

void RedeemCode::Hide() {
    if (*_instance) Destroy((*_instance)->gameObject);
    _instance = Ref<RedeemCode>();
}

void RedeemCode::Start() {
    if (const Graphic* field = _codeInputField->GetComponent<Graphic>()) _defaultInputFieldColor = field->color;
    if (_getButton) _getButton->OnClick.Add(*this, &RedeemCode::ClickGetReward);
    if (_closeButton) _closeButton->OnClick.Add(*this, &RedeemCode::ClickClose);
    _windowRoot->SetActive(true);
    _successRoot->SetActive(false);
}

void RedeemCodeButton::Start() {
    if (Button* button = GetComponent<Button>()) button->OnClick.Add([] { RedeemCode::Show(); });
}

bool RedeemCode::IsRewardClaimed(const std::string& code) { return Preferences().GetInt("redeem_code_" + code) != 0; }

void RedeemCode::ClickGetReward() {
    if (!TryRedeem()) ShowWrongInput();
}

bool RedeemCode::TryRedeem() {
    if (!RemoteConfig::IsReady()) return false;
    std::string problem;
    const auto codes = GeneralJson::Read<std::map<std::string, std::string>>(
        RemoteConfig::GetValue<std::string>("REDEEM_CODES", "{}"), &problem);
    if (!problem.empty()) LoggerHelper::LogError("RedeemCode", "REDEEM_CODES: " + problem);
    std::string code = _codeInputField->GetText();
    // "abc1" becomes "ABC1", so the keys in REDEEM_CODES have to be in capitals to be found. The
    // unsigned parameter matters, since toupper is not defined for negative characters.
    std::transform(code.begin(), code.end(), code.begin(), [](uint8_t c) { return char(std::toupper(c)); });
    const auto found = codes ? codes->find(code) : std::map<std::string, std::string>::const_iterator();
    if (!codes || found == codes->end() || IsRewardClaimed(code)) return false;
    int amount = 0;
    const std::string& text = found->second;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), amount);
    // The whole text has to be a number: "50x" stops before the x and is refused, as are an empty
    // text and a value too large for int.
    if (error != std::errc() || end != text.data() + text.size()) {
        LoggerHelper::LogError("RedeemCode", "the amount of a code is no whole number");
        return false;
    }
    // Checks and marks the code in one change of the preferences and returns true only for the
    // first use. GiveOnce gets this together with the amount.
    const auto use = [&] {
        return Preferences().Change([&] {
            const bool isNew = !IsRewardClaimed(code);
            if (isNew) Preferences().SetInt("redeem_code_" + code, 1);
            return isNew;
        });
    };
    if (!CoinsManager::GiveOnce(amount, use)) return false;
    AnalticsManager::OnRedeemCodeApply(code);
    _successRewardLabel->SetText(Format("+{0}", amount));
    _codeInputField->SetText("");
    _windowRoot->SetActive(false);
    _successRoot->SetActive(true);
    return true;
}

void RedeemCode::ShowWrongInput() {
    // The callback runs after about 0.4 seconds, when the label may be gone, so it holds a Ref and
    // checks it.
    if (const Ref<Text> text = _codeInputField->label) {
        Tweens::Sequence()
            .Append(Tweens::Tint(*text, _wrongCodeColor, 0.2f))
            .Append(Tweens::Tint(*text, _wrongCodeColor.WithAlpha(0), 0.2f))
            .OnComplete([this, text] {
                _codeInputField->SetText("");
                if (text) text->color = Color::White;
            });
    }
    if (Graphic* field = _codeInputField->GetComponent<Graphic>())
        Tweens::Sequence()
            .Append(Tweens::Tint(*field, _wrongCodeColor, 0.2f))
            .Append(Tweens::Tint(*field, _defaultInputFieldColor, 0.2f));
}

}  // namespace game
