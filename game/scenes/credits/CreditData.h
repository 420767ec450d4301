#pragma once
#include "engine/render/Sprite.h"
#include "game/core/Core.h"

namespace gearlock {

/// One page. Titles and lines are text ids, or else shown as they stand.
struct CreditContent {
  std::string title;
  List<std::string> contents;
  List<Ref<Sprite>> contentImages;
  ENGINE_STRUCT(CreditContent, title, contents, contentImages)
};

/// Pages that show together.
struct CreditPageData {
  std::string _pageID;           // for authors
  std::string _sectionGroup;     // neighbours of one group share it as their title; one letter gives none
  std::string animationTrigger;  // of the scenery
  List<CreditContent> _contents;
  ENGINE_STRUCT(CreditPageData, _pageID, _sectionGroup, animationTrigger, _contents)
};

class CreditData : public DataAsset {
  ENGINE_CLASS(CreditData, DataAsset)

 public:
  List<CreditPageData> _creditPages;
};

}  // namespace gearlock
