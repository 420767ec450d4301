#include "game/worldmap/info/WorldInfoPanel.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/rewards/gains/WorldTankInfoPartView.h"
#include "game/worldmap/info/ProjectileIconRow.h"

namespace gearlock {

DESCRIBE(WorldInfoPanel) {
  FIELDS(_panel, _screenPadding, appearAnimationTime);
  REQUIRED(_panel);
}
DESCRIBE(WorldTankInfoView) {
  FIELDS(_tankName, _partView, _weakContainer, _immunitiesContainer, _ammoContainer, _ownedBorder);
  REQUIRED(_tankName, _partView, _weakContainer, _immunitiesContainer, _ammoContainer, _ownedBorder);
}
DESCRIBE(WorldNPCInfoView) {
  FIELDS(_npcName, _npcAtlas, _buyTransform, _upgradeTransform, _relicTransform, _discardTransform,
         _removeCurseTransform, _payedHealTransform, _freeHealTransform, _freeUpgradeTransform);
  REQUIRED(_npcName, _npcAtlas, _buyTransform, _upgradeTransform, _relicTransform, _discardTransform,
           _removeCurseTransform, _payedHealTransform, _freeHealTransform, _freeUpgradeTransform);
}

void WorldInfoPanel::PopUpAt(Ref<SceneObject> place) {
  _place = place;
  _panel->LayOutNow();
  OnLateUpdate();  // which is called from the next frame on
  Tween::LocalRotation(_panel, {}, appearAnimationTime).SetFrom(Vector3(0, 0, 5)).SetEase(Ease::OutBack);
  Tween::Scale(_panel, 1, appearAnimationTime).SetFrom(Vector3::One() * 0.7f).SetEase(Ease::OutExpo);
}

void WorldInfoPanel::OnLateUpdate() {
  if (!_place || !Camera::Main()) return;
  const Rectangle& screen = *_panel->Parent();
  const Vector2 half = _panel->Size() / 2;
  const Vector2 beside =
      screen.ScreenToLocal(Camera::Main()->WorldToScreenPoint(_place->Position()).XY()) + half + Vector2(50, 0);
  const Vector2 min = half - screen.Size() / 2 + Vector2(_screenPadding.left, _screenPadding.bottom);
  const Vector2 max = screen.Size() / 2 - half - Vector2(_screenPadding.right, _screenPadding.top);
  _panel->SetAnchoredPosition(Max(min, Min(max, beside)));
}

void WorldTankInfoView::Open(const TankVariable& tank, Ref<SceneObject> place, bool isOurs) {
  const Shared<TankDiscoveryData> known = SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData(tank.GetID());
  const bool isOwned = known->IsTankObtained();
  List<Ref<ItemResourceData>> ammo;
  for (const Ref<ItemResourceData>& projectile : tank.TankProjectiles)
    if (projectile && !ammo.Contains(projectile->GetMostBasicForm())) ammo.Add(projectile->GetMostBasicForm());
  if (isOurs) ammo.Clear();  // it fires what the crew has aboard

  _tankName->SetText(known->isTankEncountered ? tank.GetName() : "???");
  _partView->Paint(tank);
  _partView->UpdateView(known->gainedPart, tank.GetParts());
  _weakContainer->Reveal(tank.GetWeaknesses(), known->discoveredWeakness, isOwned);
  _immunitiesContainer->Reveal(tank.GetImmunities(), known->discoveredImmunity, isOwned);
  _ammoContainer->Reveal(ammo, known->discoveredProjectile, isOwned);
  _ownedBorder->SetActive(isOwned);
  PopUpAt(place);
}

void WorldNPCInfoView::Open(const NPCData& npc, Ref<SceneObject> place) {
  _npcName->SetText(npc.Name());
  _npcAtlas->SetActive(!npc.ResearchStationImageID().empty());  // a place by the road has no portrait
  _npcAtlas->ChangeSprite(npc.ResearchStationImageID());
  _buyTransform->SetActive(!npc.SellProjectiles.IsEmpty());
  _upgradeTransform->SetActive(npc.HasUpgradeProjectileService());
  _relicTransform->SetActive(!npc.SellModifier.IsEmpty());
  _discardTransform->SetActive(npc.HasDiscardService());
  _removeCurseTransform->SetActive(npc.HasCursePurifierService());
  _payedHealTransform->SetActive(npc.HasHealService());
  _freeHealTransform->SetActive(npc.HasHealService());
  _freeUpgradeTransform->SetActive(npc.HasUpgradeRandomService());
  PopUpAt(place);
}

}  // namespace gearlock
