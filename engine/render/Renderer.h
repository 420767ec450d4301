#pragma once
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace engine {

class Painter;
struct Surface;
struct Tint;
struct View;

/// How a material, and values that go over it, colour a flat thing. Both may be missing.
Tint MakeTint(const Color& color, const Ref<Material>& material, const MaterialValues* values);

/// Base of all that shows itself in the world.
///
/// Flat things are drawn from the far to the near ones within their sorting layer and order. "layers.json" names these
/// layers from back to front.
class Renderer : public Component {
  ENGINE_CLASS(Renderer, Component)

 public:
  std::string sortingLayer = "Default";
  int sortingOrder = 0;

  /// Written into by everybody who shares it.
  Ref<Material> SharedMaterial() const { return materials.IsEmpty() ? Ref<Material>() : materials[0]; }
  const List<Ref<Material>>& SharedMaterials() const { return materials; }
  void SetSharedMaterial(const Ref<Material>& material);
  void SetSharedMaterials(const List<Ref<Material>>& value);
  /// The renderer's own copies, made on first use.
  Ref<Material> OwnMaterial();
  List<Ref<Material>> OwnMaterials();

  /// Values that go over the materials', for this renderer alone: read, change, write back.
  MaterialValues GetValues() const { return _values; }
  void SetValues(const MaterialValues& values) { _values = values; }
  /// The same, to be changed in place.
  MaterialValues& OwnValues() { return _values; }

  /// In the world.
  virtual Bounds GetBounds() const;

  // For the picture.
  /// Solid bodies are drawn first, in any order.
  virtual bool IsSolid() const { return false; }
  virtual Vector3 SortingPoint() const { return Position(); }
  virtual void Paint(Painter& painter, const View& view) {}
  int SortingLayerPlace() const;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

  /// How material and own values colour a flat thing.
  Tint GetTint(const Color& color) const;
  Surface GetSurface(int material) const;

  List<Ref<Material>> materials;

 private:
  MaterialValues _values;
  bool _hasOwnMaterials = false;
  mutable std::string _placedLayer;
  mutable int _layerPlace = 1;
};

}  // namespace engine
