/*
 * Works out the colour of each named property from a base value and the attached effectors, then
 * writes it to the sprites below the object. SetColor, Blink and FadeTo change the base; a
 * ColorEffector attaches itself and reports its changes through OnValueChanged. All these paths
 * end in UpdateColor, which gets the result from GetFinalPropertyColor and hands it to
 * SetPropertyColor.
 */
#include "game/presentation/effects/SpriteRecolor.h"

#include "engine/render/SpriteRenderer.h"
#include "game/core/AssetPath.h"
#include "game/presentation/effects/ColorEffector.h"

namespace gearlock {

DESCRIBE(SpriteRecolor) {
  FIELDS(ChangeMaterial, CustomMaterialChange, _renderers, _isInitialized, _isSpriteMesh);
  OPERATIONS(SetColor, Blink, FadeTo, UpdateColor, TrySetColor, AutoFindSpriteRenderer);
}

void SpriteRecolor::SetColor(Color c, const std::string& colorPropertyName) {
  _currentColorPropertyValues.Set(colorPropertyName, c);
  UpdateColor();
}

// Additive effectors are summed onto the base before the product applies, so their order in the
// list doesn't matter: base 0.5, plus 0.2, times 0.5 gives 0.35. A property without a base starts
// from white.
Color SpriteRecolor::GetFinalPropertyColor(const std::string& colorPropertyName) {
  Color sum = Color::Clear(), product = Color::White();
  for (const Ref<ColorEffector>& effector : _colorEffectors) {
    if (!effector || effector->PropertyName() != colorPropertyName) continue;
    if (effector->blending == ColorEffectorBlending::additive)
      sum = sum + effector->Value();
    else
      product = product * effector->Value();
  }
  return NowColor = (_currentColorPropertyValues.Get(colorPropertyName, Color::White()) + sum) * product;
}

void SpriteRecolor::Blink(Color targetColor, float duration) {
  // Ends a running tween first, or both would write the main colour.
  _tween.Complete();
  SetColor(targetColor);
  TweenMainColor(targetColor, Color::White(), duration);
}

void SpriteRecolor::FadeTo(Color targetColor, float duration) {
  // Must come before GetColor, so that the new fade starts from where the old one ends.
  _tween.Complete();
  TweenMainColor(GetColor(), targetColor, duration);
}

void SpriteRecolor::TweenMainColor(Color from, Color to, float duration) {
  _tween = Tween::To(
      this, [from] { return from; }, [this](Color color) { SetColor(color); }, to, duration);
}

void SpriteRecolor::UpdateColor(const std::string& updatedPropertyName) {
  const auto show = [this](const std::string& name) { SetPropertyColor(GetFinalPropertyColor(name), name); };
  if (!updatedPropertyName.empty()) return show(updatedPropertyName);

  for (const auto& [name, base] : _currentColorPropertyValues) show(name);
  // Covers properties that only an effector names; the loop above can't reach them.
  for (const Ref<ColorEffector>& effector : _colorEffectors)
    if (effector && !_currentColorPropertyValues.Contains(effector->PropertyName())) show(effector->PropertyName());
}

void SpriteRecolor::SetPropertyColor(Color c, const std::string& colorPropertyName) {
  // Only the first call searches, and not even that one if content has set _isInitialized; the
  // renderers then come from content.
  if (!std::exchange(_isInitialized, true)) CollectRenderers(true);
  // Leaves only entries that the casts below can use.
  _renderers.RemoveWhere([](const Ref<Renderer>& renderer) { return !renderer.As<SpriteRenderer>(); });

  if (_isSpriteMesh) {
    // This mode colours through the sprite's own colour, which can't hold any other property.
    if (colorPropertyName != kMainColor) return;
    for (const Ref<Renderer>& renderer : _renderers) renderer.As<SpriteRenderer>()->SetColor(c);
    return;
  }

  // The custom material wins over the default one, and the choice is kept for later calls.
  if (!_material) _material = CustomMaterialChange;
  ASSET(Material, CustomColor, "/Util/Mat_Default Sprite Custom Color");
  if (!_material) _material = CustomColor();
  for (const Ref<Renderer>& renderer : _renderers) {
    if (ChangeMaterial && _material && renderer->SharedMaterial() != _material) renderer->SetSharedMaterial(_material);
    renderer->OwnValues().SetColor(colorPropertyName, c);
  }
}

void SpriteRecolor::AddColorEffector(Ref<ColorEffector> newEffector) {
  _colorEffectors.Add(newEffector);
  // Changes arrive with the effector's raw name; an empty one refreshes everything.
  newEffector->OnValueChanged += {this, &Self::UpdateColor};
  UpdateColor();
}

void SpriteRecolor::RemoveColorEffector(Ref<ColorEffector> removedEffector) {
  // Out of the list first, or the refresh below would still count its value.
  _colorEffectors.Remove(removedEffector);
  removedEffector->OnValueChanged -= {this, &Self::UpdateColor};
  // By name too: a property that nothing else names would keep the effector's tint.
  UpdateColor(removedEffector->PropertyName());
  UpdateColor();
}

// Replaces the whole list, including renderers that content has named.
void SpriteRecolor::CollectRenderers(bool withInactive) {
  _renderers.Clear();
  _renderers.AddRange(GetObject().FindAllBelow<SpriteRenderer>(withInactive));
}

}  // namespace gearlock
