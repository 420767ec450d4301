#pragma once
#include "engine/render/Renderer.h"
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace gearlock {

class ColorEffector;

/// Owns the colours of all sprites at and below its object. For each property of their material ("_Color", "_ColorR" …)
/// code sets a base colour, and effectors add to it or multiply it.
class SpriteRecolor : public Component {
  ENGINE_CLASS(SpriteRecolor, Component)

 public:
  static constexpr const char* kMainColor = "_Color";

  void SetColor(Color c, const std::string& colorPropertyName = kMainColor);
  Color GetColor(const std::string& colorPropertyName = kMainColor) { return GetFinalPropertyColor(colorPropertyName); }
  /// (base + additive effectors) × multiplying effectors; the base is white until it is set.
  Color GetFinalPropertyColor(const std::string& colorPropertyName);
  /// The main colour without the effectors.
  Color GetBaseColor() const { return _currentColorPropertyValues.Get(kMainColor, Color::White()); }

  /// The main colour jumps to this one and returns to white.
  void Blink(Color targetColor, float duration);
  void FadeTo(Color targetColor, float duration);

  /// Shows one property's final colour, or all for an empty name.
  void UpdateColor(const std::string& updatedPropertyName = "");
  /// Straight into the sprites, until the next update.
  void SetPropertyColor(Color c, const std::string& colorPropertyName);

  void AddColorEffector(Ref<ColorEffector> newEffector);
  void RemoveColorEffector(Ref<ColorEffector> removedEffector);

  void TrySetColor() { SetColor(Color::Red()); }
  void AutoFindSpriteRenderer() { CollectRenderers(false); }

  bool ChangeMaterial = true;  // all sprites get the recolouring material
  Ref<Material> CustomMaterialChange;
  Color NowColor = Color::White();  // the final colour computed last, of whichever property

 private:
  void CollectRenderers(bool withInactive);
  void TweenMainColor(Color from, Color to, float duration);

  List<Ref<Renderer>> _renderers;
  bool _isInitialized = false;
  bool _isSpriteMesh = false;  // only the main colour shows, as the sprites' own colour

  Map<std::string, Color> _currentColorPropertyValues;
  List<Ref<ColorEffector>> _colorEffectors;
  Ref<Material> _material;
  Tween _tween;
};

}  // namespace gearlock
