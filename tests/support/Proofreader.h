#pragma once
#include <map>
#include <set>
#include <string>

#include "game/core/Core.h"

namespace gearlock {

/// Reads the texts on the screen of the current game as a player would, without drawing, and notes those that overflow
/// their box, have a word cut in two, leave the screen, lie on each other, are too small or not translated, or show an
/// id or a "{0}". Where a label shows one of a family of texts, such as a relic's description, it tries the longest of
/// the family too.
class Proofreader {
 public:
  /// Of capital letters at 1280 x 800, in pixels: in any text, and in what is long enough to be read as a sentence.
  static constexpr float kLeastHeight = 9, kLeastSentenceHeight = 12;

  /// At the present size of the screen. Steps one frame, to tell what stands still from what slides in or out.
  void Read(const std::string& screen);
  /// A line for each fault of each label, with the screen on which it was seen first.
  std::string Faults() const;

 private:
  struct Sight;
  static std::vector<Sight> SeeTexts();
  void ReadWords(const Sight& sight);
  void ReadPlace(const Sight& sight);
  void TryLongerTexts(const Sight& sight);
  void Note(const Sight& sight, const std::string& fault, const std::string& detail = {});

  std::string _screen;
  std::map<std::string, std::string> _faults;  // by label and kind
  std::set<std::string> _tried;                // labels, each with a family
};

}  // namespace gearlock
