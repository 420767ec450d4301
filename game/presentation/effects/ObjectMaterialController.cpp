/*
 * Writes a named colour to meshes, sprites and images and remembers it in _colors, which GetColor
 * reads back. SetHighlight builds on this: it sets the glow property and lets an endless tween run
 * through SetColor, while the shared _highlighted list tells GlowPrePass which objects get a halo.
 */
#include "game/presentation/effects/ObjectMaterialController.h"

#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(ObjectMaterialController) {
  FIELDS(_renderers, _spriteRenderer, _uiImages, _highlightColor);
  OPERATIONS(SetColor, SetShadowCasting, SetHighlight);
}

namespace {

constexpr float highlightIntensity = 0.5f;
constexpr const char* kGlow = "_EmissionColor";

}  // namespace

const List<Ref<MeshRenderer>>& ObjectMaterialController::Meshes() {
  // Once something is found the list stays as it is; while it is empty, each call searches again.
  if (_renderers.IsEmpty()) _renderers = GetObject().FindAllBelow<MeshRenderer>(true);
  return _renderers;
}

void ObjectMaterialController::SetColor(const std::string& colorPropertyName, Color color) {
  _colors.Set(colorPropertyName, color);
  for (const Ref<MeshRenderer>& mesh : Meshes())
    if (mesh) mesh->OwnValues().SetColor(colorPropertyName, color);
  SetSpriteColor(color, colorPropertyName);
  SetImageColor(color, colorPropertyName);
}

// Leaves _colors alone, so after a direct call GetColor still returns the earlier value.
void ObjectMaterialController::SetSpriteColor(Color color, const std::string& propertyName) {
  for (const Ref<SpriteRenderer>& sprite : _spriteRenderer) sprite->OwnValues().SetColor(propertyName, color);
}

void ObjectMaterialController::SetImageColor(Color color, const std::string& propertyName) {
  for (const Ref<Image>& image : _uiImages) image->OwnMaterial()->SetColor(propertyName, color);
}

void ObjectMaterialController::SetShadowCasting(bool shadowcastOn) {
  for (const Ref<MeshRenderer>& mesh : Meshes())
    if (mesh) mesh->SetShadowCasting(shadowcastOn);
}

void ObjectMaterialController::SetHighlight(bool isHighlight) {
  // Stopped first, or the old pulse would overwrite the colours set below.
  _glowTween.Kill();
  // Takes out this object as well as dead entries, so a repeated call never lists it twice.
  _highlighted->RemoveWhere([this](const auto& other) { return !other || other.Get() == this; });
  if (!isHighlight) return SetColor(kGlow, Color::Black());
  _highlighted->Add(this);
  const Color glow = (_highlightColor ? _highlightColor->Value() : Color::White()) * highlightIntensity;
  SetColor(kGlow, glow);
  // Swings between the full glow and 30% of it: white starts at 0.5, falls to 0.15 in 0.4 seconds
  // and climbs back. The tween starts from GetColor, so the glow has to be stored before it.
  _glowTween = Tween::To(
                   this, [this] { return GetColor(kGlow); }, [this](Color color) { SetColor(kGlow, color); },
                   Lerp(glow, Color::Black(), 0.7f), 0.4f)
                   .SetEase(Ease::InOutSine)
                   .SetLoops(Tween::Endless, Loop::BackAndForth);
}

}  // namespace gearlock
