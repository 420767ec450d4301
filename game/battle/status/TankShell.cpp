#include "game/battle/status/TankShell.h"

#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(TankShell) {
  FIELDS(_armor, _maxHealth, _animationRequest);
  REQUIRED(_armor, _maxHealth, _animationRequest);
}

void TankShell::Close(float seconds) {
  constexpr float kStrength = 1.5f;
  const int full = RoundToInt(kStrength * static_cast<float>(_maxHealth->Value()));
  _armor->SetValue(std::max(_armor->Value(), full));
  _wearPerSecond = static_cast<float>(full) / seconds;
  _worn = 0;
  _isClosed = true;
  _animationRequest->Raise({EReplaceAnimType::SetOverrideLoop, "Tank_Curled"});
}

void TankShell::OnUpdate() {
  if (!_isClosed) return;
  _worn += _wearPerSecond * Time::Delta();
  const int lost = FloorToInt(_worn);
  _worn -= static_cast<float>(lost);
  if (lost > 0) _armor->SetValue(std::max(_armor->Value() - lost, 0));
  if (_armor->Value() > 0) return;
  _isClosed = false;
  _animationRequest->Raise({EReplaceAnimType::RemoveOverrideLoop, ""});
}

}  // namespace gearlock
