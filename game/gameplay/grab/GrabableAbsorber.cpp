#include "game/gameplay/grab/GrabableAbsorber.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "game/data/registry/GrabableAbsorberSet.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

DESCRIBE(GrabableAbsorber) {
  FIELDS(acceptedGrabable, onAbsorbGrabable, onHighlighted, onHighlightedExit, absorbEffect);
}

Ref<GrabableAbsorberSet> GrabableAbsorber::activeAbsorberSet() {
  return VariableGetter::GetGrabableAbsorberSetActive();
}

Ref<ProjectileScrapSet> GrabableAbsorber::scrapSetOnHeld() { return VariableGetter::GetProjectileScrapSetOnHeld(); }

void GrabableAbsorber::OnEnabled() {
  if (!absorbEffect) {
    ASSET(SceneObject, Template, "/VFX/GrabableAbsorberIndicator");
    if (const auto glow = Template()) absorbEffect = Copy(glow, {.parent = &GetObject(), .active = false});
  }
  activeAbsorberSet()->AddItem(this);
  Follow(scrapSetOnHeld()->onValueChange, {this, &Self::RefreshGlow});
}

void GrabableAbsorber::OnDisabled() {
  activeAbsorberSet()->RemoveItem(this);
  if (!IsBeingDestroyed()) RefreshGlow();
}

void GrabableAbsorber::RefreshGlow() {
  if (absorbEffect) absorbEffect->SetActive(IsEnabled() && scrapSetOnHeld()->ScrapCount() > 0);
}

Ref<GrabableAbsorber> GrabableAbsorber::GetAbsorberOnPosition(const Vector3& position) {
  for (const Ref<Collider>& collider : ItemGridPositionManager::OverlapCell(position, LayerMask::Of({"Default"})))
    if (const Ref<GrabableAbsorber> absorber = collider->Find<GrabableAbsorber>()) return absorber;
  return {};
}

bool GrabableAbsorber::isAccepting(const Ref<GrabableType>& type) const {
  return IsEnabled() && acceptedGrabable.Contains(type);
}

void GrabableAbsorber::HighlightEnter(const Ref<GridVisualTester>& cursor) {
  Forget(cursor);
  grabberHighlighting.Add(cursor);
  if (grabberHighlighting.Count() == 1) onHighlighted();
}

void GrabableAbsorber::HighlightExit(const Ref<GridVisualTester>& cursor) {
  Forget(cursor);
  if (grabberHighlighting.IsEmpty()) onHighlightedExit();
}

/// Also the cursors of players who have left.
void GrabableAbsorber::Forget(const Ref<GridVisualTester>& cursor) {
  grabberHighlighting.RemoveWhere([&](const Ref<GridVisualTester>& each) { return !each || each == cursor; });
}

}  // namespace gearlock
