#include "game/worldmap/info/WorldInfoPanel.h"

#include "engine/data/Text.h"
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
#include "game/presentation/text/GameTextManager.h"
#include "game/rewards/gains/WorldTankInfoPartView.h"
#include "game/worldmap/info/ProjectileIconRow.h"

namespace gearlock {

DESCRIBE(WorldInfoPanel) {
  FIELDS(_panel, _screenPadding, appearAnimationTime);
  REQUIRED(_panel);
}
DESCRIBE(WorldTankInfoView) {
  FIELDS(_tankName, _loot, _shotLoot, _relicLoot, _partView, _weakContainer, _immunitiesContainer, _wayToFindOut,
         _ammoContainer, _ownedBorder);
  REQUIRED(_tankName, _loot, _shotLoot, _relicLoot, _partView, _weakContainer, _immunitiesContainer, _wayToFindOut,
           _ammoContainer, _ownedBorder);
}
DESCRIBE(WorldNPCInfoView) {
  FIELDS(_npcName, _npcAtlas, _strangerTransform, _buyTransform, _upgradeTransform, _relicTransform, _discardTransform,
         _removeCurseTransform, _payedHealTransform, _freeHealTransform, _freeUpgradeTransform);
  REQUIRED(_npcName, _npcAtlas, _strangerTransform, _buyTransform, _upgradeTransform, _relicTransform,
           _discardTransform, _removeCurseTransform, _payedHealTransform, _freeHealTransform, _freeUpgradeTransform);
}

void WorldInfoPanel::PopUpAt(Ref<SceneObject> place) {
  _place = place;
  _panel->LayOutNow();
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

void WorldTankInfoView::ShowLoot(int shots, int relics) {
  _loot->SetActive(shots + relics > 0);
  const auto show = [](const Ref<Label>& label, const char* textId, int count) {
    label->GetObject().Parent()->SetActive(count > 0);
    label->SetText(FormatPattern(count > 1 ? "{0} × {1}" : "{1}", count, GameTextManager::GetText(textId)));
  };
  show(_shotLoot, "map-loot-shot", shots);
  show(_relicLoot, "map-loot-relic", relics);
}

void WorldTankInfoView::Open(const TankVariable& tank, Ref<SceneObject> place) {
  const Shared<TankDiscoveryData> known = SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData(tank.GetID());
  const bool isOwned = known->IsTankObtained();
  List<Ref<ItemResourceData>> ammo;
  for (const Ref<ItemResourceData>& projectile : tank.TankProjectiles)
    if (projectile && !ammo.Contains(projectile->GetMostBasicForm())) ammo.Add(projectile->GetMostBasicForm());

  _tankName->SetText(known->isTankEncountered || isOwned ? tank.GetName() : GameTextManager::GetText("map-unknown"));
  _partView->Paint(tank);
  _partView->UpdateView(known->gainedPart, tank.GetParts());
  const bool knowsWeak = _weakContainer->Reveal(tank.GetWeaknesses(), known->discoveredWeakness, isOwned);
  const bool knowsImmune = _immunitiesContainer->Reveal(tank.GetImmunities(), known->discoveredImmunity, isOwned);
  _wayToFindOut->SetActive(!knowsWeak || !knowsImmune);
  _ammoContainer->Reveal(ammo, known->discoveredProjectile, isOwned);
  _ownedBorder->SetActive(isOwned);
  PopUpAt(place);
}

void WorldNPCInfoView::Open(Ref<NPCData> npc, Ref<SceneObject> place) {
  const std::string portrait = npc ? npc->ResearchStationImageID() : "";
  _npcName->SetText(npc ? npc->Name() : GameTextManager::GetText("map-unknown"));
  _npcAtlas->ChangeSprite(portrait);
  _npcAtlas->SetActive(!portrait.empty());
  _strangerTransform->SetActive(!npc);
  _buyTransform->SetActive(npc && !npc->SellProjectiles.IsEmpty());
  _upgradeTransform->SetActive(npc && npc->HasUpgradeProjectileService());
  _relicTransform->SetActive(npc && !npc->SellModifier.IsEmpty());
  _discardTransform->SetActive(npc && npc->HasDiscardService());
  _removeCurseTransform->SetActive(npc && npc->HasCursePurifierService());
  _payedHealTransform->SetActive(npc && npc->HasHealService());
  _freeHealTransform->SetActive(npc && npc->HasHealService());
  _freeUpgradeTransform->SetActive(npc && npc->HasUpgradeRandomService());
  PopUpAt(place);
}

}  // namespace gearlock
