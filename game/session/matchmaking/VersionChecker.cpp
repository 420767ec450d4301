/*
 * Fetches a small JSON document and hands the version in it to the matchmaker, with an error word
 * if the request fails. Without an address it answers at once with the running version.
 */
#include "game/session/matchmaking/VersionChecker.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/online/Application.h"
#include "engine/online/Http.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

DESCRIBE(LinkData) { FIELDS(link); }
DESCRIBE(VersionChecker) { FIELDS(versionLinkData); }

// "2.1.0" is cut to "2" and gives 2. Without a full stop find returns npos, so the whole text is
// parsed and "3" gives 3.
std::optional<int> VersionChecker::MajorNumber(std::string_view version) {
  return ParseInt(Trim(version.substr(0, version.find('.'))));
}

// Malformed JSON, a missing key and a value that is not text all give an empty string.
static std::string LatestVersionIn(const std::string& document) {
  const std::optional<Json> json = Json::TryParse(document);
  const Json* version = json ? json->Find("latest_version") : nullptr;
  return version && version->IsText() ? version->AsText() : "";
}

Routine VersionChecker::CheckVersion() {
  const Ref<Matchmaker> matchmaker = Find<Matchmaker>();
  if (!versionLinkData || versionLinkData->link.empty()) {
    matchmaker->CompareLatestVersion(Application::Current().version, "");
    co_return;
  }
  const HttpRequest request = Http::Get(versionLinkData->link);
  co_await request;
  if (request.Result() == HttpResult::Success) {
    LogInfo("Latest Version: " + request.Body());
    matchmaker->CompareLatestVersion(LatestVersionIn(request.Body()), "");
  } else {
    LogError("Failed Access link version: " + request.Error());
    matchmaker->CompareLatestVersion("", "ConnectionProblem");
  }
}

}  // namespace gearlock
