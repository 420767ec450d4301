#include "game/stage/objects/Door.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(Door) {
  FIELDS(sealsForUnlocking, _doorRenderer, _doorCollision, _openPosition, _openAnimationTime, _openThreshold,
         _onOpening);
  REQUIRED(_doorRenderer, _doorCollision);
  OPERATIONS(Unlock, Lock, Unseal, Seal);
}

void Door::Unseal() {
  seal = std::min(seal + 1, sealsForUnlocking);
  if (seal == sealsForUnlocking) Unlock();
}

void Door::Seal() {
  seal = std::max(seal - 1, 0);
  if (seal < sealsForUnlocking) Lock();
}

void Door::SetOpening(bool opens) {
  if (!std::exchange(isOpening, opens) && opens) _onOpening();
}

void Door::OnUpdate() {
  openOffset = MoveTowards(openOffset, isOpening ? 1 : 0, Time::Delta() / std::max(_openAnimationTime, 1e-8f));
  if (_doorRenderer->LocalPosition() != _openPosition * openOffset)
    _doorRenderer->SetLocalPosition(_openPosition * openOffset);
  _doorCollision->SetActive(openOffset < _openThreshold);
}

}  // namespace gearlock
