/*
 * Records what the player has met, learnt and won of each tank. The Note methods find or create
 * the tank's record, change it and then notify through OnUpdate; gaining the last part also raises
 * the event for a new tank. Whether a tank is obtained is not stored as a flag but worked out from
 * the gained parts and the tank's definition.
 */
#include "game/data/save/SaveGameTankDiscoveryVariable.h"

#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/TankVariable.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

DESCRIBE(SaveGameTankDiscoveryVariable) {
  FIELDS(_bonusUnlockedTank);
  OPERATIONS(Clear, TriggerOnChange, NoteGainPart, NoteGainTank, NoteTankDefated, NoteTankEncountered);
}

// An unknown tank has 0 parts, which makes it unobtainable rather than an error.
int TankDiscoveryData::PartCount() const {
  const Ref<TankVariable> tank = TankVariable::Get(tankName);
  return tank ? tank->GetPartsCount() : 0;
}

// Without the Obtainable check a tank with no parts would count as obtained, since 0 equals 0.
// With 4 parts, 3 gained gives false and 4 gives true.
bool TankDiscoveryData::IsTankObtained() const { return Obtainable() && gainedPart.Count() == PartCount(); }

void TankDiscoveryData::ListSaved(SaveForm& form) {
  SAVED(tankName, isTankEncountered, discoveredProjectile, discoveredImmunity, discoveredWeakness, gainedPart,
        totalDefeatedCount);
  // Both values are derived, so no member takes them back on loading.
  form.Computed("IsTankObtained", [&] { return IsTankObtained(); });
  form.Computed("Obtainable", [&] { return Obtainable(); });
}

// Made on first use and then shared by all callers, so a write to it would show up in every later
// lookup of an empty name. The Note methods therefore turn empty names away first.
Shared<TankDiscoveryData> SaveGameTankDiscoveryVariable::InvalidDiscoveryData() {
  static GameLocal<Shared<TankDiscoveryData>> nameless;
  if (!*nameless) nameless = Make<TankDiscoveryData>();
  return *nameless;
}

// Null records are dropped here because the loops over the list dereference each entry unchecked.
void SaveGameTankDiscoveryVariable::SetData(const List<Shared<TankDiscoveryData>>& discoveredData) {
  _discoveryDatas = discoveredData;
  _discoveryDatas.RemoveWhere([](const Shared<TankDiscoveryData>& record) { return !record; });
}

// A new record joins the list without a notice. The caller shares the record with the list, so
// changes to it are changes to the saved data.
Shared<TankDiscoveryData> SaveGameTankDiscoveryVariable::GetTankDiscoveryData(const std::string& tankName) {
  if (tankName.empty()) return InvalidDiscoveryData();
  for (const Shared<TankDiscoveryData>& record : _discoveryDatas)
    if (record->tankName == tankName) return record;
  return _discoveryDatas.Add(Make<TankDiscoveryData>(tankName));
}

// The member pointer picks which of the record's lists takes the id, so one routine serves
// projectiles, weaknesses, immunities and parts. A repeated id returns false and sends no notice.
bool SaveGameTankDiscoveryVariable::NoteId(const std::string& tankName, List<std::string> TankDiscoveryData::* list,
                                           const std::string& id) {
  if (tankName.empty()) return false;
  List<std::string>& ids = (*GetTankDiscoveryData(tankName)).*list;
  if (ids.Contains(id)) return false;
  ids.Add(id);
  OnUpdate();
  return true;
}

// The id comes from the most basic form, so firing different forms that share it counts as news
// only once.
bool SaveGameTankDiscoveryVariable::NoteTankFiringProjectile(const std::string& tankName,
                                                             Ref<ItemResourceData> projectileFired) {
  return NoteId(tankName, &TankDiscoveryData::discoveredProjectile, projectileFired->GetMostBasicForm()->GetID());
}

bool SaveGameTankDiscoveryVariable::NoteTankHitWithWeakness(const std::string& tankName,
                                                            Ref<ItemResourceData> projectileHitting) {
  return NoteId(tankName, &TankDiscoveryData::discoveredWeakness, projectileHitting->GetMostBasicForm()->GetID());
}

bool SaveGameTankDiscoveryVariable::NoteTankHitWithImmunity(const std::string& tankName,
                                                            Ref<ItemResourceData> projectileHitting) {
  return NoteId(tankName, &TankDiscoveryData::discoveredImmunity, projectileHitting->GetMostBasicForm()->GetID());
}

// NoteId has added the part and sent OnUpdate before the test for completeness. As a part already
// held returns early, the event goes out on gaining the missing part, not on each later pickup:
// with 4 parts, the fourth raises it and a repeat doesn't.
bool SaveGameTankDiscoveryVariable::NoteGainPart(const std::string& tankName, const std::string& partId) {
  if (!NoteId(tankName, &TankDiscoveryData::gainedPart, partId)) return false;
  LogInfo("TANK GAIN");
  if (GetTankDiscoveryData(tankName)->IsTankObtained()) {
    RaiseIfSet(NewTankTrigger(), tankName);
    LogInfo("SIGNAL RAISED!!!!!");
  }
  LogInfo("TANK GAIN DONE");
  return true;
}

bool SaveGameTankDiscoveryVariable::NoteGainTank(const std::string& tankName, bool triggerChange) {
  const Ref<TankVariable> tank = TankVariable::Get(tankName);
  // Tested before the lookup below, which would otherwise create a record for an unknown tank.
  if (!tank) return false;
  // The reference stays valid after the returned pointer is gone, because the list also holds the
  // record.
  List<std::string>& gained = GetTankDiscoveryData(tankName)->gainedPart;
  for (const TankPart& part : tank->GetParts())
    if (!gained.Contains(part.PartID())) gained.Add(part.PartID());
  // Loading passes false, so that restoring or granting tanks sends neither the update nor the
  // event for a new tank.
  if (triggerChange) {
    OnUpdate();
    RaiseIfSet(NewTankTrigger(), tankName);
  }
  return true;
}

void SaveGameTankDiscoveryVariable::NoteTankDefated(const std::string& tankName) {
  if (tankName.empty()) return;
  ++GetTankDiscoveryData(tankName)->totalDefeatedCount;
  OnUpdate();
}

void SaveGameTankDiscoveryVariable::NoteTankEncountered(const std::string& tankName) {
  if (tankName.empty()) return;
  GetTankDiscoveryData(tankName)->isTankEncountered = true;
  OnUpdate();
}

// Tanks that can't be obtained are left out for both values of isUnlocked, so the two lists
// together need not cover all records.
List<std::string> SaveGameTankDiscoveryVariable::GetTankList(bool isUnlocked) const {
  List<std::string> names;
  for (const Shared<TankDiscoveryData>& record : _discoveryDatas)
    if (record->Obtainable() && record->IsTankObtained() == isUnlocked) names.Add(record->tankName);
  return names;
}

// Counts gained parts, not the tank's total: 2 of 4 gives 2.
Map<std::string, int> SaveGameTankDiscoveryVariable::GetDictionaryTankNameToPartCount() const {
  Map<std::string, int> counts;
  for (const Shared<TankDiscoveryData>& record : _discoveryDatas)
    if (record->Obtainable()) counts.Set(record->tankName, record->gainedPart.Count());
  return counts;
}

}  // namespace gearlock
