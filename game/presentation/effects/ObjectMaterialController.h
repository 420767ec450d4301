#pragma once
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace engine {
class Image;
class MeshRenderer;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class ColorVariable;

/// Colours all meshes, sprites and images of one object at once, and leaves their shared materials alone.
class ObjectMaterialController : public Component {
  ENGINE_CLASS(ObjectMaterialController, Component)

 public:
  void SetColor(const std::string& colorPropertyName, Color color);
  Color GetColor(const std::string& colorPropertyName) const { return _colors.Get(colorPropertyName); }
  void SetSpriteColor(Color color, const std::string& propertyName);
  void SetImageColor(Color color, const std::string& propertyName);
  void SetShadowCasting(bool shadowcastOn);
  /// A glow that pulses.
  void SetHighlight(bool isHighlight);
  /// Some may have been destroyed since.
  static const List<Ref<ObjectMaterialController>>& Highlighted() { return *_highlighted; }

 private:
  const List<Ref<MeshRenderer>>& Meshes();

  List<Ref<MeshRenderer>> _renderers;  // all below the object unless content names some
  List<Ref<SpriteRenderer>> _spriteRenderer;
  List<Ref<Image>> _uiImages;
  Ref<ColorVariable> _highlightColor;  // white without one

  Map<std::string, Color> _colors;
  Tween _glowTween;
  static inline GameLocal<List<Ref<ObjectMaterialController>>> _highlighted;
};

}  // namespace gearlock
