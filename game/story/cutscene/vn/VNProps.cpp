/*
 * Fills cutscene props from the state of the game: portraits of the heroes, the look of a tank and
 * the sprite of the selected projectile. Portraits are copied when their component is enabled and
 * destroyed when it is disabled, the tank is copied once on waking, and the projectile is compared
 * in each frame. VNSetupRenderer holds the sorting on the "VN" layer, which the tank uses too.
 */
#include "game/story/cutscene/vn/VNProps.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/ItemResDataVar.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/session/SessionCrew.h"
#include "game/story/cutscene/commands/VNObjectCommands.h"

namespace gearlock {

static void SortAmongPortraits(const SceneObject& object) {
  for (const Ref<Renderer>& renderer : object.FindAllBelow<Renderer>(true)) renderer->sortingLayer = "VN";
}

DESCRIBE(VNSetupRenderer) {}

void VNSetupRenderer::OnStart() {
  SortAmongPortraits(GetObject());
  // The sorting is done once; what is added below later has to be sorted by other means, such as
  // MoveToVNLayer.
  SetEnabled(false);
}

void VNSetupRenderer::MoveToVNLayer(SceneObject& object) {
  object.SetLayerBelow(VNObjectCommands::kLayer);
  SortAmongPortraits(object);
}

DESCRIBE(VNPlayerCharacters) {
  FIELDS(activePlayerDataSet, characterSlots);
  OPERATIONS(SetAnimatorTrigger, SetAnimatorBool);
}

void VNPlayerCharacters::OnEnabled() {
  if (!activePlayerDataSet) activePlayerDataSet = VariableGetter::GetActivePlayerDataSet();
  // The session's crew comes first, and the characters in the player data are used only when it is
  // empty.
  List<std::string> heroes = SessionCrew::Heroes();
  if (heroes.IsEmpty())
    for (const Ref<PlayerDataVariable>& player : activePlayerDataSet->items) heroes.Add(player->usedCharacter());
  // With three slots and two heroes the last slot is switched off; heroes beyond the slots get no
  // portrait.
  for (int i = 0; i < characterSlots.Count(); ++i) {
    characterSlots[i]->SetActive(i < heroes.Count());  // a layout closes the gaps
    if (i >= heroes.Count()) continue;
    // A hero without a portrait leaves the slot active but empty.
    const auto portrait = AssetStore::Load<SceneObject>("CharPortrait/_Player_" + heroes[i]);
    if (portrait) _portraits.Add(Copy(portrait, {.parent = characterSlots[i]}))->SetLocalScale({1, 1, 1});
  }
}

void VNPlayerCharacters::OnDisabled() {
  // Takes the list away before destroying, so the next OnEnabled starts from an empty one. A
  // portrait may already be gone by then.
  for (const Ref<SceneObject>& portrait : std::exchange(_portraits, {}))
    if (portrait) Destroy(portrait);
}

// Gathered anew for each call, because the portraits change whenever the component is enabled.
// Empty slots and a missing animator of its own give none, and those are removed.
List<Ref<Animator>> VNPlayerCharacters::Animators() const {
  List<Ref<Animator>> animators{Find<Animator>()};
  for (const Ref<SceneObject>& slot : characterSlots) animators.Add(slot->FindBelow<Animator>());
  animators.RemoveWhere([](const Ref<Animator>& animator) { return !animator; });
  return animators;
}

void VNPlayerCharacters::SetAnimatorTrigger(std::string paramName) {
  for (const Ref<Animator>& animator : Animators()) animator->SetTrigger(paramName);
}

void VNPlayerCharacters::SetAnimatorBool(std::string paramName, bool paramVal) {
  for (const Ref<Animator>& animator : Animators()) animator->SetBool(paramName, paramVal);
}

DESCRIBE(VNTank) {
  FIELDS(displayerTank);
  REQUIRED(displayerTank);
}

void VNTank::OnWake() {
  const Ref<TankVariable> tank = displayerTank->TankVariable();
  // Without a tank or a template for it, tankObject and animator stay none.
  if (const auto look = tank ? AssetStore::Load<SceneObject>("Tanks/" + tank->PrefabName) : nullptr) {
    tankObject = Copy(look, {.parent = &GetObject()});
    animator = tankObject->FindBelow<Animator>();
  }
  // Comes after the copy, so that the tank's own renderers are moved along with the rest.
  VNSetupRenderer::MoveToVNLayer(GetObject());
}

DESCRIBE(VNCurrentProjectile) {
  FIELDS(_currentSelectedItem, _atlasPicker, _preview);
  REQUIRED(_currentSelectedItem, _atlasPicker);
}

void VNCurrentProjectile::OnUpdate() {
  const Ref<ItemResourceData> selected = _currentSelectedItem->Value;
  // The sprite changes only with the selection. When nothing is selected any more, the last
  // projectile stays on display.
  if (!selected || selected == displayedData) return;
  displayedData = selected;
  _atlasPicker->ChangeSprite(selected->TankSpriteName);
  if (_preview) _preview->SetActive(false);
}

}  // namespace gearlock
