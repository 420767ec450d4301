#pragma once
#include "game/core/Core.h"

namespace gearlock {

struct VectorStringDouble;

/// Yields the number that a requirement tests: 1 and 0 for true and false, the hash for a text.
/// The kinds that content can use are in ValueGetters.cpp.
class GameplayEventValueGetter : public DataAsset {
  ENGINE_CLASS(GameplayEventValueGetter, DataAsset)

 public:
  /// The argument of the evaluation under way; all requirements that name this getter share it.
  const std::string& TemporaryValue() const { return _temporaryValue; }
  void SetTemporaryValue(std::string value) { _temporaryValue = std::move(value); }

  VectorStringDouble GetValue();
  /// Logs what the getter sees now.
  virtual void TryExecute();

 protected:
  virtual double Measure() { return 0; }

  std::string State_Variable_Path = "Game/Variable/Gamestate";

 private:
  std::string _temporaryValue;
};

}  // namespace gearlock
