/*
 * Makes a motionless copy of the screen that a label belongs to and writes texts into it for
 * review. The constructor climbs to the root of the screen, copies it inactive, strips its
 * behaviour and fits it into the frame. Write then finds the copy's counterpart of a label and
 * uncovers the objects above it. The template itself is only read.
 */
#include "game/tools/review/ScreenStill.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/presentation/text/GameTextLektReplacer.h"

namespace gearlock {

namespace {

// The bound itself counts: an x of 1400 or -1500 is set to 0, while 1399 stays.
constexpr float kOffScreen = 1400;  // from its anchor

template <class... Kinds>
bool IsOneOf(const Component& component) {
  return (dynamic_cast<const Kinds*>(&component) || ...);
}

void RemoveBehaviour(SceneObject& screen) {
  // Has to run before the pickers are destroyed below. An image that still lacks its sprite is
  // switched off, since no picker will supply one.
  for (const Ref<AtlasUIPicker>& picker : screen.FindAllBelow<AtlasUIPicker>(true))
    if (const Ref<Image> image = picker->Find<Image>(); image && !image->GetSprite()) image->SetEnabled(false);
  for (const Ref<Component>& part : screen.FindAllBelow<Component>(true))
    if (!IsOneOf<Rectangle, Image, Label, Mask, CanvasGroup, LayoutContainer, LayoutItem, FitContent,
                 GameTextLektReplacer, TextImageByPlatform>(*part))
      DestroyNow(part);
}

void PlaceInFrame(Rectangle& area, bool fillsScreen) {
  area.GetObject().SetLocalScale(Vector3::One());
  area.GetObject().SetLocalEulerAngles({});
  if (fillsScreen) {
    area.SetAnchors({0, 0}, {1, 1});
    area.SetSizeDelta({});
  } else if (area.AnchorMin() == area.AnchorMax()) {
    // Equal anchors mean a size of its own, so the area can be centred. A stretched one keeps its
    // anchors and only loses its offset.
    area.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    area.SetPivot({0.5f, 0.5f});
  }
  area.SetAnchoredPosition({});
}

/// Such as the pages of a dialog, or the banners of victory and defeat.
bool TakeTurns(const SceneObject& one, const SceneObject& other) {
  const Ref<Rectangle> a = one.Find<Rectangle>(), b = other.Find<Rectangle>();
  return a && b && other.FindBelow<Label>(true) && a->AnchorMin() == b->AnchorMin() &&
         a->AnchoredPosition() == b->AnchoredPosition() && a->SizeDelta() == b->SizeDelta();
}

}  // namespace

ScreenStill::ScreenStill(const Label& original, const Ref<SceneObject>& frame) : _original(&original.GetObject()) {
  while (_original->Parent() && _original->Parent()->Find<Rectangle>()) _original = _original->Parent();
  _copy = Copy(_original, {.parent = frame, .active = false});
  RemoveBehaviour(*_copy);
  // Read from the original, because RemoveBehaviour has destroyed the canvas of the copy.
  const Ref<Canvas> canvas = _original->Find<Canvas>();
  PlaceInFrame(*_copy->Find<Rectangle>(), canvas && canvas->place == CanvasPlace::Screen);
}

void ScreenStill::Write(const Label& original, const std::string& textId) {
  // Labels are matched by position: the third below the original is the third below the copy. This
  // holds because RemoveBehaviour keeps every Label.
  const int index =
      _original->FindAllBelow<Label>(true).FindIndex([&](const Ref<Label>& it) { return it.Get() == &original; });
  if (index < 0) return;
  SceneObject& label = _copy->FindAllBelow<Label>(true)[index]->GetObject();
  if (!label.Find<GameTextLektReplacer>()) {
    label.Add<GameTextLektReplacer>();
    if (!label.Find<TextImageByPlatform>()) label.Add<TextImageByPlatform>();
  }
  // The search upwards goes on past the copy, so the test keeps the frame and its parents
  // unchanged.
  for (const Ref<SceneObject>& object : label.FindAllAbove<SceneObject>(true))
    if (object->IsBelow(*_copy)) Uncover(*object);
  label.Find<Label>()->SetAlpha(1);
  label.Find<GameTextLektReplacer>()->SetText(textId);
}

void ScreenStill::Uncover(SceneObject& object) {
  // In a layout container siblings lie side by side, so none has to give way.
  if ((!object.IsActiveSelf() || object.Find<Label>()) && !object.Parent()->Find<LayoutContainer>())
    for (const Ref<SceneObject>& sibling : object.Parent()->Children())
      if (TakeTurns(object, *sibling)) sibling->SetActive(false);
  if (const Ref<CanvasGroup> group = object.Find<CanvasGroup>()) group->SetAlpha(1);
  if (object.LocalScale().x == 0 || object.LocalScale().y == 0) object.SetLocalScale(Vector3::One());
  // Banners and gates wait beside the screen until they slide in.
  if (Rectangle& area = *object.Find<Rectangle>(); std::abs(area.AnchoredPosition().x) >= kOffScreen)
    area.SetAnchoredPosition({0, area.AnchoredPosition().y});
  // Has to come last: the object is among its parent's children, so the loop above may have
  // switched it off as well.
  object.SetActive(true);
}

}  // namespace gearlock
