/*
 * Turns the load of one observed tile cluster into a number, a colour and a bar. Away from
 * clients, the tile's onUpdateVisual fills _text, _color and _fill; OnUpdate then shares these
 * with the peers and draws them. A peer without authority overwrites the same three fields from
 * the replicated values first, so the drawing code serves both.
 */
#include "game/tank/tiles/WeightLimitCounter.h"

#include "engine/net/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/session/Role.h"
#include "game/tank/tiles/WeightLimitTile.h"
#include "game/tank/tiles/WeightTileRuntimeSet.h"

namespace gearlock {

DESCRIBE(WeightLimitCounter) {
  FIELDS(activeWeightTileSet, tmpText, imageFill, _eventOnEnteringPanicMode, _eventOnExitingPanicMode);
  REQUIRED(tmpText, imageFill);
  REPLICATED(tmpTextColor, tileMatColor, imageFillAmount, stringtmpText);
  REMOTE(RPC_ShowEjection, Host, Clients);
}

static Color ColorOfRoom(int room) {
  if (room == 0) return {1, 0, 0, 1};
  if (room == 1) return {1, 0.5f, 0, 1};
  if (room == 2) return {0.85f, 0.85f, 0, 1};
  return {0.7f, 0.7f, 0.7f, 1};
}

void WeightLimitCounter::OnEnabled() {
  Instance = this;
  if (activeWeightTileSet) Follow(activeWeightTileSet->onValueChange, {this, &Self::TryInitObservedTile});
}

// Runs at start and again when the set reports a change, because a merge can hand the cluster to
// another manager, and the manager is the tile to listen to.
void WeightLimitCounter::TryInitObservedTile() {
  if (Role::IsClient() || !activeWeightTileSet) return;
  const Ref<WeightLimitTile> nearest = activeWeightTileSet->GetNearestWeightLimitTileFromPosition(Position());
  Observe(nearest ? nearest->ConnectedManager() : nullptr);
}

void WeightLimitCounter::Observe(Ref<WeightLimitTile> tile) {
  if (observedTile) observedTile->onUpdateVisual -= {this, &Self::UpdateVisualBasedOnObservedTile};
  observedTile = tile;
  if (observedTile) observedTile->onUpdateVisual += {this, &Self::UpdateVisualBasedOnObservedTile};
}

void WeightLimitCounter::UpdateVisualBasedOnObservedTile() {
  const int weight = observedTile->GetCurrentWeightOnTile(), limit = observedTile->GetMaxWeightLimit();
  const int room = limit - weight;
  // With a limit of 5, a weight of 3 leaves room 2: yellow, "2" and a bar at 0.6. A weight of 6
  // gives room -1: panic, "!!!" and 1.2, which OnUpdate clamps to 1.
  SetPanic(room < 0);
  if (room == 2) RaiseIfSet(WeightInDanger());
  _color = ColorOfRoom(std::max(room, 0));
  _text = isPanic ? kOverloaded : std::to_string(std::max(room, 0));
  // Without a positive limit the bar keeps its last value, which avoids a division by zero.
  if (limit >= 1) _fill = static_cast<float>(weight) / static_cast<float>(limit);
}

void WeightLimitCounter::SetPanic(bool isOn) {
  // Only a real change gets through, so the events fire once per crossing and the pulse isn't
  // restarted by each update.
  if (std::exchange(isPanic, isOn) == isOn) return;
  _pulse = 0;
  RaiseIfSet(isPanic ? _eventOnEnteringPanicMode : _eventOnExitingPanicMode);
}

void WeightLimitCounter::RPC_ShowEjection(Vector3 tilePosition) {
  REMOTE_CALL(RPC_ShowEjection, tilePosition);
  if (const auto tile = activeWeightTileSet ? activeWeightTileSet->GetWeightTileOnPosition(tilePosition) : nullptr)
    tile->ShowEjection();
}

void WeightLimitCounter::OnUpdate() {
  if (isPanic) {
    // Fades from white to red three times a second; Repeat wraps the pulse, so 1.05 goes on at
    // 0.05.
    _color = Color(1, 1 - _pulse, 1 - _pulse, 1);
    _pulse = Repeat(_pulse + Time::Delta() * 3, 1);
  }
  if (IsSpawned()) ShareWithPeers();
  if (tmpText->GetText() != _text) tmpText->SetText(_text);
  tmpText->SetColor(_color);
  imageFill->SetColor(_color);
  imageFill->SetFillAmount(Clamp01(_fill));
}

void WeightLimitCounter::ShareWithPeers() {
  if (HasStateAuthority()) {
    stringtmpText = NetworkText<16>(_text);
    tmpTextColor = _color;
    imageFillAmount = _fill;
  } else {
    _text = stringtmpText.Get().Text();
    _color = tmpTextColor;
    _fill = imageFillAmount;
    isPanic = _text == kOverloaded;  // its sound comes from the host: it may last for a frame
  }
}

}  // namespace gearlock
