/*
 * Reveals a text bit by bit by spending a budget of time. The constructor takes the pause marks
 * out of the text and notes where they stood, Advance pays for letters and pauses in order, and
 * Shown splits the text at the place reached.
 */
#include "game/story/cutscene/dialogue/TypedText.h"

#include "engine/data/Text.h"

namespace gearlock {

TypedText::TypedText(const std::string& text) {
  size_t read = 0;
  for (const TextMatch& token : FindMatches(text, R"(\{(.*?)\})")) {
    _whole += text.substr(read, token.position - read);
    read = token.position + token.length;
    const auto milliseconds = ParseInt(text.substr(token.position + 1, token.length - 2));
    // The place counts bytes of the text without its marks: "Hi{300} you" becomes "Hi you" with a
    // pause of 0.3 seconds at 2. A mark that holds no number is dropped without a pause.
    if (milliseconds) _pauses.Add({_whole.size(), *milliseconds / 1000.0f});
  }
  _whole += text.substr(read);
}

void TypedText::Advance(float seconds, float lettersPerSecond) {
  // At a speed of 0 or less letters cost nothing, so all up to the next pause appears at once.
  const float perLetter = lettersPerSecond > 0 ? 1 / lettersPerSecond : 0;
  _time += seconds;
  while (_time >= 0) {
    // A pause comes before the letter at its place. It may take the time below 0, which ends the
    // loop until later calls have made up for it: 0.1 less 0.3 leaves -0.2.
    if (!_pauses.IsEmpty() && _pauses.First().place <= _typed) {
      _time -= _pauses.First().seconds;
      _pauses.RemoveAt(0);
    } else if (_typed < _whole.size() && _time >= perLetter) {
      _time -= perLetter;
      _typed += NextLetter();
    } else {
      return;
    }
  }
}

size_t TypedText::NextLetter() const {
  const size_t tagEnd = _whole[_typed] == '<' ? _whole.find('>', _typed) : std::string::npos;
  // At least one byte, so that Advance moves on in any case.
  return tagEnd != std::string::npos ? tagEnd + 1 - _typed : std::max<size_t>(Utf8Length(_whole, _typed), 1);
}

std::string TypedText::Shown() const { return _whole.substr(0, _typed) + "<color=#00000000>" + _whole.substr(_typed); }

}  // namespace gearlock
