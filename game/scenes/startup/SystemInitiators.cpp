// Start-up steps that set up the game itself. Only content names these classes, so they have no header.
#include "engine/data/Text.h"
#include "engine/online/Application.h"
#include "game/core/AssetPath.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/Completion.h"
#include "game/data/save/PlatformStorage.h"
#include "game/data/save/SaveController.h"
#include "game/data/save/SaveDataGlobal.h"
#include "game/data/save/SaveGameSettingVariable.h"
#include "game/presentation/screens/ScreenAdjustController.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/scenes/startup/GameInitiator.h"
#include "game/scenes/startup/InitiatorFunction.h"

namespace gearlock {

/// Reads the saved game with the save controller below the initiator.
class SaveInitiator : public InitiatorFunction {
  ENGINE_CLASS(SaveInitiator, InitiatorFunction)

  void Execute(Ref<GameInitiator> initiator) override {
    const auto controller = initiator->FindBelow<SaveController>();
    controller->GetAllSaveData();
    const auto storage = initiator->FindBelow<PS4Storage>();
    if (storage) storage->Init({});
    for (const Ref<SaveDataGlobal>& module : controller->SaveData()) {
      if (storage) module->SetPlatformStorage(storage);
      module->Initialize(false, {});
    }
    controller->Initialize();
  }

  Routine TimedWork(Ref<GameInitiator> initiator) override {
    const auto controller = initiator->FindBelow<SaveController>();
    controller->GetAllSaveData();
    Logger::Log("Starting initialize save datas");
    const auto storage = initiator->FindBelow<PS4Storage>();
    if (storage) {
      Completion ready;
      storage->Init(ready.Report());
      co_await ready;
    }
    for (const Ref<SaveDataGlobal>& module : controller->SaveData()) {
      Logger::Log(FormatPattern("Start Initialize {0} save module", module->Name()));
      if (storage) module->SetPlatformStorage(storage);
      Completion loaded;
      module->Initialize(true, loaded.Report());
      co_await loaded;
      Logger::Log(FormatPattern("Done Initialize {0} save module", module->Name()));
    }
    controller->Initialize();
    Logger::Log("Initialize save datas end");
  }
};
DESCRIBE(SaveInitiator) {}

/// Loads the saved language; on a first run, or when that has no file, the device's own, which is saved from then on.
class LanguageInitiator : public InitiatorFunction {
  ENGINE_CLASS(LanguageInitiator, InitiatorFunction)

  ASSET(GameEvent, GetFirstSetTrigger, "EventTrigger/Language/Trigger_Language_FirstSet");

  void Execute(Ref<GameInitiator>) override { SetFirstLanguage(Application::Current().systemLanguage); }
  Routine TimedWork(Ref<GameInitiator> initiator) override { co_return Execute(initiator); }

  void SetFirstLanguage(const std::string& systemLanguage) {
    const Ref<SaveGameSettingVariable> settings = SaveGameSettingVariable::Get();
    if (const std::string saved = settings->Data().Language; GameTextManager::ParseTextData(saved))
      return GameTextManager::LoadLanguage(saved);
    // Most devices speak a language that has no file: that is no fault.
    const Map<std::string, std::string> fileNames{{"Japanese", "Japan"}, {"German", "Germany"}, {"French", "France"}};
    const std::string spoken = fileNames.Contains(systemLanguage) ? fileNames[systemLanguage] : systemLanguage;
    GameTextManager::LoadLanguage(GameTextManager::ParseTextData(spoken) ? spoken : "English");
    settings->SetLanguage(GameTextManager::currentLanguage);
    GetFirstSetTrigger()->Raise();
  }
};
DESCRIBE(LanguageInitiator) {}

/// Applies the scale of the picture; asks for one when none was ever chosen.
class ScreenAdjustInitiator : public InitiatorFunction {
  ENGINE_CLASS(ScreenAdjustInitiator, InitiatorFunction)

  Routine TimedWork(Ref<GameInitiator> initiator) override {
    co_await NextFrame();
    const float scale = Debug ? SaveGameSettingVariable::Get()->Data().CurrentAspectRatio : 1;
    if (scale != 0) co_return ScreenAdjustController::ApplyScale(scale);
    Completion chosen;
    initiator->FindBelow<ScreenAdjustController>()->StartAdjust(chosen.Report());
    co_await chosen;
  }

  bool Debug = false;  // off: the picture keeps its full size
};
DESCRIBE(ScreenAdjustInitiator) { FIELDS(Debug); }

class ScriptableSeedInitiator : public InstantInitiator {
  ENGINE_CLASS(ScriptableSeedInitiator, InstantInitiator)

  void Execute(Ref<GameInitiator>) override { UpdateScriptableSeed(); }
  void UpdateScriptableSeed() { IntVariable::InitSeed(); }
};
DESCRIBE(ScriptableSeedInitiator) { OPERATIONS(UpdateScriptableSeed); }

class ResetTimeInitiator : public InstantInitiator {
  ENGINE_CLASS(ResetTimeInitiator, InstantInitiator)

  void Execute(Ref<GameInitiator>) override { Time::SetScale(1); }
};
DESCRIBE(ResetTimeInitiator) {}

/// For a scene that needs the saved game. When a developers' scene has led there, it begins anew from the loading scene.
class SavedGameInitiator : public InstantInitiator {
  ENGINE_CLASS(SavedGameInitiator, InstantInitiator)

  void Execute(Ref<GameInitiator>) override {
    if (!SceneManager::FindFirst<SaveController>()) SceneManager::Load("LoadingScene");
  }
};
DESCRIBE(SavedGameInitiator) {}

/// Creates what manages the players' input.
class KeyweaveInitiator : public InstantInitiator {
  ENGINE_CLASS(KeyweaveInitiator, InstantInitiator)

  void Execute(Ref<GameInitiator>) override {
    LogInfo("GameInitiator");
    if (!_defaultKeyweave) return LogInfo("GameInitiator is null");
    Copy(_defaultKeyweave);
  }

  Ref<SceneObject> _defaultKeyweave;
};
DESCRIBE(KeyweaveInitiator) { FIELDS(_defaultKeyweave); }

class MobileInitiator : public InstantInitiator {
  ENGINE_CLASS(MobileInitiator, InstantInitiator)

  void Execute(Ref<GameInitiator>) override {
    LogInfo("Mobile Initialized");
    for (const Ref<SceneObject>& original : spawnedObjects)
      if (original) Copy(original);
  }

  List<Ref<SceneObject>> spawnedObjects;
};
DESCRIBE(MobileInitiator) { FIELDS(spawnedObjects); }

/// Loads scenes beside the present ones.
class LoadSceneInitiator : public InitiatorFunction {
  ENGINE_CLASS(LoadSceneInitiator, InitiatorFunction)

  void Execute(Ref<GameInitiator>) override {
    for (const std::string& scene : _loadedSceneOnStart) SceneManager::Load(scene, true);
  }

  Routine TimedWork(Ref<GameInitiator>) override {
    for (const std::string& scene : _loadedSceneOnStart) {
      co_await SceneManager::LoadAsync(scene, true);
      co_await Seconds(1);
    }
  }

  List<std::string> _loadedSceneOnStart;
};
DESCRIBE(LoadSceneInitiator) { FIELDS(_loadedSceneOnStart); }

class ExecuteTriggerInitiator : public InitiatorFunction {
  ENGINE_CLASS(ExecuteTriggerInitiator, InitiatorFunction)

  void Execute(Ref<GameInitiator>) override { _trigger->Raise(); }

  Routine TimedWork(Ref<GameInitiator> initiator) override {
    co_await NextFrame();
    Execute(initiator);
  }

  Ref<GameEvent> _trigger;
};
DESCRIBE(ExecuteTriggerInitiator) {
  FIELDS(_trigger);
  REQUIRED(_trigger);
}

// These two have no work on the devices that the game runs on.
class DebuggerInitiator : public InitiatorFunction {
  ENGINE_CLASS(DebuggerInitiator, InitiatorFunction)
};
DESCRIBE(DebuggerInitiator) {}

class PS4Initiator : public InitiatorFunction {
  ENGINE_CLASS(PS4Initiator, InitiatorFunction)
};
DESCRIBE(PS4Initiator) {}

}  // namespace gearlock
