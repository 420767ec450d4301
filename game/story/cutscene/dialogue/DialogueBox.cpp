/*
 * Shapes a cutscene's dialogue bubble around its text. Height, body and tail all follow from the
 * measured bounds of the text, so text and font must be set before AdjustDialogueBoxHeight, which
 * also adjusts the tail. While a tail target is set, OnUpdate repeats the tail step, and with it
 * the size of the body, in each frame.
 */
#include "game/story/cutscene/dialogue/DialogueBox.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/presentation/widgets/LektExtenstions.h"

namespace gearlock {

DESCRIBE(DialogueBox) {
  FIELDS(charNameText, dialogueText, _namePlate, frameRenderer, inputPromptNew, dialogueBubbleAnimator,
         dialogueBubbleBody, dialogueBubbleTail);
  REQUIRED(charNameText, dialogueText, inputPromptNew, dialogueBubbleBody, dialogueBubbleTail);
}

/// Before the text is measured.
void DialogueBox::OnWake() {
  for (const Ref<WorldLabel>& label : GetObject().FindAllBelow<WorldLabel>(true))
    label->SetGlyphs(TextImageByPlatform::GetSpriteByPlatform_Static(true));
}

void DialogueBox::OnStart() {
  // Unscaled, so the prompt goes on pulsing while game time stands still.
  Tween::PunchScale(inputPromptNew, {-0.05f, -0.05f, -0.05f}, 1, 0, 0.14f).SetLoops(Tween::Endless).SetUnscaled();
}

void DialogueBox::OnUpdate() {
  // Somebody else may have taken up a controller since.
  if (const auto prompt = inputPromptNew->Find<WorldLabel>())
    prompt->SetGlyphs(TextImageByPlatform::GetSpriteByPlatform_Static(true));
  // The target only switches this on; its place isn't read, as auto_ goes by where the box itself
  // sits.
  if (currentTailTarget) AdjustDialogueBoxTail(DialogTailDirection::auto_);
}

void DialogueBox::SetDialogueText(const std::string& text) { dialogueText->SetText(text); }

void DialogueBox::SetCharNameText(const std::string& name) {
  LektExtenstions::DuplicatedSetText(charNameText, name);
  if (_namePlate) _namePlate->SetActive(!name.empty());
  dialogueBubbleTail->SetActive(!name.empty());
}

void DialogueBox::SetDialogueFont(const Ref<Font>& font) {
  if (font) dialogueText->SetFont(font);
}

float DialogueBox::TextHeight() const {
  // The bounds are in the label's own units, and its scale turns them into those of its parent: 20
  // at a scale of 0.1 is 2.
  return dialogueText->TextBounds().height * dialogueText->GetObject().LocalScale().y;
}

void DialogueBox::AdjustDialogueBoxHeight(DialogTailDirection direction) {
  // A text 2 units high gives a frame of 2 * 100 + 61 = 261.
  if (frameRenderer) frameRenderer->GetRectangle().SetHeight(TextHeight() * 100 + 61);
  AdjustDialogueBoxTail(direction);
}

void DialogueBox::AdjustDialogueBoxTail(DialogTailDirection direction) {
  using enum DialogTailDirection;
  if (!dialogueBubbleAnimator) return;
  const float halfHeight = (TextHeight() + 0.89f) * 0.5f;
  // Moving the middle down by half the height keeps the top at 1. A text 2 high gives a half
  // height of 1.445 and a middle at -0.445, so the bubble reaches from 1 down to -1.89.
  dialogueBubbleBody->SetLocalPosition({0, 1 - halfHeight, -4});
  dialogueBubbleAnimator->SetFloat("SizeX", 3.5f);
  dialogueBubbleAnimator->SetFloat("SizeY", halfHeight);

  const Vector3 place = GetObject().LocalPosition();
  // With auto_, a box below its parent's origin has the tail on top, and one to the left of it has
  // the tail turned left. At (-3, -2) it is both.
  const bool isOnTop = direction == auto_ ? place.y < 0 : direction == topRight || direction == topLeft;
  const bool isLeft = direction == auto_ ? place.x < 0 : direction == topLeft || direction == botLeft;
  dialogueBubbleTail->SetLocalPosition({0, isOnTop ? halfHeight : -halfHeight, 0});
  // The tail's x stays 0, so left and right differ only by mirroring. Unmirrored, it is the one
  // for the bottom right.
  dialogueBubbleTail->SetLocalScale({isLeft ? -1.0f : 1.0f, isOnTop ? -1.0f : 1.0f, 1});
}

}  // namespace gearlock
