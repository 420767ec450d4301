#include "engine/net/Describe.h"
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/Replicated.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/registry/ItemResInstanceDataBankVar.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

/// Shows guests which shots a dispenser by the clock holds; its clock begins anew with each.
class DispenserQueueMirror : public NetworkBehaviour {
  ENGINE_CLASS(DispenserQueueMirror, NetworkBehaviour)

  /// A crew has one such dispenser. If a host spawned more, each would push out what the others show.
  static inline GameLocal<Ref<DispenserQueueMirror>> First;

  void OnLateUpdate() override;
  List<std::string> Ids() const;

  Ref<ItemResInstanceDataBankVar> _queue;
  Ref<FloatVariable> _clock;
  Ref<GameEventItemResInstanceData> _onChange;

  Replicated<List<std::string>> _hostIds;  // empty for a gap
};

DESCRIBE(DispenserQueueMirror) {
  FIELDS(_queue, _clock, _onChange);
  REQUIRED(_queue, _clock, _onChange);
  REPLICATED(_hostIds);
}

void DispenserQueueMirror::OnLateUpdate() {
  if (!IsSpawned()) return;
  if (!*First) First = this;
  if (*First != this) return;
  const List<std::string> ids = Ids();
  if (ids == *_hostIds) return;
  if (HasStateAuthority()) {
    _hostIds = ids;
    return;
  }
  List<Shared<ItemResourceInstanceData>> cards;
  for (const std::string& id : *_hostIds) {
    const Ref<ItemResourceData> kind = VariableGetter::GetProjectileDatabase()->Get(id);
    cards.Add(kind ? Make<ItemResourceInstanceData>(kind) : nullptr);
  }
  _queue->CreateNew(cards);
  _clock->SetValue(0);
  _onChange->Raise(cards.IsEmpty() ? nullptr : cards.Last());
}

List<std::string> DispenserQueueMirror::Ids() const {
  List<std::string> ids;
  for (const Shared<ItemResourceInstanceData>& card : _queue->Value())
    ids.Add(card && card->initialData ? card->initialData->GetID() : "");
  return ids;
}

}  // namespace gearlock
