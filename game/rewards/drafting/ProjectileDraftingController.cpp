/*
 * Supplies the projectile side of a draft: which ids may be offered, how likely each one is, what
 * its card shows and where the picked ones go. An id becomes a ProjectileDraftingModel, which
 * holds the projectile's data, and the view reads its numbers back out of that model. When the
 * cards have been picked, AddSelected takes the data from the same models and hands it to the
 * projectile bank, while the popup works from the picked ids.
 */
#include "game/rewards/drafting/ProjectileDraftingController.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/util/SumRandom.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/registry/DraftingExtension.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/presentation/text/zuSystemLanguage.h"
#include "game/rewards/gains/GainInfoController.h"

namespace gearlock {

// The lookup happens once, here. The accessors below use its result without a test, so the id must
// name an existing projectile.
ProjectileDraftingModel::ProjectileDraftingModel(const std::string& projectileId)
    : ProjectileData(ProjectileExtension::GetProjectile(projectileId)) {}

std::string ProjectileDraftingModel::ID() const { return ProjectileData->GetID(); }
std::string ProjectileDraftingModel::Name() const { return ProjectileData->GetName(); }
std::string ProjectileDraftingModel::Description() const { return ProjectileData->GetDescription(); }
std::string ProjectileDraftingModel::ImageID() const { return ProjectileData->TankSpriteName; }
// Follows the tier, so projectiles of one tier share this colour. The banner of the card takes the
// projectile's GetColor instead.
Color ProjectileDraftingModel::DraftColor() const {
  return ItemResourceData::GetProjectileTierData(Tier()).RarityColor;
}
int ProjectileDraftingModel::Tier() const { return ProjectileData->Tier(); }

DESCRIBE(ProjectileDraftingView) {
  FIELDS(_backgroundBanner, _textSTR, _textDUR, _textSPD);
  REQUIRED(_backgroundBanner, _textSTR, _textDUR, _textSPD);
}

// Yields null when there is no projectile model to read, which Invalidate takes as the sign to
// deactivate the card.
Ref<ItemResourceData> ProjectileDraftingView::Projectile() const {
  const auto offer = BaseModel().As<ProjectileDraftingModel>();
  return offer ? offer->ProjectileData : nullptr;
}

void ProjectileDraftingView::Invalidate() {
  const Ref<ItemResourceData> projectile = Projectile();
  if (!projectile) return Deactivate();
  _textSTR->SetNumber(projectile->Damage());
  _textDUR->SetNumber(projectile->MidAirDamage());
  _textSPD->SetText(GeneralText(projectile->AirSpeed()));
  _backgroundBanner->SetColor(projectile->GetColor());
  zuSystemLanguage::FitDescription(*_textDescription);
  DraftingView::Invalidate();
}

DESCRIBE(ProjectileDraftingController) {}

void ProjectileDraftingController::CleanOptions(List<std::string>& options) const {
  List<Ref<ItemResourceData>> basicForms;
  // The exchange empties the list while the loop walks the old ids, so it can be refilled in the
  // same pass. The first id of a basic form stays: from A1, A2 and B1, where A1 and A2 share a
  // form, A1 and B1 are left. Ids that the database doesn't know are dropped.
  for (const std::string& id : std::exchange(options, {})) {
    const Ref<ItemResourceData> projectile = VariableGetter::GetProjectileDatabase()->Get(id);
    if (!projectile || basicForms.Contains(projectile->GetMostBasicForm())) continue;
    basicForms.Add(projectile->GetMostBasicForm());
    options.Add(id);
  }
}

List<std::string> ProjectileDraftingController::PickCandidates(int count, const List<std::string>& options,
                                                               int section) const {
  SumRandom<std::string> draw;
  // The weight of an id is its drop chance in this section, so the same options can have other
  // odds in another section. An unknown id must not get this far, as the projectile is used
  // without a test.
  for (const std::string& id : options) draw.Add({id, ProjectileExtension::GetProjectile(id)->GetDropChance(section)});
  return draw.Execute(count, true, true);
}

void ProjectileDraftingController::InitView(DraftingView& card, const std::string& id) {
  card.Init(Make<ProjectileDraftingModel>(id));
}

void ProjectileDraftingController::AddSelected() {
  // The cast relies on InitView having given each of these cards a projectile model. Two picked
  // cards with the same projectile lead to two calls to the bank.
  for (const Ref<DraftingView>& card : PickedCards())
    VariableGetter::GetCurrentCurrentProjectileBank()->AddNewProjectile(
        card->Model().As<ProjectileDraftingModel>()->ProjectileData);
}

void ProjectileDraftingController::ShowResultPopup(GainInfoController& gains, Callback<void()> onFinished) const {
  // The last card of the popup would stay on screen, so it is hidden before the draft goes on. The
  // callback holds its own Ref, as it can run long after this method has returned.
  gains.ShowProjectilePopUp(PickedIds(), [view = Ref(&gains), onFinished] {
    view->HideProjectilePopUp();
    onFinished();
  });
}

DESCRIBE(DraftingTester) { OPERATIONS(TestOpen); }

void DraftingTester::TestOpen() {
  const Ref<ProjectileDraftingController> draft = Find<ProjectileDraftingController>();
  draft->Show(2, 0, {draft.Get(), &DraftingController::Hide}, DraftingExtension::GetGlobalDraftedProjectiles()->Values);
}

}  // namespace gearlock
