#pragma once
#include <array>
#include <string_view>

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

/// The languages that layouts know of.
class zuSystemLanguage {
 public:
  enum eLanguage { NOT_SUPPROT = -1, JAPANESE, ENGLISH, CHINESE, TRADITIONAL_CHINESE, FRANCE, GERMANY, MAX };
  static constexpr std::array<std::string_view, MAX> CSVLanguageNameTbl{
      "Japan", "English", "Chinese", "Traditional_Chinese", "France", "Germany"};

  /// By the saved setting.
  static bool IsUseLanguage(eLanguage language);
  /// Gives a card's description the least font size of Japanese and Chinese, when one of them is in use.
  static void FitDescription(engine::Label& label);
};

}  // namespace gearlock
