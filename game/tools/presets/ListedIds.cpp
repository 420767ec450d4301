#include "engine/data/SaveForm.h"
#include "game/data/registry/StringsVariable.h"

namespace gearlock {

/// A preset's document with all that some lists of the game name, so that nobody has to write them down again.
class ListedIds : public TextAsset {
  ENGINE_CLASS(ListedIds, TextAsset)

 protected:
  void OnLoaded() override {
    List<std::string> ids;
    for (const Ref<StringsVariable>& list : _lists)
      for (const std::string& id : list->Values)
        if (!ids.Contains(id)) ids.Add(id);
    text = SaveForm::Write(ids);
  }

 private:
  List<Ref<StringsVariable>> _lists;
};

DESCRIBE(ListedIds) { FIELDS(_lists); }

}  // namespace gearlock
