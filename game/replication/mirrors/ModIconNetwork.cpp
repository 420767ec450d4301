/*
 * Mirrors a modifier icon's side, modifier and figures. A client first joins the strip of the
 * right side, then takes over the modifier and finally its figures.
 */
#include "game/replication/mirrors/ModIconNetwork.h"

#include "engine/net/Describe.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/icons/UIModIconOnBattleManager.h"

namespace gearlock {

namespace {

constexpr Aspect kFigures{&UIModIconOnBattleView::Figures, &UIModIconOnBattleView::ShowFigures};

// The modifier travels as its ID and is loaded again on the other side. If no modifier is found
// for an ID, the icon stays as it is.
constexpr Aspect kModifier{
    [](const UIModIconOnBattleView& icon) { return icon.Modifier() ? icon.Modifier()->ID() : ""; },
    [](UIModIconOnBattleView& icon, const NetworkText<64>& id) {
      if (const auto modifier = ModifierData::LoadModifierByID(id.Text())) icon.ShowModifier(modifier);
    }};

}  // namespace

DESCRIBE(ModIconNetwork) { REPLICATED(IsAlly, ModifierID, State); }

void ModIconNetwork::Sync(SceneObject& view) {
  const Ref<UIModIconOnBattleView> icon = view.Find<UIModIconOnBattleView>();
  if (!icon) return;
  if (!HasStateAuthority())
    JoinStrip();
  else if (*IsAlly != icon->IsAlly())
    IsAlly = icon->IsAlly();
  Mirror(ModifierID, icon, kModifier);
  // An inactive animator forgets what it is told.
  if (view.IsActiveInHierarchy()) Mirror(State, icon, kFigures);
}

void ModIconNetwork::JoinStrip() {
  // Runs only while the icon has no parent. If no strip for its side exists yet, the next sync
  // tries again.
  if (!GetObject().Parent())
    for (const auto& strip : SceneManager::FindAll<UIModIconOnBattleManager>())
      if (strip->IsAlly() == *IsAlly) GetObject().SetParent(&strip->GetObject(), false);
  if (!GetObject().Parent()) return;
  // Repeated on each client sync, so a local icon that joins the strip later is hidden as well.
  for (SceneObject* icon : GetObject().Parent()->ChildObjects())
    if (!icon->Find<ModIconNetwork>()) icon->SetActive(false);
}

}  // namespace gearlock
