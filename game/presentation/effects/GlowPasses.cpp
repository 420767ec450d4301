// Glow and see-through, drawn straight over a camera's picture. Only content names these classes, so they have no
// header.
#include "engine/render/Camera.h"
#include "engine/render/HiddenParts.h"
#include "engine/render/Painter.h"
#include "engine/render/ScreenEffects.h"
#include "engine/render/SpriteRenderer.h"
#include "game/core/Core.h"
#include "game/presentation/effects/ObjectMaterialController.h"

namespace gearlock {

/// The sprites below it shine through whatever stands in front of them.
class SeeThroughBody : public Component {
  ENGINE_CLASS(SeeThroughBody, Component)

 public:
  static inline GameLocal<List<Ref<SeeThroughBody>>> All;

 private:
  void OnEnabled() override { All->Add(this); }
  void OnDisabled() override { All->Remove(Ref<SeeThroughBody>(this)); }
};
DESCRIBE(SeeThroughBody) {}

class SeeThroughPrePass : public Component {
  ENGINE_CLASS(SeeThroughPrePass, Component)

 public:
  void Paint(Painter& painter, const engine::View& view) const {
    std::vector<Renderer*> sprites;
    for (const Ref<SeeThroughBody>& body : *SeeThroughBody::All)
      if (body)
        for (const Ref<SpriteRenderer>& sprite : body->GetObject().FindAllBelow<SpriteRenderer>())
          if (sprite->IsEnabled() && sprite->comesForward) sprites.push_back(sprite.Get());
    PaintHiddenParts(painter, view, std::move(sprites), _opacity);
  }

 private:
  float _opacity = 0.45f;
};
DESCRIBE(SeeThroughPrePass) { FIELDS(_opacity); }

/// A halo around everything that is highlighted.
class GlowPrePass : public Component {
  ENGINE_CLASS(GlowPrePass, Component)

 public:
  void Paint(Painter& painter, const Quaternion& facing, float intensity) const {
    for (const Ref<ObjectMaterialController>& object : ObjectMaterialController::Highlighted()) {
      if (!object || !object->IsActiveAndEnabled()) continue;
      const Color light = object->GetColor("_EmissionColor") * (intensity * _strength);
      painter.Transform(Matrix4::TRS(object->Position(), facing, Vector3::One()));
      painter.DrawDisc({-_radius, -_radius, 2 * _radius, 2 * _radius}, {.color = light.WithAlpha(1), .glow = 1});
    }
  }

 private:
  float _radius = 3, _strength = 0.25f;
};
DESCRIBE(GlowPrePass) { FIELDS(_radius, _strength); }

/// Beside a camera and the two passes above: draws them over its picture.
class GlowComposite : public ScreenEffect {
  ENGINE_CLASS(GlowComposite, ScreenEffect)

  void Paint(Painter& painter, const Rect&) override {
    const engine::View view = LookAgain(painter, *Find<Camera>());
    if (const auto pass = Find<SeeThroughPrePass>(); pass && pass->IsEnabled()) pass->Paint(painter, view);
    if (const auto pass = Find<GlowPrePass>(); pass && pass->IsEnabled())
      pass->Paint(painter, GetObject().Rotation(), Intensity);
  }

  float Intensity = 2;
};
DESCRIBE(GlowComposite) { FIELDS(Intensity); }

/// Lays a material's colour over a camera's picture.
class ShaderCamera : public ScreenEffect {
  ENGINE_CLASS(ShaderCamera, ScreenEffect)

  void Paint(Painter& painter, const Rect& pixels) override {
    if (!effectMat) return;
    painter.Look(engine::View::Screen(painter.ScreenSize()));
    painter.Transform({});
    painter.DrawBox(pixels, effectMat->GetColor("_Color"));
  }

  Ref<Material> effectMat;
};
DESCRIBE(ShaderCamera) { FIELDS(effectMat); }

/// Marks a camera that looks down at the floor's angle.
class IsoCameraAngle : public Component {
  ENGINE_CLASS(IsoCameraAngle, Component)
};
DESCRIBE(IsoCameraAngle) {}

}  // namespace gearlock
