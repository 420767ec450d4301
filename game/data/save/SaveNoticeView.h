#pragma once
#include "engine/ui/Label.h"
#include "game/core/ui/BaseView.h"

namespace gearlock {

/// Tells the player of trouble with the saved data. It stays over scene changes until there was time to read it.
class SaveNoticeView : public BaseView {
  ENGINE_CLASS(SaveNoticeView, BaseView)

 public:
  /// Takes a text id: the language is chosen only after the saves are read.
  static void Tell(const std::string& textID);

  void Invalidate() override;

 private:
  void OnUpdate() override;

  static inline GameLocal<Ref<SaveNoticeView>> _instance;

  Ref<Label> _text;
  float _showTime = 12;  // seconds

  List<std::string> _messages;
  std::string _shownLanguage;
  float _remaining = 0;
};

}  // namespace gearlock
