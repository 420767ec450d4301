/*
 * Gathers the save modules of its object, lets them write their documents into the preference
 * store and then flushes that store to the disk. GetAllSaveData comes first, then the start-up of
 * the modules, then Initialize, from which point requests to save are obeyed. Three game-wide
 * values outlive a single controller: whether the player has heard of a recovery, whether a quiet
 * save has failed, and which controller is kept across scenes.
 */
#include "game/data/save/SaveController.h"

#include "engine/asset/PreferenceStore.h"
#include "engine/scene/Game.h"
#include "game/core/AssetPath.h"
#include "game/data/save/SaveDataGlobal.h"
#include "game/data/save/SaveNoticeView.h"
#include "game/data/save/SaveView.h"

namespace gearlock {

DESCRIBE(SaveController) {
  OPERATIONS(SaveAll, ExecuteEventLoad, ShowSaveView, KeepAcrossScenes, SaveChanges);
  OVERLOAD(Save, void(std::string));
  OVERLOAD(Save, void(Ref<SaveDataGlobal>));
}

DESCRIBE(SaveSynchronizer) {}

namespace {

GameLocal<bool> hasToldOfRecovery;
GameLocal<bool> hasUntoldFailure;
GameLocal<Ref<SaveController>> keptController;

PreferenceStore& Store() { return Game::Current().Preferences(); }

/// What fails stays in memory and goes along with the next flush.
bool FlushOrTell() {
  hasUntoldFailure = false;
  if (Store().Flush()) return true;
  // An obstacle has its own notices in TellOfRecovery, so only a failure without one is told here.
  if (Store().GetObstacle() == PreferenceStore::Obstacle::None) SaveNoticeView::Tell("save-notice-failed");
  return false;
}

void TellOfRecovery() {
  // The exchange sets the mark and returns the old one, so these notices come once per game,
  // however many controllers start up.
  if (std::exchange(*hasToldOfRecovery, true)) return;
  if (Store().Recovered() == PreferenceStore::Recovery::PreviousState) SaveNoticeView::Tell("save-notice-previous");
  if (Store().Recovered() == PreferenceStore::Recovery::StartedAnew) SaveNoticeView::Tell("save-notice-anew");
  using enum PreferenceStore::Obstacle;
  if (Store().GetObstacle() == OtherGame) SaveNoticeView::Tell("save-notice-other-game");
  if (Store().GetObstacle() == Unreadable) SaveNoticeView::Tell("save-notice-unreadable");
  if (Store().GetObstacle() == NewerVersion) SaveNoticeView::Tell("save-notice-newer");
}

/// One module's error must not cost the progress of the others.
void SaveGuarded(const Ref<SaveDataGlobal>& module) {
  if (module) ComponentHooks::Guard(*module, "ProcessSave", [&] { module->ProcessSave(); });
}

}  // namespace

void SaveController::GetAllSaveData() {
  // Our modules are about to read the store, which must hold what a scene beside ours has changed.
  for (const Ref<SaveController>& other : SceneManager::FindAll<SaveController>())
    if (other != this) other->SaveChangesQuietly();
  _saveData = GetObject().FindAllBelow<SaveDataGlobal>();
}

void SaveController::Initialize() {
  _initilized = true;
  TellOfRecovery();
  // A quiet save has failed earlier. Flushing again either mends that or tells the player now.
  if (*hasUntoldFailure) FlushOrTell();
}

void SaveController::SaveAll() {
  if (!_initilized) return;
  for (const Ref<SaveDataGlobal>& module : _saveData) SaveGuarded(module);
  // The indicator depends on the flush alone, not on whether each module managed to write.
  if (FlushOrTell()) ShowSaveView();
}

void SaveController::Save(Ref<SaveDataGlobal> saveData) {
  if (!_initilized) return;
  // There is no guard here: a module's exception reaches the caller, and the flush is then left
  // out.
  saveData->ProcessSave();
  FlushOrTell();
}

void SaveController::Save(std::string fileName) {
  // Saves the first module with that file name; an unknown name does nothing.
  for (const Ref<SaveDataGlobal>& module : _saveData)
    if (module && module->FileName() == fileName) return Save(module);
}

void SaveController::ExecuteEventLoad() {
  if (!_initilized) return;
  for (const Ref<SaveDataGlobal>& module : _saveData)
    if (module) module->EventLoad();
}

void SaveController::ShowSaveView() {
  if (!_initilized || !GetObject().IsActiveInHierarchy() || IsBeingDestroyed()) return;
  // The view is made at its first use, as a child of this object, and is reused afterwards.
  if (!_view) {
    ASSET(SaveView, Template, "/UI/Save/Prefab_Save_View");
    _view = Copy(Template(), {.parent = &GetObject()});
    _view->Activate();
  }
  _view->Animate();
}

void SaveController::KeepAcrossScenes() {
  const Ref<SaveController> earlier = std::exchange(*keptController, Ref(this));
  // The comparison matters when the same controller is kept twice: without it, the object would
  // destroy itself.
  if (earlier && earlier != this) Destroy(Ref(&earlier->GetObject()));
  GetObject().SetParent(nullptr);
  SceneManager::KeepAcrossLoads(GetObject());
}

void SaveController::SaveChanges() {
  if (!_initilized) return;
  SaveChangedModules();
  FlushOrTell();
}

void SaveController::OnApplicationPause(bool isPaused) {
  if (isPaused) SaveChangesQuietly();
}

// Not when destroyed: by then the scene's initiator may have cleared variables.
void SaveController::OnDisabled() { SaveChangesQuietly(); }

/// For moments in which nothing can be shown. The next scene tells of a failure.
void SaveController::SaveChangesQuietly() {
  SaveChangedModules();
  // Written either way, so a later quiet flush that works also clears the mark of an earlier
  // failure.
  hasUntoldFailure = !Store().Flush();
}

void SaveController::SaveChangedModules() {
  // Asking first is needed because the quest module's ProcessSave marks itself as changed and
  // would write every time.
  for (const Ref<SaveDataGlobal>& module : _saveData)
    if (module && module->HasUnsavedChanges()) SaveGuarded(module);
}

}  // namespace gearlock
