/*
 * Keeps a strip of icons for the modifiers of one controller and passes that controller's reports
 * on to them. Init builds the icons and subscribes to the reports, each of which finds its icon
 * through the map by modifier. Every late update fits the grid to the room there is, and
 * ShowRoutine reveals the icons one after another.
 */
#include "game/modifier/icons/UIModIconOnBattleManager.h"

#include "engine/object/Describe.h"
#include "engine/ui/Layout.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/VariableModifiers.h"
#include "game/modifier/icons/UIModIconOnBattleView.h"

namespace gearlock {
namespace {

constexpr float kShowSeconds = 0.5f;  // for the whole strip
constexpr float kIconSize = 44, kLargestSize = 56, kGap = 2;

/// In one row while there is room, then in as many as leave the icons largest.
void FitInRows(GridLayout& grid) {
  const std::vector<SceneObject*>& icons = grid.GetObject().ChildObjects();
  // Inactive icons take up no cell and are not counted, though they are scaled with the rest
  // below.
  const auto count = static_cast<int>(std::ranges::count_if(icons, &SceneObject::IsActiveSelf));
  const Vector2 room = grid.Find<Rectangle>()->Size();
  float largest = 0;
  for (int rows = 1; rows <= 3; ++rows) {
    // Rounds up, so 7 icons in 2 rows need 4 columns. The minimum of 1 avoids a division by zero
    // when the strip is empty.
    const int columns = std::max(1, (count + rows - 1) / rows);
    const float cell =
        std::min({kLargestSize + kGap, room.x / static_cast<float>(columns), room.y / static_cast<float>(rows)});
    // On a tie the fewer rows win. In a room of 200 by 60, 7 icons get cells of about 28.6 in one
    // row, 30 in two and 20 in three, so two rows are used.
    if (cell <= largest) continue;
    largest = cell;
    grid.columns = columns;
  }
  grid.cellSize = {largest, largest};
  // Icons are scaled rather than resized: a cell of 58 leaves 56 after the gap, a scale of 56 /
  // 44.
  for (SceneObject* icon : icons) icon->SetLocalScale(Vector3::One() * ((largest - kGap) / kIconSize));
}

}  // namespace

DESCRIBE(UIModIconOnBattleManager) {
  FIELDS(_iconTemplate, _isAlly);
  REQUIRED(_iconTemplate);
  OPERATIONS(Show);
}

// Subscribes to one kind of report and calls the given method on the icon of the reported
// modifier. Modifiers without an icon, such as hidden ones, are ignored.
template <class... Values>
void UIModIconOnBattleManager::Forward(Chain<void(Ref<ModifierData>, Values...)>& report,
                                       void (UIModIconOnBattleView::*show)(Values...)) {
  report += {_listening.Get(), [strip = Ref(this), show](Ref<ModifierData> modifier, Values... values) {
               if (!strip) return;
               if (const auto icon = strip->_activeIcons.Get(modifier)) ((*icon).*show)(values...);
             }};
}

void UIModIconOnBattleManager::Init(Ref<ModifierController> controller) {
  // Init can run again for another controller, so the icons of the former one go first.
  for (const auto& [modifier, icon] : _activeIcons)
    if (icon) Destroy(&icon->GetObject());
  _activeIcons.Clear();

  for (const Ref<ModifierData>& modifier : controller->ActiveModifier()->Modifiers()) {
    // A modifier that is listed twice gets one icon, as the map is keyed by modifier.
    if (!modifier || modifier->IsHidden() || _activeIcons.Contains(modifier)) continue;
    const Ref<UIModIconOnBattleView> icon = Copy(_iconTemplate, {.parent = &GetObject()});
    icon->Init(modifier, controller);
    _activeIcons.Add(modifier, icon);
  }

  // Has to come before the calls below, which register their handlers under this record.
  _listening = Make<Record>();
  Forward(controller->OnModEffectActivated, &UIModIconOnBattleView::OnEffectActivated);
  Forward(controller->OnModUpdateFill, &UIModIconOnBattleView::SetProgressBarFill);
  Forward(controller->OnModUpdateInEffect, &UIModIconOnBattleView::SetIsInEffect);
  Forward(controller->OnModUpdateCounter, &UIModIconOnBattleView::SetCounterValue);
  Forward(controller->OnModUpdateStack, &UIModIconOnBattleView::SetStackValue);
}

/// Not with Init: on a client the icons are the host's, who may have got others since.
void UIModIconOnBattleManager::OnLateUpdate() {
  if (const Ref<GridLayout> grid = Find<GridLayout>()) FitInRows(*grid);
}

Routine UIModIconOnBattleManager::ShowRoutine() {
  // Works on a copy, since Init may clear the map while the routine waits.
  const auto icons = _activeIcons;
  for (const auto& entry : icons) {
    if (entry.value) entry.value->SetVisibility(true);
    // Five icons appear 0.1 seconds apart. An icon that is gone still takes its turn, and with
    // none the loop never gets to divide.
    co_await Seconds(kShowSeconds / static_cast<float>(icons.Count()));
  }
}

}  // namespace gearlock
