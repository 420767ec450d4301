#include "engine/render/DrawingFaults.h"

#include <algorithm>

namespace engine {

namespace {

constexpr std::string_view kDrawnTags[] = {"svg",  "g",        "path",    "rect", "circle",         "ellipse",
                                           "line", "polyline", "polygon", "defs", "linearGradient", "radialGradient",
                                           "stop", "title",    "desc"};
constexpr std::string_view kUndrawnAttributes[] = {"clip-path", "filter", "mask"};
constexpr std::string_view kBlanks = " \t\r\n";

class SvgReader {
 public:
  explicit SvgReader(std::string_view svg) : _svg(svg) {}

  std::vector<DrawingFault> Run() {
    bool isSound = true;
    while (isSound && (_at = _svg.find('<', _at)) != _svg.npos) isSound = ReadMarkup();
    if (isSound && !_open.empty()) Fault(fmt::format("<{}> is never closed", _open.back()));
    if (isSound && !_hasRoot) Fault("there is no <svg>");
    return _faults;
  }

 private:
  /// These give false when nothing after the fault can be trusted.
  bool ReadMarkup() {
    if (Take("<!--")) return SkipPast("-->");
    if (Take("<?") || Take("<!")) return SkipPast(">");
    if (Take("</")) return ReadEndTag();
    Take("<");
    return ReadStartTag();
  }

  bool ReadEndTag() {
    const std::string_view name = ReadName();
    if (_open.empty() || _open.back() != name) return Fault(fmt::format("</{}> closes nothing that is open", name));
    _open.pop_back();
    return SkipPast(">");
  }

  bool ReadStartTag() {
    const std::string_view name = ReadName();
    _hasRoot = _hasRoot || name == "svg";
    if (std::ranges::count(kDrawnTags, name) == 0) Fault(fmt::format("<{}> is not drawn", name));
    while (true) {
      _at = std::min(_svg.size(), _svg.find_first_not_of(kBlanks, _at));
      if (Take("/>")) return true;
      if (Take(">")) break;
      if (!ReadAttribute()) return Fault(fmt::format("<{}> is malformed", name));
    }
    _open.push_back(name);
    return true;
  }

  bool ReadAttribute() {
    const std::string_view name = ReadName();
    if (std::ranges::count(kUndrawnAttributes, name) > 0) Fault(fmt::format("\"{}\" is not drawn", name));
    if (name.empty() || !(Take("=\"") || Take("='"))) return false;
    const size_t end = _svg.find(_svg[_at - 1], _at);
    if (end == _svg.npos || end > _svg.find('<', _at)) return false;
    _at = end + 1;
    return true;
  }

  std::string_view ReadName() {
    const size_t start = _at;
    _at = std::min(_svg.size(), _svg.find_first_of(" \t\r\n=/<>\"'", _at));
    return _svg.substr(start, _at - start);
  }

  bool Take(std::string_view text) {
    if (!_svg.substr(_at).starts_with(text)) return false;
    _at += text.size();
    return true;
  }

  bool SkipPast(std::string_view text) {
    const size_t found = _svg.find(text, _at);
    if (found == _svg.npos) return Fault(fmt::format("\"{}\" is missing", text));
    _at = found + text.size();
    return true;
  }

  bool Fault(std::string text) {
    _faults.push_back({1 + static_cast<int>(std::ranges::count(_svg.substr(0, _at), '\n')), std::move(text)});
    return false;
  }

  std::string_view _svg;
  size_t _at = 0;
  std::vector<std::string_view> _open;
  bool _hasRoot = false;
  std::vector<DrawingFault> _faults;
};

}  // namespace

std::vector<DrawingFault> FindDrawingFaults(std::string_view svg) { return SvgReader(svg).Run(); }

}  // namespace engine
