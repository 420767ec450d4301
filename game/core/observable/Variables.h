#pragma once
#include "engine/math/Rect.h"
#include "game/core/observable/IDynamicScriptable.h"
#include "game/core/observable/ScriptableVariable.h"

namespace gearlock {

class BoolVariable : public ScriptableVariable<bool>, public IDynamicScriptable {
  ENGINE_CLASS(BoolVariable, ScriptableVariable)

 public:
  void Clear() override { SetValue(false); }
};

class IntVariable : public ScriptableVariable<int>, public IDynamicScriptable {
  ENGINE_CLASS(IntVariable, ScriptableVariable)

 public:
  /// Draws the mask with which encrypted variables hide what is written from now on.
  static void InitSeed();

  int Value() const override { return _value ^ _mask; }
  void SetValue(int value) override;
  void Clear() override { SetValue(0); }
  void ClearOnValueChange() { OnValueChange().Clear(); }

 private:
  static inline GameLocal<int> _Random_Seed;

  bool _isEncrypted = false;  // keeps the plain number out of memory
  int _mask = 0;              // the one that the stored value was written with
};

class FloatVariable : public ScriptableVariable<float> {
  ENGINE_CLASS(FloatVariable, ScriptableVariable)

 public:
  static Ref<FloatVariable> Create() { return AssetStore::Create<FloatVariable>(); }
  bool ValidateValue() const override { return !_isPercentage || (_value >= 0 && _value <= 1); }

 private:
  void OnLoaded() override;

  bool _isPercentage = false;
};

#define VARIABLE(Name, T)                     \
  class Name : public ScriptableVariable<T> { \
    ENGINE_CLASS(Name, ScriptableVariable)    \
  }
VARIABLE(ColorVariable, Color);
VARIABLE(RectVariable, Rect);
VARIABLE(StringVariable, std::string);
VARIABLE(Vector3IntVariable, Vector3Int);
VARIABLE(Vector3Variable, Vector3);
#undef VARIABLE

/// A fixed number in a definition, unless a variable stands in for it.
struct FloatValueClassable {
  float _floatStaticValue = 0;
  Ref<FloatVariable> _floatValueClass;
  ENGINE_STRUCT(FloatValueClassable, _floatStaticValue, _floatValueClass)

  float StaticValue() const { return _floatStaticValue; }
  float Value() const { return _floatValueClass ? _floatValueClass->Value() : _floatStaticValue; }
  void SetClassValue(Ref<FloatVariable> value) { _floatValueClass = value; }
  /// Takes over the variable's value; false when there is nothing to take.
  bool TryCopyClassToStatic();
};

struct IntValueClassable {
  int _intStaticValue = 0;
  Ref<IntVariable> _intValueClass;
  ENGINE_STRUCT(IntValueClassable, _intStaticValue, _intValueClass)

  int StaticValue() const { return _intStaticValue; }
  int Value() const { return _intValueClass ? _intValueClass->Value() : _intStaticValue; }
  void SetClassValue(Ref<IntVariable> value) { _intValueClass = value; }
  bool TryCopyClassToStatic();
};

}  // namespace gearlock
