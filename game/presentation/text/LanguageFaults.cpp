/*
 * Checks the language files line by line and against each other, and returns a message for each
 * fault found. The first pass reads the files in the Languages folder, reports what is wrong
 * within a single file, and records for each id the line where it first stands. The second pass
 * compares these records between files, so it can start only when the first is done.
 */
#include "game/presentation/text/LanguageFaults.h"

#include <map>
#include <regex>

#include "engine/data/Text.h"
#include "engine/render/Sprite.h"
#include "game/core/ui/TextImageByPlatform.h"

namespace gearlock {

std::vector<std::string> FindLanguageFaults() {
  static const std::regex glyphs(R"(\[sprite ([^\]]*)\])");
  const Ref<GlyphSheet> sheet = TextImageByPlatform::GetSpriteByPlatform_Static(false);
  std::vector<std::string> faults;
  std::map<std::string, std::map<std::string, int>> linesOfIds;  // by file
  for (const auto* language : AssetStore::Current().Index().InFolder("Languages")) {
    std::map<std::string, int>& lines = linesOfIds[language->file];
    int number = 0;
    for (const std::string& line : Split(AssetStore::Load<TextAsset>(language->path)->text, "\n")) {
      ++number;
      if (!IsUtf8(line)) faults.push_back(fmt::format("{}:{}: this is not UTF-8", language->file, number));
      // A line without a comma holds no id, so only the UTF-8 check applies to it.
      if (line.find(',') == line.npos) continue;
      const auto [first, isNew] = lines.emplace(line.substr(0, line.find(',')), number);
      for (std::sregex_iterator glyph(line.begin(), line.end(), glyphs); glyph != std::sregex_iterator(); ++glyph)
        if (sheet && !sheet->Find((*glyph).str(1), -1))
          faults.push_back(fmt::format("{}:{}: there is no glyph \"{}\"", language->file, number, (*glyph).str(1)));
      if (!isNew)
        faults.push_back(fmt::format("{}:{}: the text \"{}\" stands in line {} already", language->file, number,
                                     first->first, first->second));
    }
  }
  // Files are compared in both directions. An id that only one of three files has gives two
  // messages, one for each file that lacks it.
  for (const auto& [file, lines] : linesOfIds)
    for (const auto& [other, otherLines] : linesOfIds)
      for (const auto& [id, line] : lines)
        if (!otherLines.contains(id))
          faults.push_back(fmt::format("{}:{}: the text \"{}\" is missing in {}", file, line, id, other));
  return faults;
}

}  // namespace gearlock
