/*
 * Carries one pooled damage number from the host to the clients. The base class hands in a view,
 * the host's listened object or the client's own, and one list of pairs either reads that view
 * into the replicated values or shows the values on it. The number's parts are looked up once,
 * before the first Sync.
 */
#include "game/replication/mirrors/TankDamageNumberNetwork.h"

#include "engine/net/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/battle/hud/TankDamageNumber.h"

namespace gearlock {

DESCRIBE(TankDamageNumberNetwork) {
  FIELDS(_canvas);
  REQUIRED(_canvas);
  REPLICATED(HostPosition, HostRotation, HostScale, HostImageRotation, HostImageScale, DamageString, TextColor,
             ObjActive, ObjActiveNormal, ObjActiveWeak, ObjActiveSuper, ObjActiveBurn);
}

namespace {

constexpr Aspect kNumberText{[](const Label& label) { return NetworkText<64>(label.GetText()); },
                             [](Label& label, const NetworkText<64>& text) { label.SetText(text.Text()); }};

}  // namespace

void TankDamageNumberNetwork::CacheComponents(SceneObject& view) {
  clientTankDamageNumber = view.Find<TankDamageNumber>();
}

void TankDamageNumberNetwork::Sync(SceneObject& view) {
  // On a client the view is the object this mirror sits on, so the canvas is switched instead of
  // it.
  Mirror(ObjActive, HasStateAuthority() ? &view : _canvas, aspect::Active);
  // A hidden number keeps its last values; its new pose and text are read in the same pass that
  // finds it active again.
  if (!ObjActive) return;
  Mirror(HostPosition, &view, aspect::Position);
  Mirror(HostRotation, &view, aspect::Angles);
  Mirror(HostScale, &view, aspect::WorldScale);
  if (!clientTankDamageNumber) return;

  const TankDamageNumber& number = *clientTankDamageNumber;
  Mirror(HostImageRotation, number.bgImage, aspect::Angles);
  Mirror(HostImageScale, number.bgImage, aspect::Scale);
  Mirror(DamageString, number.text, kNumberText);
  Mirror(TextColor, number.text, aspect::Tint);
  Mirror(ObjActiveNormal, ObjectOf(number.bgNormalDamage), aspect::Active);
  Mirror(ObjActiveWeak, ObjectOf(number.bgWeakDamage), aspect::Active);
  Mirror(ObjActiveSuper, ObjectOf(number.bgSuperDamage), aspect::Active);
  Mirror(ObjActiveBurn, ObjectOf(number.bgBurnDamage), aspect::Active);
}

}  // namespace gearlock
