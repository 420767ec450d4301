#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Shows the text of an id in the label beside it. "[sprite name]" in the text becomes that glyph.
class GameTextLektReplacer : public Component {
  ENGINE_CLASS(GameTextLektReplacer, Component)

 public:
  ENGINE_INNER_ENUM(TextStyle, Normal, UPPERCASE, lowercase);

  /// Takes another id and shows its text at once.
  void SetText(const std::string& id);
  void Translate();

  std::string textId;
  TextStyle style = TextStyle::Normal;
  /// Hears each new text, before its letter case is changed.
  Chain<void(const std::string&)> OnTextUpdated;

 private:
  void OnEnabled() override;

  bool _translateOnEnable = true;
  bool _listenLanguageChange = true;  // the settings open over every part of a run
};

}  // namespace gearlock
