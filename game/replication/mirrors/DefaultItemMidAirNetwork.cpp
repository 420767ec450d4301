/*
 * Carries a flying projectile's pose, sprite, colours, durability and damage display from the host
 * to the clients. CacheComponents looks up the parts below the view, and Sync then passes each
 * value through Mirror. Root, warning and damage display come first, as they do not depend on the
 * sprite renderer.
 */
#include "game/replication/mirrors/DefaultItemMidAirNetwork.h"

#include "engine/net/Describe.h"
#include "game/battle/flight/TankProjectileMidAirDamageParticleView.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/gameplay/items/ItemColorView.h"

namespace gearlock {

DESCRIBE(DefaultItemMidAirNetwork) {
  FIELDS(atlasPicker);
  REPLICATED(projectileHostPosition, projectileHostRotation, projectileVisualRotation, projectileHostScale,
             projectileHostVisualScale, projectileHostDamageVisualScale, projectileHostDurabilityScale,
             projectileImageName, projectileImageColor, _outline, _durability, weaknessActive, damageParticleActive,
             damageROT);
}

namespace {

using DamageView = TankProjectileMidAirDamageParticleView;
// The value travels as a float, but the view's setter takes a whole number, hence the conversion
// on the way in.
constexpr Aspect kDamage{&DamageView::DamageNow,
                         [](DamageView& view, float damage) { view.SetDamageVisual(ToInt(damage)); }};

}  // namespace

void DefaultItemMidAirNetwork::CacheComponents(SceneObject& view) {
  _renderer = view.FindBelow<SpriteRenderer>(true);
  _colorView = view.FindBelow<ItemColorView>(true);
  _damageView = view.FindBelow<DamageView>(true);
  // Found by name, so renaming this child in the template cuts the warning off from
  // weaknessActive.
  _weaknessWarning = view.FindChild("WeaknessWarning");
}

void DefaultItemMidAirNetwork::Sync(SceneObject& view) {
  Mirror(projectileHostPosition, &view, aspect::Position);
  Mirror(projectileHostRotation, &view, aspect::Angles);
  Mirror(projectileHostScale, &view, aspect::Scale);
  Mirror(weaknessActive, _weaknessWarning, aspect::Active);

  Mirror(projectileHostDamageVisualScale, ObjectOf(_damageView), aspect::Scale);
  Mirror(damageParticleActive, ObjectOf(_damageView), aspect::Active);
  Mirror(damageROT, _damageView, kDamage);

  // Without a renderer the outline and durability are skipped too, even if a colour view was
  // found.
  if (!_renderer) return;
  SceneObject& picture = _renderer->GetObject();
  Mirror(projectileVisualRotation, &picture, aspect::Angles);
  Mirror(projectileHostVisualScale, &picture, aspect::Scale);
  // This scale belongs to the picture's parent and multiplies with the picture's own: 2 here and
  // 0.5 there show the sprite at its plain size.
  Mirror(projectileHostDurabilityScale, picture.Parent(), aspect::Scale);
  MirrorSprite(projectileImageName, _renderer->GetSprite(), atlasPicker);
  Mirror(projectileImageColor, _renderer, aspect::Tint);
  Mirror(_outline, _colorView, Aspect{&ItemColorView::ItemColor, &ItemColorView::SetItemColor});
  Mirror(_durability, _colorView, Aspect{&ItemColorView::ItemDurability, &ItemColorView::SetItemDurability});
}

}  // namespace gearlock
