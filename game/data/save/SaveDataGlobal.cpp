/*
 * Runs the steps that save modules share around their own Load and Save, and tracks unsaved
 * changes and a save under way. ProcessSave does nothing unless MarkDirty came before it, and
 * SaveFinished must follow each save, or later ones are skipped.
 */
#include "game/data/save/SaveDataGlobal.h"

#include "game/core/util/StringCipher.h"
#include "game/data/save/SaveNoticeView.h"

namespace gearlock {

DESCRIBE(SaveDataGlobal) {
  FIELDS(_fileName, _storage);
  OPERATIONS(EventLoad, ProcessSave);
}

void SaveDataGlobal::Reload(Callback<void()> afterLoad) {
  Load({this, [this, afterLoad] {
          CheckIsSaveEmpty();
          CopyCacheData();
          // Filling the variables may itself mark the module as changed, so the mark is cleared
          // only after those steps.
          _isDirty = false;
          afterLoad();
        }});
}

void SaveDataGlobal::EventLoad() { Reload(nullptr); }

void SaveDataGlobal::ReportDamage(const std::string& fileName) {
  LogWarning(fmt::format("The saved document \"{}\" is unreadable and was kept aside.", fileName));
  _storage->KeepAside(fileName);
  SaveNoticeView::Tell("save-notice-damaged");
}

void SaveDataGlobal::ProcessSave() {
  if (!_isDirty || _isSaving) return;
  // Cleared before saving, so that a change made during the save sets it again and is not lost.
  _isDirty = false;
  _isSaving = true;
  try {
    Save({this, &SaveDataGlobal::SaveFinished});
  } catch (...) {  // the next save tries again
    _isDirty = true;
    _isSaving = false;
    throw;
  }
}

void SaveDataGlobal::Delete() {
  if (_storage) _storage->DeleteData(_fileName, nullptr);
}

std::string SaveDataGlobal::Encrypt(std::string data) { return StringCipher::Encrypt(std::move(data)); }

std::string SaveDataGlobal::Decrypt(std::string encryptedData) {
  return StringCipher::Decrypt(std::move(encryptedData));
}

}  // namespace gearlock
