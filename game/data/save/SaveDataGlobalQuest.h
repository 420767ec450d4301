#pragma once
#include "engine/quest/QuestJournal.h"
#include "game/core/AssetPath.h"
#include "game/data/save/DocumentModule.h"

namespace gearlock {

/// Keeps the scene's quest journal. In a scene without one it leaves the document alone.
class SaveDataGlobalQuest : public DocumentModule<std::string> {
  ENGINE_CLASS(SaveDataGlobalQuest, DocumentModule)

 public:
  void Initialize(bool async, Callback<void()> onComplete) override;
  bool HasUnsavedChanges() const override;
  /// Always writes: counters change without a notice.
  void ProcessSave() override;
  void Save(Callback<void()> afterSave) override;

 private:
  Routine RegisterQuestsAndLoad(bool async, Callback<void()> onComplete);
  void Apply(std::optional<std::string> stored) override;
  std::string Collect() const override { return _questJournal->RecordText(); }
  void Listen() override;

  Ref<QuestJournal> _questJournal;
  std::string _storedRecord;  // the journal as it was at the last load or save
};

}  // namespace gearlock
