/*
 * Keeps one table of named colours for each content folder and looks names up in the table in use.
 * Add fills a table, Begin puts it on top of a stack of running contents and End takes it off
 * again, and both then point inUse at the top. The stack starts with the table of no folder, so
 * lookups work before the first Begin.
 */
#include "engine/math/Palette.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <map>
#include <vector>

namespace engine {
namespace {

using ColorsByName = std::map<std::string, Color, std::less<>>;

/// They stay where they are for good: pictures are painted on other threads too.
ColorsByName& ColorsOf(const std::string& contentFolder) {
  // Never deleted, so threads that still read at exit find it. Map entries keep their address
  // while others are added, which the pointers in Running() and inUse depend on.
  static auto& contents = *new std::map<std::string, ColorsByName>;
  return contents[contentFolder];
}

std::vector<const ColorsByName*>& Running() {
  static std::vector<const ColorsByName*> running{&ColorsOf("")};
  return running;
}

// Atomic because other threads read it while Begin or End switches. That covers the pointer alone,
// so a table should be filled before others read it.
std::atomic<const ColorsByName*> inUse = &ColorsOf("");

const ColorsByName& Colors() { return *inUse; }

// The leading space keeps out longer names with the same ending, such as "data-fill".
bool IsPaint(std::string_view attribute) { return attribute.ends_with(" fill=") || attribute.ends_with(" stroke="); }

// Values like "#FF0000", "url(#a)" or "rgb(1,2,3)" are SVG's own and stay untouched.
bool IsName(std::string_view paint) { return paint != "none" && paint.find_first_of("#(") == std::string_view::npos; }

}  // namespace

void Palette::Add(const std::string& contentFolder, std::string name, const Color& color) {
  ColorsOf(contentFolder).insert_or_assign(std::move(name), color);
}

void Palette::Begin(const std::string& contentFolder) {
  Running().push_back(&ColorsOf(contentFolder));
  inUse = Running().back();
}

void Palette::End(const std::string& contentFolder) {
  const auto last = std::find(Running().rbegin(), Running().rend(), &ColorsOf(contentFolder));
  // A content may be on the stack more than once, and its latest entry goes. A reverse iterator's
  // base lies one element further on, hence the step by std::next. Each End needs an earlier
  // Begin.
  Running().erase(std::next(last).base());
  inUse = Running().back();
}

std::optional<Color> Palette::Find(std::string_view text) {
  const size_t slash = text.find('/');
  // Without a slash the length is npos, and the whole text is the name.
  const auto found = Colors().find(text.substr(0, slash));
  if (found == Colors().end()) return std::nullopt;
  if (slash == std::string_view::npos) return found->second;

  const std::string number(text.substr(slash + 1));
  char* end = nullptr;
  const float opacity = std::strtof(number.c_str(), &end);
  // `*end` turns down trailing characters, as in "fire/0.5x", and the negated comparison turns
  // down NaN as well.
  if (number.empty() || *end || !(opacity >= 0 && opacity <= 1)) return std::nullopt;
  return found->second.WithAlpha(opacity);
}

std::string Palette::ResolveInDrawing(std::string_view svg, std::string* unknown) {
  std::string resolved;
  // Everything before `done` has been copied. Names that stay as they are just get copied along
  // with the next piece.
  size_t done = 0;
  for (size_t equals = svg.find("=\""); equals != std::string_view::npos; equals = svg.find("=\"", equals + 2)) {
    const size_t begin = equals + 2;
    const std::string_view paint = svg.substr(begin, svg.find('"', begin) - begin);
    if (!IsPaint(svg.substr(0, equals + 1)) || !IsName(paint)) continue;
    const auto found = Colors().find(paint);
    if (found == Colors().end()) {
      if (unknown) *unknown = paint;
      continue;
    }
    // Only the name between the quotes is replaced: for a colour FF8000, fill="fire" becomes
    // fill="#FF8000". Alpha is left out.
    resolved.append(svg.substr(done, begin - done)).append("#" + ColorToHex(found->second, false));
    done = begin + paint.size();
  }
  return resolved.append(svg.substr(done));
}

}  // namespace engine
