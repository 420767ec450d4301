#include "game/worldmap/hud/WorldTopPanel.h"

#include "engine/object/Describe.h"
#include "engine/quest/QuestIndicator.h"
#include "engine/quest/QuestJournal.h"
#include "engine/tween/Ease.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScreenLock.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/QuestJournalVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/replication/mirrors/QuestMirror.h"
#include "game/session/Role.h"
#include "game/worldmap/info/ProjectileIconRow.h"

namespace gearlock {

DESCRIBE(WorldTopPanel) {
  FIELDS(_panel, _button, _canvasVisiblePosition, _canvasHiddenPosition, _animationDuration);
  REQUIRED(_panel);
  OPERATIONS(Toggle);
}
DESCRIBE(WorldAllyAmmoView) {
  FIELDS(_icons);
  REQUIRED(_icons);
}
DESCRIBE(WorldQuestView) {
  FIELDS(_questHUD, _emptyNote);
  REQUIRED(_questHUD, _emptyNote);
}

void WorldTopPanel::OnUpdate() {
  PlayerDataSet& players = *VariableGetter::GetActivePlayerDataSet();
  if (ScreenLock::IsLockedOut(GetObject())) {
    if (_isOpen) Deactivate();  // or it would stand behind whatever has opened
    return;
  }
  if (players.TakePress(_button)) Toggle();
}

void WorldTopPanel::OnDisabled() {
  _isOpen = false;
  if (_panel) _panel->SetActive(false);
}

void WorldTopPanel::Toggle() {
  if (ScreenLock::IsLockedOut(GetObject())) return;
  if (_isOpen)
    Deactivate();
  else
    Activate();
}

void WorldTopPanel::Activate() {
  _isOpen = true;
  _panel->SetActive(true);
  Invalidate();
  _slide.Kill();
  _slide = Tween::AnchoredPositionY(_panel, _canvasVisiblePosition, _animationDuration)
               .SetFrom(_canvasHiddenPosition)
               .SetEase(Ease::OutBack);
}

void WorldTopPanel::Deactivate() {
  _isOpen = false;
  _slide.Kill();
  _slide = Tween::AnchoredPositionY(_panel, _canvasHiddenPosition, _animationDuration)
               .SetEase(Ease::InBack)
               .OnEnd({this, [this] { _panel->SetActive(false); }});
}

void WorldAllyAmmoView::Invalidate() {
  ProjectileIconRow::Projectiles owned = VariableGetter::GetCurrentCurrentProjectileBank()->Value();
  owned.Sort(CompareByColor());
  _icons->Show(owned);
}

void WorldQuestView::Invalidate() {
  const Ref<QuestJournal> journal = QuestJournalVariable::Get()->Value();
  _questHUD->Translate = [](std::string id) { return GameTextManager::GetTextOr(id, id); };
  if (const Ref<QuestMirror> host = Role::IsClient() ? SceneManager::FindFirst<QuestMirror>() : nullptr)
    _questHUD->ShowTasks(host->Tasks());
  else
    _questHUD->Show(journal ? journal : SceneManager::FindFirst<QuestJournal>());
  _emptyNote->SetActive(_questHUD->Text().empty());
}

}  // namespace gearlock
