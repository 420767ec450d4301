#pragma once
#include "engine/object/Enum.h"
#include "engine/render/Colored.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace engine {

ENGINE_ENUM(LightKind, Directional, Point);

/// A directional light shines along its forward axis; the first one counts.
class Light : public Component, public IColored {
  ENGINE_CLASS(Light, Component)

 public:
  LightKind kind = LightKind::Directional;
  float intensity = 1;
  float range = 10;  // of a point light

  Color GetColor() const override { return color; }
  void SetColor(const Color& value) override { color = value; }
  void SetIntensity(float value) { intensity = value; }

  /// Light from everywhere, for the whole running game.
  static void SetAmbient(const Color& color);
  /// What it is until something sets it.
  static constexpr Color kUsualAmbient{0.55f, 0.55f, 0.6f};
  static Color GetAmbient();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Color color = Color::White();
};

/// Casts a soft disc straight down onto the body there: the shadow of something that floats or jumps.
class Projector : public Component {
  ENGINE_CLASS(Projector, Component)

 public:
  bool isOrthographic = true;
  float orthographicSize = 0.5f;  // half the disc's height
  float fieldOfView = 10;         // degrees; otherwise gives the size at the full length
  float length = 10;

  float Radius() const;
  /// Its "_Color" colours the disc. The projector's own copy, made on first use.
  Ref<Material> OwnMaterial();
  Ref<Material> SharedMaterial() const { return material; }
  void SetSharedMaterial(const Ref<Material>& value);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Ref<Material> material;
  bool _isMaterialOwn = false;
};

}  // namespace engine
