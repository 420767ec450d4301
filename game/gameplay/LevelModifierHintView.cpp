/*
 * Picks one modifier to announce and shows it. On enabling, the ally's and the factions' active
 * modifiers are merged and reduced to those that change the layout; one of them goes to a routine
 * that waits, fills in the view and triggers its animation. With none left, the view stays as it
 * is.
 */
#include "game/gameplay/LevelModifierHintView.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/stage/StageDataVariable.h"

namespace gearlock {

DESCRIBE(LevelModifierHintView) {
  FIELDS(_iconAtlasPicker, _titleText, _descText, _animator, _showDelay);
  REQUIRED(_iconAtlasPicker, _titleText, _animator);
}

void LevelModifierHintView::OnEnabled() {
  constexpr float kJapaneseLineSpacing = 0.82f;
  if (_descText && *GameTextManager::currentLanguage == "Japanese") _descText->SetLineSpacing(kJapaneseLineSpacing);

  List<Ref<ModifierData>> active = VariableGetter::GetAllyActiveModifier()->Modifiers();
  active.AddRange(ModifierExtension::GetActiveFactionModifiers()->Modifiers());
  // Empty entries go too, since the search below and Show use each modifier unchecked.
  active.RemoveWhere([](const Ref<ModifierData>& modifier) { return !modifier || !modifier->IsChangeLayout; });
  if (active.IsEmpty()) return;
  // Where several have a stage of their own, the battle is fought on that of one.
  const List<std::string> ofThisStage = StageDataVariable::Get()->CurrentStageModifier();
  const int index =
      active.FindIndex([&](const Ref<ModifierData>& modifier) { return ofThisStage.Contains(modifier->ID()); });
  // No match gives -1, which becomes 0: if A and B are active and the stage lists only B, B is
  // shown; if it lists neither, A is.
  StartRoutine(Show(active[std::max(index, 0)]));
}

Routine LevelModifierHintView::Show(Ref<ModifierData> modifier) {
  co_await Seconds(_showDelay);
  _iconAtlasPicker->ChangeSprite(modifier->iconName);
  _titleText->SetText(modifier->ModifierName());
  if (_descText) _descText->SetText(modifier->ModifierDescription());
  _animator->SetTrigger("Show");
}

}  // namespace gearlock
