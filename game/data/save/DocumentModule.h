#pragma once
#include "game/data/save/SaveDataGlobal.h"

namespace gearlock {

/// A save module whose variables make one record. It says how the two are turned into each other.
template <class Document>
class DocumentModule : public SaveDataGlobal {
 public:
  void Initialize(bool async, Callback<void()> onComplete) override {
    Reload({this, [this, onComplete] {
              if (!std::exchange(_isListening, true)) Listen();
              onComplete();
            }});
  }
  void Load(Callback<void()> afterLoad) override {
    GetJsonData<Document>(FileName(), {this, [this, afterLoad](std::optional<Document> stored) {
                                         Apply(std::move(stored));
                                         afterLoad();
                                       }});
  }
  void Save(Callback<void()> afterSave) override { WriteJsonData(FileName(), Collect(), afterSave); }

 protected:
  /// Without a document the variables get their starting values.
  virtual void Apply(std::optional<Document> stored) = 0;
  virtual Document Collect() const = 0;
  /// Names the notices after which there is something to save.
  virtual void Listen() = 0;

  template <class... Arguments>
  void Watch(Chain<void(Arguments...)>& notice) {
    notice += {this, [this](Arguments...) { MarkDirty(); }};
  }

 private:
  bool _isListening = false;
};

}  // namespace gearlock
