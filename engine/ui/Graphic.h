#pragma once
#include "engine/render/Colored.h"
#include "engine/render/Painter.h"
#include "engine/scene/Component.h"
#include "engine/ui/Rectangle.h"

namespace engine {

class Material;

/// Base of everything that a canvas shows.
class Graphic : public Component, public IColored {
  ENGINE_CLASS(Graphic, Component)

 public:
  bool receivesPointer = true;

  Color GetColor() const override { return color; }
  void SetColor(const Color& value) override { color = value; }
  /// Copied on first use, so that writing to it changes this graphic alone.
  Ref<Material> OwnMaterial();
  Ref<Material> GetMaterial() const { return material; }
  void SetMaterial(const Ref<Material>& value);
  void SetReceivesPointer(bool value) { receivesPointer = value; }
  void SetOwnAlpha(float value) { SetAlpha(value); }

  Rectangle& GetRectangle() const;
  /// Units are those of the own object, about the pivot.
  virtual void Paint(Painter& painter) = 0;

  /// Multiplied with the colour; controls show their state with it.
  void SetStateColor(const Color& value) { _stateColor = value; }

 protected:
  Tint GetTint() const { return GetTint(color); }
  Tint GetTint(const Color& own) const;

  Color color = Color::White();
  Ref<Material> material;

 private:
  Color _stateColor = Color::White();
  bool _hasOwnMaterial = false;
};

}  // namespace engine
