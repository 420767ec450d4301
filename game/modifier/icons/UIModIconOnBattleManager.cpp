#include "game/modifier/icons/UIModIconOnBattleManager.h"

#include "engine/object/Describe.h"
#include "engine/ui/Layout.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/VariableModifiers.h"
#include "game/modifier/icons/UIModIconOnBattleView.h"

namespace gearlock {
namespace {

constexpr float kShowSeconds = 0.5f;  // for the whole strip
constexpr float kGap = 6;             // between icons that have room

/// Icons that are too many for the row slide over each other, like a hand of cards.
void KeepInOneRow(GridLayout& row) {
  const auto count =
      static_cast<int>(std::ranges::count_if(row.GetObject().ChildObjects(), &SceneObject::IsActiveSelf));
  const float spare = row.Find<Rectangle>()->Width() - static_cast<float>(count) * row.cellSize.x;
  row.columns = count;
  row.spacing.x = count < 2 ? kGap : std::min(kGap, spare / static_cast<float>(count - 1));
}

}  // namespace

DESCRIBE(UIModIconOnBattleManager) {
  FIELDS(_iconTemplate, _isAlly);
  REQUIRED(_iconTemplate);
  OPERATIONS(Show, Refresh);
}

template <class... Values>
void UIModIconOnBattleManager::Forward(Chain<void(Ref<ModifierData>, Values...)>& report,
                                       void (UIModIconOnBattleView::*show)(Values...)) {
  report += {_listening.Get(), [strip = Ref(this), show](Ref<ModifierData> modifier, Values... values) {
               if (!strip) return;
               if (const auto icon = strip->_activeIcons.Get(modifier)) ((*icon).*show)(values...);
             }};
}

void UIModIconOnBattleManager::Init(Ref<ModifierController> controller) {
  _controller = controller;
  for (const auto& [modifier, icon] : _activeIcons)
    if (icon) Destroy(&icon->GetObject());
  _activeIcons.Clear();

  for (const Ref<ModifierData>& modifier : controller->ActiveModifier()->Modifiers()) {
    if (!modifier || modifier->IsHidden() || _activeIcons.Contains(modifier)) continue;
    const Ref<UIModIconOnBattleView> icon = Copy(_iconTemplate, {.parent = &GetObject()});
    icon->Init(modifier, controller);
    _activeIcons.Add(modifier, icon);
  }

  _listening = Make<Record>();
  Forward(controller->OnModEffectActivated, &UIModIconOnBattleView::OnEffectActivated);
  Forward(controller->OnModUpdateFill, &UIModIconOnBattleView::SetProgressBarFill);
  Forward(controller->OnModUpdateInEffect, &UIModIconOnBattleView::SetIsInEffect);
  Forward(controller->OnModUpdateCounter, &UIModIconOnBattleView::SetCounterValue);
  Forward(controller->OnModUpdateStack, &UIModIconOnBattleView::SetStackValue);
}

/// Not with Init: on a client the icons are the host's, who may have got others since.
void UIModIconOnBattleManager::OnLateUpdate() {
  if (const Ref<GridLayout> row = Find<GridLayout>()) KeepInOneRow(*row);
}

void UIModIconOnBattleManager::Refresh() {
  if (!_controller) return;
  Init(_controller);
  _controller->UpdateModsStatus();
  Show();
}

Routine UIModIconOnBattleManager::ShowRoutine() {
  const auto icons = _activeIcons;
  for (const auto& entry : icons) {
    if (entry.value) entry.value->SetVisibility(true);
    co_await Seconds(kShowSeconds / static_cast<float>(icons.Count()));
  }
}

}  // namespace gearlock
