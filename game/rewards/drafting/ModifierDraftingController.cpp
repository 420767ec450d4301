/*
 * Fills a draft with modifiers: it weighs the offered ids by tier and section, shows each drawn
 * one through a model, and adds the picked ones through ModifierRelay. The result popup reads the
 * same picks after the draft.
 */
#include "game/rewards/drafting/ModifierDraftingController.h"

#include "engine/object/Describe.h"
#include "game/core/util/SumRandom.h"
#include "game/data/definitions/ModifierTierData.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/ModifierRelay.h"
#include "game/rewards/gains/GainInfoController.h"

namespace gearlock {

ModifierDraftingModel::ModifierDraftingModel(const std::string& modifierId)
    : ModifierData(ModifierExtension::GetModifier(modifierId)) {}

std::string ModifierDraftingModel::ID() const { return ModifierData->ID(); }
std::string ModifierDraftingModel::Name() const { return ModifierData->ModifierName(); }
std::string ModifierDraftingModel::Description() const { return ModifierData->ModifierDescription(); }
std::string ModifierDraftingModel::ImageID() const { return ModifierData->iconName; }
// The class name needs its namespace here, since the field of the same name hides it.
Color ModifierDraftingModel::DraftColor() const { return gearlock::ModifierData::GetTierData(Tier()).TierColor; }
int ModifierDraftingModel::Tier() const { return ModifierData->Tier(); }

DESCRIBE(ModifierDraftingController) {}

List<std::string> ModifierDraftingController::PickCandidates(int count, const List<std::string>& options,
                                                             int section) const {
  // Ids without a modifier are skipped. The tiers are counted in full first, because each weight
  // below depends on the final count.
  List<Ref<ModifierData>> modifiers;
  Map<int, int> countOfTier;
  for (const std::string& id : options)
    if (const Ref<ModifierData> modifier = ModifierExtension::GetModifier(id))
      ++countOfTier.GetOrAdd(modifiers.Add(modifier)->Tier());

  SumRandom<std::string> draw;
  for (const Ref<ModifierData>& modifier : modifiers) {
    const float chanceOfTier = ModifierData::GetTierData(modifier->Tier()).GetDropChance(section);
    // A tier with chance 0.6 and three modifiers gives each 0.2, so a crowded tier is not drawn
    // more often for its size.
    draw.Add({modifier->ID(), chanceOfTier / static_cast<float>(countOfTier[modifier->Tier()])});
  }
  return draw.Execute(count, true, false);
}

void ModifierDraftingController::InitView(DraftingView& card, const std::string& id) {
  card.Init(Make<ModifierDraftingModel>(id));
}

void ModifierDraftingController::ShowResultPopup(GainInfoController& gains, Callback<void()> onFinished) const {
  // The ids are read now, and the popup is hidden before onFinished runs, so whatever that opens
  // comes after it.
  gains.ShowModifierPopUp(PickedIds(), [view = Ref(&gains), onFinished] {
    view->HideModifierPopUp();
    onFinished();
  });
}

void ModifierDraftingController::AddSelected() {
  for (const std::string& id : PickedIds()) ModifierRelay::Add(id);
}

}  // namespace gearlock
