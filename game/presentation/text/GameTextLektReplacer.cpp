/*
 * Looks up the text of an id, turns its sprite markers into tags and puts it into the label.
 * Enabling, a new id and a language change heard while enabled can each set this off, and all go
 * through Translate. Listeners get a second rendering of the same text in its written case.
 */
#include "game/presentation/text/GameTextLektReplacer.h"

#include "engine/data/Text.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

namespace {

constexpr std::string_view kSpriteMarker = "[sprite";

/// The words change their case; the names of glyphs don't, or they would no longer be found.
std::string WithSpriteTags(std::string_view text, GameTextLektReplacer::TextStyle style) {
  using enum GameTextLektReplacer::TextStyle;
  const auto styled = [&](std::string_view words) {
    return style == UPPERCASE ? ToUpper(words) : style == lowercase ? ToLower(words) : std::string(words);
  };
  std::string shown;
  while (true) {
    const size_t start = text.find(kSpriteMarker);
    // The extra 1 skips the space after the marker: in "Press [sprite A] now" the name starts at
    // 14 and ends before 15.
    const size_t name = start == text.npos ? start : start + kSpriteMarker.size() + 1;
    const size_t end = text.find(']', name);
    // A marker without a closing bracket is shown as plain words.
    if (end == text.npos) return shown + styled(text);
    shown += styled(text.substr(0, start)) + FormatPattern("<sprite name=\"{0}\">", text.substr(name, end - name));
    text.remove_prefix(end + 1);
  }
}

}  // namespace

DESCRIBE(GameTextLektReplacer) {
  FIELDS(textId, style, _translateOnEnable, _listenLanguageChange);
  TEXT_IDS(textId);
  OPERATIONS(SetText, Translate);
}

void GameTextLektReplacer::OnEnabled() {
  if (_translateOnEnable) Translate();
  if (_listenLanguageChange)
    WhileEnabled(VariableGetter::GetLanguageChangeTrigger()->RuntimeActions, {this, &Self::Translate});
}

void GameTextLektReplacer::SetText(const std::string& id) {
  textId = id;
  Translate();
}

void GameTextLektReplacer::Translate() {
  const Ref<TextBody> label = Find<TextBody>();
  if (!label) return;
  // Without an id the label is emptied and `OnTextUpdated` isn't told.
  if (textId.empty()) return label->SetText("");

  const std::string text = GameTextManager::GetText(textId);
  label->SetText(WithSpriteTags(text, style));
  OnTextUpdated(WithSpriteTags(text, TextStyle::Normal));
}

}  // namespace gearlock
