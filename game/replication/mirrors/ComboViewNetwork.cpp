/*
 * Repeats the host's combo counter, speed-up particles and projectile warning signs on the
 * clients' own ones. Each sync hands one NetworkComboState to the helpers, which pass its fields
 * through Mirror; an Aspect pairs the getter with the setter for that. All of it waits for the
 * combo view, so without one the particles and signs are not mirrored either.
 */
#include "game/replication/mirrors/ComboViewNetwork.h"

#include "engine/net/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/battle/combo/VFXComboController.h"
#include "game/battle/combo/VFXComboView.h"
#include "game/battle/hud/TankUIProjectileWarningView.h"
#include "game/presentation/effects/VFXSpeedUpConveyor.h"

namespace gearlock {

DESCRIBE(ComboViewNetwork) {
  FIELDS(_vfxComboView);
  REPLICATED(State);
}

namespace {

constexpr Aspect kCount{&VFXComboView::ShownCount, &VFXComboView::ShowCount};
constexpr Aspect kSpeedUp{&VFXSpeedUpConveyor::IsParticleActive, &VFXSpeedUpConveyor::SetParticleActive};
// Differences up to 0.001 are not written: a bar at 0.5 stays there for 0.5005 but moves for
// 0.502.
constexpr Aspect kFill{&Image::FillAmount, [](Image& bar, float fill) {
                         if (std::abs(bar.FillAmount() - fill) > 0.001f) bar.SetFillAmount(fill);
                       }};

// Gives null past the end, so a list with one entry can be asked for index 1. The index must not
// be negative.
Ref<SceneObject> EntryOf(const List<Ref<SceneObject>>& objects, int index) {
  return index < objects.Count() ? objects[index] : nullptr;
}

}  // namespace

void ComboViewNetwork::CacheComponents(SceneObject&) {
  if (VFXComboController::Instance) _vfxComboView = VFXComboController::Instance->view;
}

void ComboViewNetwork::Sync(SceneObject&) {
  if (!_vfxComboView) return;
  if (!HasStateAuthority()) _vfxComboView->SetEnabled(false);
  MirrorRecord(State, [&](NetworkComboState& state) {
    SyncCounter(state);
    Mirror(state.speedUpParticleActive, *VFXSpeedUpConveyor::Instance, kSpeedUp);
    SyncWarnings(state);
  });
}

void ComboViewNetwork::SyncCounter(NetworkComboState& state) {
  VFXComboView& counter = *_vfxComboView;
  Mirror(state.textScale, ObjectOf(counter.comboText), aspect::Scale);
  Mirror(state.delayBarFill, counter.delayBar, kFill);
  Mirror(state.comboCount, _vfxComboView, kCount);
  Mirror(state.comboActive, &counter.GetObject(), aspect::Active);
  Mirror(state.child1Active, EntryOf(counter.enabledObjectOnComboLevel, 1), aspect::Active);
  Mirror(state.child2Active, counter.bonusEffectText, aspect::Active);
}

void ComboViewNetwork::SyncWarnings(NetworkComboState& state) {
  // A scene may lack this view; the two warning fields then stay untouched while the rest of the
  // record is still mirrored.
  const Ref<TankUIProjectileWarningView> warning = *TankUIProjectileWarningView::instance;
  if (!warning) return;
  Mirror(state.warning1Active, EntryOf(warning->warningSigns, 0), aspect::Active);
  Mirror(state.warning2Active, EntryOf(warning->warningSigns, 1), aspect::Active);
}

}  // namespace gearlock
