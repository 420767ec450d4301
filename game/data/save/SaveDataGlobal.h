#pragma once
#include "engine/data/SaveForm.h"
#include "game/data/save/PlatformStorage.h"

namespace gearlock {

/// Base of the save modules: each keeps some saved variables as one JSON document under its file name.
class SaveDataGlobal : public Component {
  ENGINE_CLASS(SaveDataGlobal, Component)

 public:
  const std::string& FileName() const { return _fileName; }
  /// Without one nothing is found and nothing is stored.
  void SetPlatformStorage(Ref<PlatformStorage> storage) { _storage = storage; }

  /// Reads the document, and from then on notices changes.
  virtual void Initialize(bool async, Callback<void()> onComplete) {}
  virtual void Load(Callback<void()> afterLoad) {}
  /// Fills an empty list from its starting list.
  virtual void CheckIsSaveEmpty() {}
  virtual void CopyCacheData() {}
  /// Reads the document again; unsaved changes are gone.
  void EventLoad();

  virtual bool HasUnsavedChanges() const { return _isDirty; }
  /// Saves what has changed, unless a save is under way.
  virtual void ProcessSave();
  virtual void Save(Callback<void()> afterSave) {}
  void SaveFinished() { _isSaving = false; }
  virtual void Delete();

  /// An unreadable document is kept aside and counts as none.
  template <class T>
  void GetJsonData(const std::string& fileName, Callback<void(std::optional<T>)> completeAction) {
    if (!_storage) return completeAction(std::nullopt);
    _storage->LoadData(fileName, {this, [=, this](std::optional<std::string> text) {
                                    if (!text || text->empty()) return completeAction(std::nullopt);
                                    std::optional<T> record = SaveForm::Read<T>(*text);
                                    if (!record) ReportDamage(fileName);
                                    completeAction(std::move(record));
                                  }});
  }
  template <class T>
  void WriteJsonData(const std::string& fileName, const T& data, Callback<void()> onComplete) {
    if (!_storage) return onComplete();
    _storage->SaveData(fileName, SaveForm::Write(data), onComplete);
  }

  static std::string Encrypt(std::string data);
  static std::string Decrypt(std::string encryptedData);

 protected:
  void MarkDirty() { _isDirty = true; }
  /// Loads, then gives empty lists their starting values.
  void Reload(Callback<void()> afterLoad);
  /// Keeps the document aside and tells the player.
  void ReportDamage(const std::string& fileName);

 private:
  std::string _fileName;

  bool _isDirty = false;
  bool _isSaving = false;
  Ref<PlatformStorage> _storage;
};

}  // namespace gearlock
