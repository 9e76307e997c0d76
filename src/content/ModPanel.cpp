#include "content/ModPanel.h"

#include <algorithm>

#include "catalogue/ItemPicture.h"
#include "content/ModEditor.h"
#include "content/SaveManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasRect.h"

namespace game {

void CategoryButton::OnClick() {
    if (!modEditor) return;
    modEditor->OpenCategory(*this);
    modEditor->ScrollTo(0);
}

// --- The library ---

void ModPanel::BuildPanel(const Files::Path& file, SavedCharacter record) {
    filePath = file;
    loadedCharacter = std::move(record);
    if (image && !loadedCharacter.imageData.empty())
        ItemPicture::Show(*image, GameObjectType::None, [self = Ref<ModPanel>(this)] {
            return ImageData{self ? self->loadedCharacter.imageData : ""};
        });
    if (nameTxt) nameTxt->SetText(AsTyped(loadedCharacter.characterName));
    if (auto* button = GetComponent<Button>()) button->OnClick.Add(*this, &ModPanel::PickThisItem);
}

void ModPanel::PickThisItem() {
    if (Transform* row = transform.Parent())
        for (ModPanel* panel : row->GetComponentsInChildren<ModPanel>(true))
            if (panel->frame) panel->frame->SetActive(panel == this);
    if (ModEditor* editor = ModEditor::Instance()) editor->Selectpanel(*this);
}

// --- The picture ---

void VorlimsPreviewImage::Initialize() {
    if (std::exchange(initialized, true) || !image) return;
    defaultSize = image->GetRect().SizeDelta();
    image->color = Color::White.WithAlpha(0);
}

void VorlimsPreviewImage::Show(TextureRef picture) {
    const Vector2 size{float(picture->Width()), float(picture->Height())};
    image->GetRect().SetSizeDelta(size);
    image->texture = std::move(picture);
    image->color = Color::White;
    SetScale(size.y >= size.x ? defaultSize.x / size.x : defaultSize.y / size.y);
}

void VorlimsPreviewImage::SetScale(float scale) {
    sizeOffset = scale;
    transform.SetLocalScale(Vector3::One * scale);
    ConstraintImgPos(Place());
}

void VorlimsPreviewImage::ConstraintImgPos(Vector3 target) {
    const Vector2 free = (image->GetRect().SizeDelta() * sizeOffset - defaultSize) / 2;
    const Vector2 room{std::max(free.x, 0.0f), std::max(free.y, 0.0f)};
    image->GetRect().SetAnchoredPosition(
        {std::clamp(target.x, -room.x, room.x), std::clamp(target.y, -room.y, room.y)});
}

Vector3 VorlimsPreviewImage::Place() const { return image ? Vector3(image->GetRect().AnchoredPosition()) : Vector3(); }

Vector2 VorlimsPreviewImage::PointerInFrame(const Pointer& pointer) const {
    const auto* frame = transform.Parent()->GetComponent<CanvasRect>();
    return frame ? frame->ScreenToLocal(pointer.position) : Vector2();
}

void VorlimsPreviewImage::OnPointerDown(Pointer& pointer) {
    if (image) offset = image->GetRect().AnchoredPosition() - PointerInFrame(pointer);
}

void VorlimsPreviewImage::OnDrag(Pointer& pointer) {
    if (image && image->texture) ConstraintImgPos(Vector3(PointerInFrame(pointer) + offset));
}

// --- The message ---

void NewVorlimMessage::Wake() {
    instance = Ref<NewVorlimMessage>(this);
    if (!message) return;
    const auto* rect = message->GetComponent<CanvasRect>();
    // The message has no place before its canvas was laid out.
    if (Canvas* canvas = rect ? rect->GetCanvas() : nullptr) canvas->Rebuild();
    defaultDelta = message->LocalPosition();
}

void NewVorlimMessage::ShowMesage() {
    if (!message) return;
    sequence.Kill();
    sequence = Tweens::Sequence()
                   .Append(Tweens::MoveLocal(*message, Vector3::Zero, 1).Ease(Ease::Linear))
                   .Delay(3)
                   .Append(Tweens::MoveLocal(*message, defaultDelta, 1).Ease(Ease::Linear))
                   .RealTime();
}

}  // namespace game
