#pragma once
#include "game/core/AssetPath.h"
#include "game/core/observable/IDynamicScriptable.h"

namespace engine {
class WordReader;
class WordWriter;
}  // namespace engine

namespace gearlock {

struct BattleEffect {
  std::string Owner;   // who added it: the key of removal
  std::string BuffID;  // its name: the key of every read
  double Value = 0;    // a flag is 1 or 0
  bool operator==(const BattleEffect&) const = default;
  void WriteWords(engine::WordWriter& writer) const;
  void ReadWords(engine::WordReader& reader);
  ENGINE_STRUCT(BattleEffect, Owner, BuffID, Value)
};

struct BattleEffectInfo {
  std::string id, info;
  ENGINE_STRUCT(BattleEffectInfo, id, info)
};

/// The named numbers and flags that modifiers have switched on for this run. In battle, guests have the host's.
class BattleEffectVariable : public DataAsset, public IDynamicScriptable {
  ENGINE_CLASS(BattleEffectVariable, DataAsset)

 public:
  ASSET(BattleEffectVariable, Get, "Variable/Tank Battle/Variable_Active_Battle_Effect");

  /// Ignored when the owner holds an effect already, of whatever name.
  void AddEffect(std::string owner, std::string buffID, double value);
  /// Takes the place of whatever flag or number has that name.
  void AddEffectBool(std::string owner, std::string buffID, bool value);
  void RemoveEffect(std::string owner);
  const List<BattleEffect>& Effects() const { return _effects; }
  void Replace(const List<BattleEffect>& effects);
  /// Listeners hear of it once, and are dropped.
  void Clear() override;

  double GetValueSum(std::string_view buffID) const;
  double GetValueProduct(std::string_view buffID, double defaultValue = 1) const;
  /// For the values a, b, c: a + a·|b| + a·|b|·|c|.
  double GetValueMultipliedBy(std::string_view buffID) const;
  bool GetBoolValue(std::string_view buffID) const;
  std::string GetInfo(std::string_view id) const;
  /// Content that names another effect sets a number that nobody reads.
  bool IsKnown(std::string_view id) const;

  void RegisterOnValueChange(const std::string& buffID, Callback<void()> callback);
  void UnregisterOnValueChange(const std::string& buffID, const Callback<void()>& callback);

 private:
  void Notify(const std::string& buffID) const;

  List<BattleEffect> _effects;
  List<BattleEffectInfo> _infos;

  Map<std::string, Chain<void()>> _onValueChange;
};

}  // namespace gearlock
