#include "game/gameplay/LevelModifierHintView.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/story/text/GameTextManager.h"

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
  const int index =
      active.FindIndex([](const Ref<ModifierData>& modifier) { return modifier && modifier->IsChangeLayout; });
  if (index >= 0) StartRoutine(Show(active[index]->ID()));
}

Routine LevelModifierHintView::Show(std::string modifierID) {
  co_await Seconds(_showDelay);
  const std::string prefix = "Modifier_";
  std::string key = modifierID;
  for (size_t at; (at = key.find(prefix)) != std::string::npos;) key.erase(at, prefix.size());
  _iconAtlasPicker->ChangeSprite("building_levelMod_" + key);
  _titleText->SetText(GameTextManager::GetText(prefix + key + "-name"));
  _descText->SetText(GameTextManager::GetText(prefix + key + "-desc"));
  _animator->SetTrigger("Show");
}

}  // namespace gearlock
