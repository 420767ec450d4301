// Small parts of menus that content works by wiring. Only content names these classes, so they have no header.
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"

namespace gearlock {

/// One place in a row of icons.
class GenericInfoElementView : public Component {
  // The methods that fill or empty the place go through Show, which keeps the images in step with
  // each other.
  ENGINE_CLASS(GenericInfoElementView, Component)

  void SetAsEmpty() { Show(false); }
  /// For the next content.
  void SetAsSpecial(bool special) { isSpecial = special; }

  void SetContent(const std::string& spriteName) {
    Show(true);
    content->ChangeSprite(spriteName);
  }

  void SetContentSprite(Ref<Sprite> sprite) {
    Show(true);
    // Sets the image directly, for callers that have a sprite and not a name.
    content->GetImage()->SetSprite(sprite);
  }

  void SetInteractible(bool isInteractible) {
    // The colour is read at the time of the call; a later change of the variable shows after the
    // next call.
    const Color color = (isInteractible ? frameColorInteractible : frameColorNormal)->Value();
    frameImage->SetColor(color);
    emptyImage->SetColor(color);
    // The button is optional: a place without one just changes colour.
    if (const auto button = Find<Button>()) button->SetInteractable(isInteractible);
  }

  void Show(bool hasContent) {
    // The only place where isSpecial is read, so SetAsSpecial has to come before the content it is
    // meant for.
    if (specialImage) specialImage->SetActive(hasContent && isSpecial);
    emptyImage->SetActive(!hasContent);
    content->SetActive(hasContent);
    // An empty place switches itself off while emptyImage goes on, so that image shows only if
    // content keeps it outside this object.
    SetActive(hasContent);
  }

  Ref<Image> frameImage, specialImage, emptyImage;
  Ref<AtlasUIPicker> content;
  Ref<ColorVariable> frameColorNormal, frameColorInteractible;
  bool isSpecial = false;
};
DESCRIBE(GenericInfoElementView) {
  FIELDS(frameImage, specialImage, emptyImage, content, frameColorNormal, frameColorInteractible, isSpecial);
  // These are used without a null check. The special image isn't among them, because Show tests
  // for it.
  REQUIRED(frameImage, emptyImage, content, frameColorNormal, frameColorInteractible);
  OPERATIONS(SetAsEmpty, SetAsSpecial, SetContent, SetContentSprite, SetInteractible);
}

/// A hero's portrait with a light. "Other" is another player, who takes the hero or gives it back.
class UICharSelectorBtn : public Component {
  ENGINE_CLASS(UICharSelectorBtn, Component)

  void Select() { Show(SELECTED_COLOR, isLightUnhovered = true); }
  // The assignment records the state and passes it on in one go. The light goes out even while the
  // button is hovered.
  void Deselect() { Show(Color::White(), isLightUnhovered = false); }
  // Leaves both flags alone, as they describe this player's own choice and hovering.
  void OtherSelect() { Show(Color::Black(), true); }
  // The light stays on if this player still hovers over the portrait.
  void OtherDeselect() { Show(Color::White(), isHighlighted); }

  void Hover() {
    isHighlighted = true;
    SetLights(true);
  }
  void DeHover() {
    isHighlighted = false;
    // Falls back to the player's own choice: after Select the light stays on, after Deselect it
    // goes out.
    SetLights(isLightUnhovered);
  }

  void SetLights(bool isOn) { light->SetActive(isOn); }
  void SetColor(Color color) {
    for (const Ref<Image>& part : portrait) part->SetColor(color);
  }
  void Show(Color color, bool isLit) {
    SetColor(color);
    SetLights(isLit);
  }

  Color SELECTED_COLOR{0.4f, 0.4f, 0.4f, 1};
  List<Ref<Image>> portrait;
  Ref<Image> light;

  // What the light returns to when hovering ends, and whether the button is hovered now.
  bool isLightUnhovered = false, isHighlighted = false;
};
DESCRIBE(UICharSelectorBtn) {
  FIELDS(SELECTED_COLOR, portrait, light);
  REQUIRED(light);
  OPERATIONS(Select, Deselect, Hover, DeHover, OtherSelect, OtherDeselect, SetLights, SetColor);
}

/// Darkens the image beside it while its skill is chosen.
class UISkillChoiceBtn : public Component {
  ENGINE_CLASS(UISkillChoiceBtn, Component)

  void ToggleSelected(bool selected) {
    isSelected = selected;
    // Used without a null check, which relies on the Image required in the description below.
    Find<Image>()->SetColor(isSelected ? SELECTED_COLOR : Color::White());
  }

  Color SELECTED_COLOR{0.2f, 0.2f, 0.2f, 1};
  // Setting this field from content doesn't colour the image; only ToggleSelected does.
  bool isSelected = false;
};
DESCRIBE(UISkillChoiceBtn) {
  FIELDS(SELECTED_COLOR, isSelected);
  REQUIRES(Image);
  OPERATIONS(ToggleSelected);
}

}  // namespace gearlock
