/*
 * Collects a part for a tank, then dresses and starts the generic reveal with it. The model holds
 * tank and part and stays alive in the completion check until the reveal no longer needs it.
 * Collecting comes first, because the part's picture, name and number all depend on its result.
 */
#include "game/rewards/gains/TankPartGainView.h"

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/ui/Image.h"
#include "game/data/definitions/TankPartCollector.h"
#include "game/data/registry/ResultScreenExtension.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/TankPicture.h"
#include "game/rewards/gains/GenericObjectGainView.h"
#include "game/rewards/gains/WorldTankInfoPartView.h"

namespace gearlock {

void TankPartGainModel::CollectPart() {
  // A model that holds a part collects no other, so showing it again does not use up a second
  // missing part.
  if (_gainedPart || !_selectedTank) return;
  // An empty id means that nothing was collected, and the model then stays without a part.
  const std::string partId = TankPartCollector().CollectPart(_selectedTank);
  for (const TankPart& part : GetAllParts())
    if (!partId.empty() && part.PartID() == partId) _gainedPart = part;
}

List<std::string> TankPartGainModel::GetDiscoveredParts() const {
  return SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData(_selectedTank->GetID())->gainedPart;
}

bool TankPartGainModel::IsOwnTheTank() const { return TankPartCollector().IsOwnTank(_selectedTank); }

DESCRIBE(TankPartGainView) {
  FIELDS(_tankPartView, _genericObjectGainView, _TankFullContainer);
  REQUIRED(_tankPartView, _genericObjectGainView, _TankFullContainer);
  OPERATIONS(Hide);
}

void TankPartGainView::ShowPartGainAnimation(Shared<TankPartGainModel> model, Callback<void()> onFinished) {
  model->CollectPart();
  if (!model->GetPart()) return onFinished();
  const TankVariable& tank = *model->GetTankVariable();
  const TankPart& part = *model->GetPart();
  Activate();
  Dress(tank, part);
  _tankPartView->Paint(tank);
  _tankPartView->UpdateView(model->GetDiscoveredParts(), model->GetAllParts());
  _tankPartView->Deactivate();
  using Steps = ResultScreenExtension;
  // The order has to match the fields of GainStepEvents: start, partStart, partIn, completeStart,
  // completeIn, end.
  _genericObjectGainView->SetupEvent({Steps::GetTankPartSceneStartEvent(), Steps::GetTankPartStartEvent(),
                                      Steps::GetTankPartInEvent(), Steps::GetTankStartEvent(),
                                      Steps::GetTankShowEvent(), Steps::GetTankPartSceneEndEvent()});
  _genericObjectGainView->ShowPartGainAnimation(
      _tankPartView->GetPartId(part),
      FormatPattern(GameTextManager::GetText("gameResult-unlockTank"), tank.TankDisplayName()), tank.ColorAccent2,
      [model] { return model->IsOwnTheTank(); }, onFinished);
}

void TankPartGainView::Dress(const TankVariable& tank, const TankPart& part) {
  GenericObjectGainView& reveal = *_genericObjectGainView;
  _TankFullContainer->Show(tank);
  reveal.SetCenterImage("TankPart-" + part.Type());
  PaintLike(tank, *reveal.CenterImage());

  const std::string name = part.GetPartName(tank.TankDisplayName());
  reveal.SetUpperText(name);
  // A tank with an icon gets an empty text and the icon; one without shows the part's name in both
  // banners. SetBottomImage comes last and settles which of the two is visible.
  reveal.SetBottomText(tank.IconID().empty() ? name : "");
  reveal.SetBottomImage("Atlas_Tank_Icon", tank.IconID());
}

void TankPartGainView::Hide() { _genericObjectGainView->Hide(); }

}  // namespace gearlock
