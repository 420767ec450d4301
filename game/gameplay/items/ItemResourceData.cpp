/*
 * Answers questions about one kind of projectile from its authored fields and the shared tables in
 * GlobalConstant: its texts, upgrade relatives, prices, worth and flight states. The upgrade
 * queries share one walk, FormsAlong, so they agree on where a chain that runs in a ring is cut.
 * Worth flows from curves over speed, durability and damage into one number, which
 * GetProjectileTier can turn into a recommended tier. MakeWorkingCopy and OnReleased work as a
 * pair that gives live projectiles copies of their own.
 */
#include "game/gameplay/items/ItemResourceData.h"

#include "engine/object/ContentFaults.h"
#include "engine/object/CopyName.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/battle/flight/TankProjectileAction.h"
#include "game/battle/flight/TankProjectileState.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ProjectileType.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(ItemResourceData) {
  description.Field("Name", _nameID);
  FIELDS(Description, _tier, projectileType, _airSpeed, _damage, _durability, _isInfoHidden, defaultState,
         onStartActions, onDeadActions, debuffs, projectileBehaviors, upgradableInto, upgradableFrom,
         _additionalResearchPrice, SpawnedEnemyName, MidAirSpriteName, ExtraMidAirSpriteName, TankSpriteName);
  description.Names("boarder", "SpawnedEnemyName", SpawnedEnemyName);
  description.Names("text", "Name", _nameID);
  description.Names("text", "Description", Description);
  description.Names("projectile's drawing", "TankSpriteName", TankSpriteName);
  description.Names("projectile's drawing", "MidAirSpriteName", MidAirSpriteName);
  description.Names("projectile's drawing", "ExtraMidAirSpriteName", ExtraMidAirSpriteName);
}

static const NameKind projectileDrawings("projectile's drawing", [](std::string_view name) {
  return AssetStore::Current().Index().Find("Projectiles/" + std::string(name)) != nullptr;
});

namespace {

/// From the sum of two scores at a ratio of 0 to their product at 1.
float Combine(float a, float b, float ratio) { return Lerp(a + b, a * b, ratio); }

template <class Variable>
List<Ref<Variable>> AttributeClasses(const std::string& attribute) {
  return AssetStore::LoadFolder<Variable>("TankBattle/ItemResourceData/ProjectileAttributeClass/" + attribute);
}

}  // namespace

void ItemResourceData::OnLoaded() {
  if (!defaultState) defaultState = AssetStore::Create<TankProjectileState>();
}

// The flag is set before the copy is wrapped in a HeldItemData, so the release by its last holder
// finds it marked.
HeldItemData ItemResourceData::MakeWorkingCopy() {
  const Ref<ItemResourceData> copy = AssetStore::Copy(Ref(this));
  copy->_isWorkingCopy = true;
  return copy;
}

// Shared assets are held and released through HeldItemData as well; without the flag, the last
// holder to let go would destroy the asset itself.
void ItemResourceData::OnReleased() {
  if (_isWorkingCopy) AssetStore::Destroy(this);
}

std::string ItemResourceData::GetID() const { return OriginalName(Name()); }
std::string ItemResourceData::RawName() const { return OriginalName(_nameID); }
std::string ItemResourceData::RawDesc() const { return OriginalName(Description); }
std::string ItemResourceData::GetName() const {
  return GameTextManager::GetTextOr(_nameID, GameTextManager::kMissingName);
}
std::string ItemResourceData::GetDescription() const {
  return GameTextManager::GetTextOr(Description, GameTextManager::kMissingName);
}
bool ItemResourceData::IsNameValid() const { return GameTextManager::HasText(_nameID); }
bool ItemResourceData::IsDescriptionValid() const { return GameTextManager::HasText(Description); }

std::string ItemResourceData::GetEnglishName() const {
  std::string text;
  return GameTextManager::GetDefaultText(_nameID, text) ? text : GameTextManager::kMissingName;
}

Ref<ItemResourceColor> ItemResourceData::ItemColor() const {
  return projectileType ? projectileType->ItemColor : nullptr;
}
Color ItemResourceData::GetColor() const { return ItemColor() ? ItemColor()->TintColor : Color::White(); }
List<int> ItemResourceData::Ingridients() const { return projectileType ? projectileType->ingridient : List<int>(); }

// The upgrade chain.

List<Ref<ItemResourceData>> ItemResourceData::FormsAlong(Ref<ItemResourceData> ItemResourceData::*link) const {
  List<Ref<ItemResourceData>> forms;
  // Stops at a missing link, on coming back to this form, or at a form already listed. From A,
  // with links A to B, B to C and C to B, the result is B, C; the starting form is not in it.
  for (Ref<ItemResourceData> form = this->*link; form && form != this && !forms.Contains(form); form = (*form).*link)
    forms.Add(form);
  return forms;
}

Ref<ItemResourceData> ItemResourceData::GetMostBasicForm() {
  const auto earlier = FormsAlong(&Self::upgradableFrom);
  return earlier.IsEmpty() ? this : earlier.Last();
}

Ref<ItemResourceData> ItemResourceData::GetMostAdvanceForm() {
  const auto later = FormsAlong(&Self::upgradableInto);
  return later.IsEmpty() ? this : later.Last();
}

int ItemResourceData::Level() const { return 1 + FormsAlong(&Self::upgradableFrom).Count(); }

List<Ref<ItemResourceData>> ItemResourceData::GetAllLinkedItemData() {
  List<Ref<ItemResourceData>> forms{this};
  forms.AddRange(FormsAlong(&Self::upgradableFrom));
  // In a ring the walk forward meets forms that the walk back has already added, hence the check.
  for (const Ref<ItemResourceData>& later : FormsAlong(&Self::upgradableInto))
    if (!forms.Contains(later)) forms.Add(later);
  return forms;
}

// Tiers and worth.

const ProjectileTierData& ItemResourceData::GetProjectileTierData(int tier) {
  static const ProjectileTierData missing;
  for (const ProjectileTierData& entry : GlobalConstant::instance()->ProjectileTierDatas)
    if (entry.TierID == tier) return entry;
  Logger::Log(fmt::format("ProjectileTierData{} not found!", tier));
  // An unknown tier retries with 0. If 0 itself has no entry, the default one is returned, which
  // ends the recursion.
  return tier == 0 ? missing : GetProjectileTierData(0);
}

int ItemResourceData::ResearchPrice() const {
  // The surcharge may be negative: a tier price of 100 with -120 gives 0, not -20.
  return std::max(0, GetProjectileTierData(_tier).ResearchPrice + _additionalResearchPrice);
}

float ItemResourceData::GetProjectileLoadSpeed() const {
  // Belt speed 2, air speed 1 and a default duration of 4 give 2 * (1 + 1) / 4 = 1 load a second.
  // The added 1 lets a projectile with air speed 0 load too.
  return VariableGetter::GetCurrentConveyorBeltSpeed()->Value() * (AirSpeed() + 1) /
         VariableGetter::GetDefaultItemLoadDuration()->Value();
}

float ItemResourceData::GetProjectileValue() const {
  const GlobalConstant& rules = *GlobalConstant::instance();
  const float speed = rules.ProjectileSpeedCurve.Evaluate(AirSpeed()) * rules.ProjectileSpeedValueMultiplier;
  const float durability = rules.ProjectileDurabilityCurve.Evaluate(static_cast<float>(MidAirDamage())) *
                           rules.ProjectileDurabilityValueMultiplier;
  const float damage =
      rules.ProjectileDamageCurve.Evaluate(static_cast<float>(Damage())) * rules.ProjectileDamageValueMultiplier;
  // With speed 2, durability 3 and a ratio of 0.5, the sum 5 and the product 6 meet at 5.5. Damage
  // 4 at a ratio of 0 then gives 4 + 5.5 = 9.5.
  const float opportunity = Combine(speed, durability, rules.MultiplicationRatioDurabilityWithSpeed);
  const float attributes = Combine(damage, opportunity, rules.MultiplicationRatioDamageWithDurabilityAndSpeed);

  const float scale = rules.FinalProjectileAttributeMultiplier;
  // Debuffs and behaviours go into one list of their common base. Each gets the scaled worth, and
  // its answer is added without a second scaling.
  List<Ref<TankProjectileModifier>> traits(debuffs.begin(), debuffs.end());
  traits.AddRange(projectileBehaviors);
  float extra = 0;
  for (const Ref<TankProjectileModifier>& trait : traits)
    if (trait) extra += trait->GetValue(opportunity * scale, attributes * scale);
  return extra + attributes * scale;
}

// Returns a place in the list, not a TierID, so comparing it with a tier needs the two to agree.
// On a tie the earlier place wins: with typical values 10, 20 and 40, a value of 15 gives 0 and 31
// gives 2.
int ItemResourceData::GetProjectileTier(float attributeValue) {
  const List<ProjectileTierData>& tiers = GlobalConstant::instance()->ProjectileTierDatas;
  const auto gap = [&](int index) { return std::abs(tiers[index].OptimalAttributeValue - attributeValue); };
  int nearest = 0;
  for (int i = 1; i < tiers.Count(); ++i)
    if (gap(i) < gap(nearest)) nearest = i;
  return nearest;
}

// Aids for authors.

bool ItemResourceData::IsTetrisable() {
  return !GetAllLinkedItemData().Any(
      [&](const Ref<ItemResourceData>& form) { return std::abs(form->AirSpeed() - AirSpeed()) > 1e-5f; });
}

// Compares the fixed values and does not stop at a match, so the last of several equal shared
// variables is the one linked.
void ItemResourceData::AutoFindAttributeClass() {
  for (const auto& [attribute, number] : {std::pair{"Damage", &_damage}, {"Durability", &_durability}})
    for (const Ref<IntVariable>& shared : AttributeClasses<IntVariable>(attribute))
      if (shared->Value() == number->StaticValue()) number->SetClassValue(shared);
  for (const Ref<FloatVariable>& shared : AttributeClasses<FloatVariable>("Speed"))
    if (std::abs(shared->Value() - _airSpeed.StaticValue()) <= 1e-6f) _airSpeed.SetClassValue(shared);
}

void ItemResourceData::SaveAttributeClassValue() {
  if (!_airSpeed.TryCopyClassToStatic() && !_damage.TryCopyClassToStatic()) _durability.TryCopyClassToStatic();
}

List<Ref<TankProjectileState>> ItemResourceData::GetAllProjectileStateUsed() const {
  List<Ref<TankProjectileState>> states;
  if (defaultState)
    states.Add(defaultState);
  else
    Logger::Log("NULL state in " + Name());
  // The list grows while it is walked, which is why the loop counts by index: states added here
  // are visited in turn. The Contains check makes loops between states end.
  for (int i = 0; i < states.Count(); ++i)
    for (const TankProjectileTransition& transition : states[i]->transitions)
      for (const Ref<TankProjectileState>& target : {transition.targetTrueState, transition.targetFalseState})
        if (target && !states.Contains(target)) states.Add(target);
  return states;
}

// Negative puts x first. Pure green scores 0.587 and pure red 0.299, so green comes first; a
// projectile without an element counts as white and scores 1.
int CompareByColor::Compare(const Ref<ItemResourceData>& x, const Ref<ItemResourceData>& y) {
  if (!x || !y) return 0;
  const auto brightness = [](const Color& color) { return 0.299f * color.r + 0.587f * color.g + 0.114f * color.b; };
  const float first = brightness(x->GetColor()), second = brightness(y->GetColor());
  return first > second ? -1 : first < second ? 1 : 0;
}

}  // namespace gearlock
