#include "engine/ui/Graphic.h"

#include "engine/object/Describe.h"
#include "engine/render/MaterialCopies.h"
#include "engine/render/Painter.h"
#include "engine/render/Renderer.h"

namespace engine {

DESCRIBE(Graphic) {
  FIELDS(color, material, receivesPointer);
  OPERATIONS(SetColor, SetMaterial, SetReceivesPointer);
  description.Operation("SetAlpha", &Graphic::SetOwnAlpha);
  REQUIRES(Rectangle);
}

Rectangle& Graphic::GetRectangle() const { return *Rectangle::Of(GetObject()); }

void Graphic::SetMaterial(const Ref<Material>& value) {
  material = value;
  _hasOwnMaterial = false;
}
Ref<Material> Graphic::OwnMaterial() {
  if (!_hasOwnMaterial) material = MaterialCopies::Make(material, *this);
  _hasOwnMaterial = true;
  return material;
}

Tint Graphic::GetTint(const Color& own) const { return MakeTint(own * _stateColor, material, nullptr); }

}  // namespace engine
