#include "game/gameplay/items/ItemDispenserView.h"

#include "engine/animation/Animator.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/session/Role.h"
#include "game/tank/belts/ConveyorBeltSet.h"

namespace gearlock {

DESCRIBE(ItemDispenserView) {
  FIELDS(lights, thisConnectible, voltParticle);
  OPERATIONS(DispenseItem, SetLightColor);
}

namespace {

constexpr float kLampFadeSpeed = 3;  // of the alpha, a second
constexpr int kLongestStaticLine = 41;

}  // namespace

Ref<ItemDispenserView> ItemDispenserView::GetRandomActiveDispenser() {
  return activeItemDispenser->IsEmpty() ? nullptr : activeItemDispenser->First();
}

void ItemDispenserView::OnWake() {
  animator = Find<Animator>();
  if (!thisConnectible) thisConnectible = Find<ConnectibleObject>();
}

void ItemDispenserView::OnEnabled() {
  const ConnectibleDirections& exits = thisConnectible->outwardDirections();
  for (int i = _exitIndicator.Count(); i < exits.Count(); ++i) {
    const Quaternion turn =
        Quaternion::Euler(0, SignedAngle(Vector3::Right(), exits[i]->vectorDirection, Vector3::Up()), 0);
    _exitIndicator.Add(Copy(ExitIndicator(), {.parent = &GetObject(), .rotation = turn, .active = false}));
  }
  Follow(VariableGetter::GetConveyorBeltSetOnHeld()->OnValueChange(), {this, &Self::UpdateExitIndicator});
  activeItemDispenser->Add(this);
}

void ItemDispenserView::OnDisabled() { activeItemDispenser->Remove(this); }

void ItemDispenserView::OnUpdate() {
  lightColorCounter = std::max(0.0f, lightColorCounter - kLampFadeSpeed * Time::Delta());
  SetLightColor(Color::White().WithAlpha(lightColorCounter));
}

void ItemDispenserView::DispenseItem(Shared<ItemResourceInstanceData> itemData) {
  if (Role::IsClient()) return;
  const Ref<ItemResourceView> item = ItemResourceView::FetchPooledResourceItem(itemData->initialData);
  item->Init(Make<ItemResourceModel>(itemData, true));
  item->SetPosition(Position());
  item->Spawn();
  item->AssignItemToHandler(thisConnectible->Find<PipeAssembler>());
  Flash(itemData->currentData->GetColor());

  const GlobalConstant& rules = *GlobalConstant::instance();
  if (rules.projectileTrashData && itemData->currentData->GetID() == rules.projectileTrashData->GetID())
    RaiseIfSet(rules.trashCreatedEvent);
}

void ItemDispenserView::Flash(Color sparkColor) {
  lightColorCounter = 1;
  SetLightColor(Color::White());
  if (animator) animator->SetTrigger("open");
  if (!voltParticle) return;
  for (const Ref<ParticleSystem>& sparks : voltParticle->GetObject().FindAllBelow<ParticleSystem>(true)) {
    sparks->SetColor(sparkColor);
    sparks->Emit(2);
  }
}

void ItemDispenserView::SetLightColor(Color color) {
  for (const Ref<SpriteRenderer>& lamp : lights) lamp->SetColor(color);
}

void ItemDispenserView::UpdateExitIndicator() {
  const bool isBeltCarried = !VariableGetter::GetConveyorBeltSetOnHeld()->Items().IsEmpty();
  for (const Ref<SceneObject>& indicator : _exitIndicator) indicator->SetActive(isBeltCarried);
}

Vector2Int ItemDispenserView::GetNextEmptyGridPositionAfterStatics() const {
  Ref<ConnectibleObject> piece = thisConnectible;
  for (int steps = 0; steps < kLongestStaticLine && piece && !piece->outwardDirections().IsEmpty(); ++steps) {
    const ConnectibleObject::Line next = piece->GetNextConnectedConnectibles();
    if (next.IsEmpty() || !next.First()->IsStaticConveyor())
      return piece->CellTowards(piece->outwardDirections().First());
    piece = next.First();
  }
  return ItemGridPositionManager::GetIntGridPositionAt(Position());
}

}  // namespace gearlock
