#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(ObservableAsset) { OPERATIONS(InvokeValueChange); }
DESCRIBE(BoolVariable) { OPERATIONS(Clear); }
DESCRIBE(IntVariable) {
  FIELDS(_isEncrypted, _mask);
  OPERATIONS(Clear, ClearOnValueChange);
}
DESCRIBE(FloatVariable) { FIELDS(_isPercentage); }
DESCRIBE(ColorVariable) {}
DESCRIBE(RectVariable) {}
DESCRIBE(StringVariable) {}
DESCRIBE(Vector3IntVariable) {}
DESCRIBE(Vector3Variable) {}

void IntVariable::InitSeed() { _Random_Seed = Random::Current().Range(1, std::numeric_limits<int>::max()); }

void IntVariable::SetValue(int value) {
  _mask = _isEncrypted ? *_Random_Seed : 0;
  ScriptableVariable::SetValue(value ^ _mask);
}

void FloatVariable::OnLoaded() {
  if (!Path().empty() && !ValidateValue()) throw std::runtime_error("a percentage lies between 0 and 1");
}

bool FloatValueClassable::TryCopyClassToStatic() {
  // The next float above 1 + 0.0001 still counts as equal, so the margin is added before comparing.
  const float value = Value();
  if (value <= _floatStaticValue + 0.0001f && value >= _floatStaticValue - 0.0001f) return false;
  _floatStaticValue = value;
  return true;
}

bool IntValueClassable::TryCopyClassToStatic() {
  if (Value() == _intStaticValue) return false;
  LogInfo(fmt::format("{}<static class>{}", _intStaticValue, Value()));
  _intStaticValue = Value();
  return true;
}

}  // namespace gearlock
