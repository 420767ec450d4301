#pragma once
#include <optional>

#include "game/core/Core.h"

namespace gearlock {

/// A web address.
class LinkData : public DataAsset {
  ENGINE_CLASS(LinkData, DataAsset)

 public:
  std::string link;
};

/// Asks for the latest released version, `{ "latest_version": "2.1.0" }`. Without an address this one is the latest.
class VersionChecker : public Component {
  ENGINE_CLASS(VersionChecker, Component)

 public:
  /// Ends by handing the answer, or an error, to the matchmaker beside it.
  Routine CheckVersion();

  /// The number before the first full stop; nothing when there is none.
  static std::optional<int> MajorNumber(std::string_view version);

 private:
  Ref<LinkData> versionLinkData;
};

}  // namespace gearlock
