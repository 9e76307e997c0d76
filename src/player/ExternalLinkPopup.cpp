#include "player/ExternalLinkPopup.h"

#include "core/Glyphs.h"
#include "core/LoggerHelper.h"
#include "core/PlayLayer.h"
#include "core/WindowOverGame.h"
#include "engine/base/World.h"
#include "engine/platform/Platform.h"
#include "menu/MenuKit.h"

namespace game {

void ExternalLinkPopup::AwakeSingleton() {
    if (_openLinkButton) _openLinkButton->OnClick.Add(*this, &ExternalLinkPopup::OpenLink);
    for (const auto& button : {_closeButton, _backgroundButton})
        if (button) button->OnClick.Add(*this, &ExternalLinkPopup::CloseButtonClicked);
    Close();
}

void ExternalLinkPopup::Open(std::string link, std::function<void()> onConfirm, std::function<void()> onReject) {
    _linkUrl = std::move(link);
    _onConfirm = std::move(onConfirm);
    _onReject = std::move(onReject);
    if (_root) _root->SetActive(true);
    if (_alphaSwitcher) {
        _alphaSwitcher->SetAlpha(0);
        _alphaSwitcher->Switch(true);
    }
}

void ExternalLinkPopup::Close() {
    if (_root) _root->SetActive(false);
}

void ExternalLinkPopup::CloseButtonClicked() {
    Close();
    if (_onReject) _onReject();
}

void ExternalLinkPopup::OpenLink() {
    if (_linkUrl.find_first_not_of(" \t\r\n") == std::string::npos) {
        LoggerHelper::LogWarning("Link URL is empty.");
        return;
    }
    if (!Platform().OpenLink(_linkUrl)) return;  // the link is no web page
    LoggerHelper::Log("Opening link: " + _linkUrl);
    Close();
    if (_onConfirm) _onConfirm();
}

namespace {

void BuildLinkWindow(Scene&) {
    using namespace Widgets;
    using namespace MenuKit;
    GameObject& canvas = CreateCanvas("ExternalLink", 27).gameObject;
    GameObject& root = Place(canvas, "LinkWindow").gameObject;
    root.GetComponent<CanvasRect>()->Stretch();
    auto& behind = Cover(root, "LinkBackground", Color::Clear).gameObject.AddComponent<Button>();
    Image& plate = Window(root, "LinkShade", "Open the browser?", {620, 340});
    GameObject& shade = *plate.gameObject.Parent();
    shade.GetComponent<Image>()->isTarget = false;  // lets taps beside the window reach the background button
    Text& text = Label(plate.gameObject, "Text", "The players' page opens there. Come back, and this is yours.", 26);
    text.GetRect().Pin({0.5f, 0.5f}, {0, 12}, {520, 90});
    Button& close = IconButton(plate.gameObject, "LinkCloseButton", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin({1, 1}, {20, 20}, {68, 68});
    Button& open = BigButton(plate.gameObject, "LinkOpenButton", "Open it", Glyph("friends"), Accent);
    open.GetComponent<CanvasRect>()->Pin({0.5f, 0}, {0, 32}, {300, 80});
    root.AddComponent<CanvasGroup>();
    auto& fade = root.AddComponent<AlphaSwitcher>();
    root.AddComponent<WindowOverGame>();
    canvas.AddComponent<ExternalLinkPopup>([&](ExternalLinkPopup& popup) {
        popup._root = root;
        popup._closeButton = close;
        popup._openLinkButton = open;
        popup._backgroundButton = behind;
        popup._alphaSwitcher = fade;
    });
}

const PlayLayer linkWindow(130, "ExternalLink", BuildLinkWindow);

}  // namespace

}  // namespace game
