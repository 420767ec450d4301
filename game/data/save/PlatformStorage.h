#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Where save modules keep their documents. This one keeps nothing.
class PlatformStorage : public Component {
  ENGINE_CLASS(PlatformStorage, Component)

 public:
  using TextCallback = Callback<void(std::optional<std::string>)>;

  virtual void Init(Callback<void()> onComplete) { onComplete(); }
  virtual void SaveData(const std::string& fileName, const std::string& saveText, Callback<void()> OnFinished) {
    OnFinished();
  }
  virtual void LoadData(const std::string& fileName, TextCallback onFinished) { onFinished(std::nullopt); }
  virtual void DeleteData(const std::string& fileName, Callback<void()> onFinished) {}
  /// Moves an unreadable document to where no save overwrites it.
  virtual void KeepAside(const std::string& fileName) {}
};

/// Keeps documents in the preference store, which the save controller brings to the disk.
class PS4Storage : public PlatformStorage {
  ENGINE_CLASS(PS4Storage, PlatformStorage)

 public:
  void SaveData(const std::string& fileName, const std::string& saveText, Callback<void()> OnFinished) override;
  void LoadData(const std::string& fileName, TextCallback onFinished) override;
  /// As "name.damaged", then "name.damaged2" and so on.
  void KeepAside(const std::string& fileName) override;
};

class SwitchStorage : public PlatformStorage {
  ENGINE_CLASS(SwitchStorage, PlatformStorage)

  std::string mountName;
  int saveDataSize = 0;
};

class XboxStorage : public PlatformStorage {
  ENGINE_CLASS(XboxStorage, PlatformStorage)
};

}  // namespace gearlock
