/*
 * Compares the saved language name with the names in the table, and sets a label's smallest font
 * size for two of them.
 */
#include "game/presentation/text/zuSystemLanguage.h"

#include "engine/ui/Label.h"
#include "game/data/save/SaveGameSettingVariable.h"

namespace gearlock {

bool zuSystemLanguage::IsUseLanguage(eLanguage language) {
  // The range is tested first, because -1 and MAX would index outside the table.
  return language > NOT_SUPPROT && language < MAX &&
         CSVLanguageNameTbl[language] == SaveGameSettingVariable::Get()->Data().Language;
}

void zuSystemLanguage::FitDescription(Label& label) {
  if (IsUseLanguage(JAPANESE) || IsUseLanguage(CHINESE)) label.smallestSize = 18;
}

}  // namespace gearlock
