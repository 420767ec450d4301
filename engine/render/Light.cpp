#include "engine/render/Light.h"

#include "engine/object/Describe.h"
#include "engine/render/MaterialCopies.h"
#include "engine/render/RenderSystem.h"

namespace engine {

DESCRIBE(Light) {
  FIELDS(kind, color, intensity, range);
  OPERATIONS(SetColor, SetIntensity);
}
DESCRIBE(Projector) { FIELDS(isOrthographic, orthographicSize, fieldOfView, length, material); }

namespace {
GameLocal<Color> ambient{Light::kUsualAmbient};
}

void Light::SetAmbient(const Color& color) { ambient = color; }
Color Light::GetAmbient() { return ambient; }

void Light::OnEnabled() { RenderSystem::Current().Add(*this); }
void Light::OnDisabled() { RenderSystem::Current().Remove(*this); }

void Projector::OnEnabled() { RenderSystem::Current().Add(*this); }
void Projector::OnDisabled() { RenderSystem::Current().Remove(*this); }

float Projector::Radius() const {
  return isOrthographic ? orthographicSize : std::tan(fieldOfView * DegreesToRadians / 2) * length;
}

void Projector::SetSharedMaterial(const Ref<Material>& value) {
  material = value;
  _isMaterialOwn = false;
}

Ref<Material> Projector::OwnMaterial() {
  if (!_isMaterialOwn) {
    _isMaterialOwn = true;
    material = MaterialCopies::Make(material, *this);
  }
  return material;
}

}  // namespace engine
