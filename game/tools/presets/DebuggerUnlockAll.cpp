/*
 * Writes a list of text assets straight into the preferences, each under its asset name, and then
 * heads for the menu. Both buttons end in Save; the delete button only raises a flag first, which
 * makes that one pass write empty texts. The target scene is set before the loading event is
 * raised, and the callback runs last.
 */
#include "engine/asset/PreferenceStore.h"
#include "engine/scene/Game.h"
#include "game/data/registry/TransitionExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveDataGlobal.h"

namespace gearlock {

/// Stores its texts, or empty ones, under their names, and sends the game to the menu.
class DebuggerUnlockAll : public SaveDataGlobal {
  ENGINE_CLASS(DebuggerUnlockAll, SaveDataGlobal)

  void OnEnabled() override {
    if (!_loadingEndEvent) _loadingEndEvent = VariableGetter::GetEventTrigger("Trigger_LoadingEnd");
  }

  void ButtonSetUnlockAll() { Save({}); }

  void ButtonSetDeleteData() {
    deletedata = true;
    Save({});
  }

  void Save(Callback<void()> afterSave) override {
    LogInfo(FormatPattern("Starting debug save with {0} files", SavedData.Count()));
    // Lowers the flag as it reads it, ahead of the early returns, so a later plain save writes the
    // texts again.
    const bool blanks = std::exchange(deletedata, false);
    if (SavedData.IsEmpty()) return afterSave();
    // Tests the whole list before the first write, so a missing entry leaves the preferences
    // untouched.
    if (SavedData.Any([](const Ref<TextAsset>& document) { return !document; }))
      return LogError("Save failed: a text is missing.");

    for (const Ref<TextAsset>& document : SavedData) {
      if (!blanks)
        LogInfo(
            FormatPattern("Preparing save data for {0}, content length: {1}", document->Name(), document->text.size()));
      Game::Current().Preferences().Set(document->Name(), blanks ? "" : document->text);
      LogInfo("Save completed for " + document->Name());
    }
    TransitionExtension::GetSceneLoadTargetVariable()->SetValue("MainMenuScene");
    RaiseIfSet(_loadingEndEvent);
    afterSave();
  }

  List<Ref<TextAsset>> SavedData;
  Ref<GameEvent> _loadingEndEvent;

  bool deletedata = false;
};

DESCRIBE(DebuggerUnlockAll) {
  FIELDS(SavedData, _loadingEndEvent);
  OPERATIONS(ButtonSetUnlockAll, ButtonSetDeleteData);
}

}  // namespace gearlock
