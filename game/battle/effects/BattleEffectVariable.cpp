/*
 * Keeps a flat list of effects, each with an owner, a buff name and a number, and answers
 * questions about a buff by walking that list. Adding, removing and replacing update the list
 * first and then run the listeners, so a listener reads the new values. The same buff may come
 * from several owners, and the getters differ in how they combine such entries.
 */
#include "game/battle/effects/BattleEffectVariable.h"

#include "engine/net/Words.h"

namespace gearlock {

DESCRIBE(BattleEffectVariable) {
  FIELDS(_effects, _infos);
  OPERATIONS(AddEffect, AddEffectBool, RemoveEffect, Clear);
}

void BattleEffect::WriteWords(WordWriter& writer) const {
  writer.Text(Owner);
  writer.Text(BuffID);
  // The bits of the double travel unchanged, so the reader gets exactly the same value. ReadWords
  // must take the fields in this order.
  engine::WriteWords(writer, std::bit_cast<uint64_t>(Value));
}

void BattleEffect::ReadWords(WordReader& reader) {
  Owner = reader.Text();
  BuffID = reader.Text();
  uint64_t bits;
  engine::ReadWords(reader, bits);
  Value = std::bit_cast<double>(bits);
}

void BattleEffectVariable::AddEffect(std::string owner, std::string buffID, double value) {
  // The first effect of an owner wins; a second one is dropped without a notification, even for
  // another buff.
  if (_effects.Any([&](const BattleEffect& effect) { return effect.Owner == owner; })) return;
  _effects.Add({std::move(owner), buffID, value});
  Notify(buffID);
}

void BattleEffectVariable::AddEffectBool(std::string owner, std::string buffID, bool value) {
  // Unlike AddEffect, this replaces the buff's entries from any owner, so one flag remains.
  _effects.RemoveWhere([&](const BattleEffect& effect) { return effect.BuffID == buffID; });
  _effects.Add({std::move(owner), buffID, value ? 1.0 : 0.0});
  Notify(buffID);
}

void BattleEffectVariable::RemoveEffect(std::string owner) {
  // The names are copied before the entries go, and the listeners run once the list is settled,
  // since they may change it.
  List<std::string> changed;
  for (const BattleEffect& effect : _effects)
    if (effect.Owner == owner) changed.Add(effect.BuffID);
  _effects.RemoveWhere([&](const BattleEffect& effect) { return effect.Owner == owner; });
  for (const std::string& buffID : changed) Notify(buffID);
}

void BattleEffectVariable::Replace(const List<BattleEffect>& effects) {
  _effects = effects;
  for (const auto& [name, listeners] : Map(_onValueChange)) listeners.Invoke();
}

void BattleEffectVariable::Clear() {
  Replace({});
  _onValueChange.Clear();
}

double BattleEffectVariable::GetValueSum(std::string_view buffID) const {
  double sum = 0;
  for (const BattleEffect& effect : _effects)
    if (effect.BuffID == buffID) sum += effect.Value;
  return sum;
}

double BattleEffectVariable::GetValueProduct(std::string_view buffID, double defaultValue) const {
  // With no match the default comes back; otherwise it is one of the factors.
  double product = defaultValue;
  for (const BattleEffect& effect : _effects)
    if (effect.BuffID == buffID) product *= effect.Value;
  return product;
}

double BattleEffectVariable::GetValueMultipliedBy(std::string_view buffID) const {
  // Adds up running products: 2, 3 and 0.5 give 2 + 6 + 3 = 11. Zeros at the start are skipped,
  // and the values after the first non-zero one count without their sign.
  double term = 0, total = 0;
  for (const BattleEffect& effect : _effects) {
    if (effect.BuffID != buffID) continue;
    if (total == 0) {
      term += effect.Value;
      total = term;
    } else {
      term *= std::abs(static_cast<float>(effect.Value));
      total += term;
    }
  }
  return total;
}

bool BattleEffectVariable::GetBoolValue(std::string_view buffID) const {
  // The first matching entry decides, and a value other than exactly 1 is false.
  for (const BattleEffect& effect : _effects)
    if (effect.BuffID == buffID) return effect.Value == 1;
  return false;
}

static const NameKind battleEffects("battle effect",
                                    [](std::string_view id) { return BattleEffectVariable::Get()->IsKnown(id); });

bool BattleEffectVariable::IsKnown(std::string_view id) const {
  return _infos.Any([id](const BattleEffectInfo& entry) { return entry.id == id; });
}

std::string BattleEffectVariable::GetInfo(std::string_view id) const {
  for (const BattleEffectInfo& entry : _infos)
    if (entry.id == id) return entry.info;
  return "info on [" + std::string(id) + "] not found";
}

void BattleEffectVariable::RegisterOnValueChange(const std::string& buffID, Callback<void()> callback) {
  _onValueChange.GetOrAdd(buffID).Add(std::move(callback));
}

void BattleEffectVariable::UnregisterOnValueChange(const std::string& buffID, const Callback<void()>& callback) {
  // Looks the name up without adding it, so a name that has no listeners leaves the map as it was.
  if (Chain<void()>* listeners = _onValueChange.Find(buffID)) listeners->Remove(callback);
}

// Runs a copy: a listener may register another name, which moves the map's entries.
void BattleEffectVariable::Notify(const std::string& buffID) const { _onValueChange.Get(buffID).Invoke(); }

}  // namespace gearlock
