/*
 * Measures the texts that the game shows and keeps what is wrong with them as lines of text. Read
 * lists the texts twice with one frame between: words are checked in the whole second list, place
 * and size only where nothing moved. Then it puts longer texts of the same family into those
 * labels, checks them likewise and restores the old text. The checks end in Note, whose map lasts
 * from one Read to the next, and Faults joins its lines. A current Game and RenderSystem are
 * needed.
 */
#include "tests/support/Proofreader.h"

#include <regex>

#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/scene/Game.h"
#include "engine/ui/Canvas.h"
#include "game/battle/hud/UIPlayerOnboardingView.h"
#include "game/gameplay/grab/InteractionNotification.h"
#include "game/presentation/text/GameTextManager.h"
#include "tests/support/InSight.h"

namespace gearlock {

namespace {

constexpr float kCapitalHeight = 0.72f;  // share of the font's size
constexpr float kLeeway = 0.25f;         // the same: a line has so much air above and below its letters
// Bytes, not letters, since std::string counts those. Several texts of a family are tried because
// the one with the most bytes need not be the widest.
constexpr size_t kSentenceLength = 24, kLongestTried = 4;

/// Ids whose texts take turns in one label.
constexpr const char* kFamilies[] = {"[^-]+-name",
                                     "(?!Modifier_)[^-]+-desc",
                                     "Modifier_.*-desc",
                                     "projectile-.*-description",
                                     "projectile-(?!.*-description).*",
                                     "mission-.*-title",
                                     "mission-.*-desc",
                                     "mission-.*-boss",
                                     "quest-.*-desc",
                                     "tank-.*-name",
                                     "tank-.*-desc",
                                     "hint-.*",
                                     "raid-hint-.*",
                                     "save-notice-.*",
                                     "main-menu-.*",
                                     "engine-.*-desc",
                                     "tutorial-(?!skip|previous|next|end).*",
                                     "multiplayer_ui_(noRoom|otherV|connection|roomNot|appNot).*"};

/// The texts of each family in the present language, the longest first.
const std::vector<std::vector<std::string>>& Families() {
  // Built once for each language. A std::map does not move its values, so the returned reference
  // stays valid when another language is added.
  static std::map<std::string, std::vector<std::vector<std::string>>> byLanguage;
  auto& families = byLanguage[GameTextManager::currentLanguage];
  if (!families.empty()) return families;
  for (const char* pattern : kFamilies) {
    const std::regex ids(pattern);
    std::vector<std::string>& texts = families.emplace_back();
    // The pattern must match the whole id. Texts with a {0} are left out: tried without their
    // value, they would be noted as unfinished.
    for (const auto& [id, english] : GameTextManager::defaultDictionary())
      if (id != "language-name" && english.find("{0}") == english.npos && std::regex_match(id, ids))
        texts.push_back(GameTextManager::GetText(id));
    std::ranges::stable_sort(texts, std::greater(), [](const std::string& text) { return PlainText(text).size(); });
  }
  return families;
}

// Only runs of four or more small ASCII letters count, so "Press Start" gives "ress" and "tart". A
// text in Cyrillic or Chinese letters gives none, and IsForeign then lets it pass.
std::vector<std::string> WordsOf(const std::string& text) {
  static const std::regex word("[a-z]{4,}");
  return {std::sregex_token_iterator(text.begin(), text.end(), word), std::sregex_token_iterator()};
}

/// It has words, and none of them is in the file of the present language: the code has written them itself.
bool IsForeign(const std::string& text) {
  static std::map<std::string, std::string> files;
  std::string& file = files[GameTextManager::currentLanguage];
  if (file.empty())
    for (const auto& [id, translated] : GameTextManager::textDatabase()) file += translated + "\n";
  const std::vector<std::string> words = WordsOf(text);
  const bool isAListOfNames = text.find("·") != text.npos;
  // One word found anywhere in the file clears the text, even as part of a longer word. An empty
  // file accuses nothing.
  return !file.empty() && !words.empty() && !isAListOfNames &&
         std::ranges::none_of(words, [&](const std::string& word) { return file.find(word) != file.npos; });
}

/// What a label keeps to itself and its painter.
struct Insight : TextBody {
  // A derived type may name protected members of its base, and the pointer it gets is still one to
  // a member of TextBody. So it can be applied to a label that is no Insight.
  static const TextLayout& LayoutOf(const TextBody& text) { return (text.*&Insight::Layout)(); }
  static TextStyle StyleOf(const TextBody& text) { return (text.*&Insight::Style)(); }
};

Rect Between(const Vector2& a, const Vector2& b) { return Rect::MinMax(Min(a, b), Max(a, b)); }
Rect Grown(const Rect& area, float by) {
  return Rect::MinMax(area.Min() - Vector2(by, by), area.Max() + Vector2(by, by));
}
bool Holds(const Rect& outer, const Rect& inner) { return outer.Contains(inner.Min()) && outer.Contains(inner.Max()); }
Rect ScreenArea() { return {{}, RenderSystem::Current().ScreenSize()}; }

Rect OnScreen(const Rectangle& rectangle, const Rect& local) {
  return Between(rectangle.LocalToScreen(local.Min()), rectangle.LocalToScreen(local.Max()));
}

}  // namespace

/// A text that the player can see.
struct Proofreader::Sight {
  Ref<SceneObject> object;
  TextBody* text;
  Rect area;  // of its lines, in pixels
  bool isInWorld = false;

  float PixelsPerUnit() const { return area.height / Insight::LayoutOf(*text).bounds.height; }
  float FontPixels() const { return Insight::LayoutOf(*text).fontSize * PixelsPerUnit(); }
  // At 24 pixels each side moves in by 6, so lines that share only the air around their letters do
  // not count as overlapping.
  Rect Letters() const { return Grown(area, -kLeeway * FontPixels()); }
  bool StaysClearOf(const Sight& other) const { return !MovesAbout() && !other.MovesAbout(); }
  /// With the heroes, who may meet and stand at the edge.
  bool MovesAbout() const { return isInWorld || object->FindAbove<UIPlayerOnboardingView>(); }
};

std::vector<Proofreader::Sight> Proofreader::SeeTexts() {
  std::vector<Sight> sights;
  for (const Ref<WorldLabel>& label : SceneManager::FindAll<WorldLabel>()) {
    const Camera* camera = CameraOf(label->GetObject());
    if (!camera || !label->IsEnabled() || label->GetColor().a < 0.4f) continue;
    const auto seen = [&](const Vector2& point) {
      const Vector3 pixel = camera->WorldToScreenPoint(label->GetObject().TransformPoint(point));
      return Vector2(pixel.x, pixel.y);
    };
    const Rect area = Between(seen(label->TextBounds().Min()), seen(label->TextBounds().Max()));
    sights.push_back({&label->GetObject(), label.Get(), area, true});
  }
  // The order matters: a graphic that is no label removes the texts collected before it, world
  // labels included, if it covers their centre. Texts that come later in the list stay.
  for (const Ref<Graphic>& graphic : ShownGraphics()) {
    const Rectangle& box = graphic->GetRectangle();
    if (auto* label = dynamic_cast<Label*>(graphic.Get())) {
      const bool isInWorld =
          box.GetCanvas()->Root()->place == CanvasPlace::World || label->FindAbove<InteractionNotification>();
      sights.push_back({&label->GetObject(), label, OnScreen(box, label->TextBounds()), isInWorld});
    } else {
      const Rect cover = OnScreen(box, box.LocalRect());
      std::erase_if(sights, [&](const Sight& sight) { return cover.Contains(sight.area.Center()); });
    }
  }
  std::erase_if(sights, [](const Sight& sight) { return sight.area.height < 1 || !sight.area.Overlaps(ScreenArea()); });
  return sights;
}

void Proofreader::Read(const std::string& screen) {
  const Vector2Int size = RenderSystem::Current().ScreenSize();
  _screen = fmt::format("{}, {}x{}", screen, size.x, size.y);
  const std::vector<Sight> before = SeeTexts();
  Game::Current().Step(1 / 60.0f);

  std::vector<Sight> still;
  // A label counts as still only if the same object had exactly the same area before the step. One
  // that has just appeared is therefore not checked for its place.
  for (const Sight& sight : SeeTexts()) {
    ReadWords(sight);
    if (std::ranges::any_of(before,
                            [&](const Sight& it) { return it.object == sight.object && it.area == sight.area; }))
      still.push_back(sight);
  }
  for (const Sight& sight : still) {
    ReadPlace(sight);
    // Looks only at the texts before this one, so each pair is compared once and noted on the
    // later of the two.
    for (const Sight* other = still.data(); other != &sight; ++other)
      if (sight.StaysClearOf(*other) && sight.Letters().Overlaps(other->Letters()))
        Note(sight, "lies on " + PathOf(*other->object));
  }
  // Comes last, in a loop of its own, because it changes the labels, while the overlaps above are
  // those of the texts really shown.
  for (const Sight& sight : still) TryLongerTexts(sight);
}

void Proofreader::ReadWords(const Sight& sight) {
  static const std::regex unfinished(R"(\{\d|not ?[fF]ound|\[sprite|<-|</?[a-z]+[ =>])");
  const std::string words = PlainText(sight.text->GetText());
  if (std::regex_search(words, unfinished) || (words.find('-') != words.npos && GameTextManager::HasText(words)))
    Note(sight, "is unfinished");
  if (IsForeign(words)) Note(sight, "is not translated");

  const TextLayout& layout = Insight::LayoutOf(*sight.text);
  TextStyle style = Insight::StyleOf(*sight.text);
  // Takes the box out of the style, so that the words below are measured without being wrapped. A
  // width of zero or less sets no limit, and nothing can overflow.
  const Vector2 box = std::exchange(style.box, {});
  if (box.x <= 0) return;
  // With a font size of 20, a box 50 high lets lines of up to 55 pass.
  if (layout.bounds.width > box.x + 1 || (box.y > 0 && layout.bounds.height > box.y + kLeeway * layout.fontSize))
    Note(sight, "overflows",
         fmt::format("{:.0f} x {:.0f} in {:.0f} x {:.0f}", layout.bounds.width, layout.bounds.height, box.x, box.y));

  if (layout.lines < 2) return;
  style.size = layout.fontSize;
  style.smallestSize = 0;
  // A line may break after a hyphen, so "re-roll" is measured as "re-" and "roll". Only a part
  // that is wider than the box by itself must have been cut.
  for (const std::string& word : Split(Replace(Replace(words, "\n", " "), "-", "- "), " "))
    if (LayOutText(word, style).bounds.width > box.x + 1) Note(sight, "cuts a word", word);
}

void Proofreader::ReadPlace(const Sight& sight) {
  if (!sight.MovesAbout() && !sight.object->FindAbove<Mask>() && !Holds(ScreenArea(), sight.Letters()))
    Note(sight, "leaves the screen");

  // Screens and cameras fit 16 : 9 into what there is, so one size stands for all.
  const Vector2 screen = ScreenArea().Size();
  // At 1920 x 1080 a font of 24 pixels gives 24 * 0.72 * 0.667 = 11.5, too small for a sentence
  // but enough for a short label.
  const float height = sight.FontPixels() * kCapitalHeight * std::max(1280 / screen.x, 720 / screen.y);
  const bool isSentence = PlainText(sight.text->GetText()).size() >= kSentenceLength;
  if (height < (isSentence ? kLeastSentenceHeight : kLeastHeight) - 0.05f)
    Note(sight, "is too small", fmt::format("{:.1f} px", height));
}

void Proofreader::TryLongerTexts(const Sight& sight) {
  const std::string own = sight.text->GetText();
  const Ref<Rectangle> box = sight.object->Find<Rectangle>();
  if (!box || sight.isInWorld) return;
  const auto show = [&](const std::string& text) {
    sight.text->SetText(text);
    box->GetCanvas()->Root()->Find<Rectangle>()->LayOutNow();
  };
  for (const std::vector<std::string>& family : Families()) {
    // The search comes first: it keeps family[0] from being read in an empty family, and marks a
    // label as tried only when it shows one of these texts. Later calls of Read then skip the
    // pair.
    if (std::ranges::find(family, own) == family.end() || !_tried.insert(PathOf(*sight.object) + family[0]).second)
      continue;
    for (size_t i = 0; i < std::min(kLongestTried, family.size()); ++i) {
      show(family[i]);
      const Sight tried{sight.object, sight.text, OnScreen(*box, sight.text->TextBounds())};
      ReadWords(tried);
      ReadPlace(tried);
    }
    show(own);
  }
}

void Proofreader::Note(const Sight& sight, const std::string& fault, const std::string& detail) {
  const std::string what = PathOf(*sight.object) + " " + fault;
  // The first sighting wins, as try_emplace leaves an existing entry alone. The detail is not part
  // of the key, so a label that cuts three words gets one line, with the first of them.
  _faults.try_emplace(
      what, fmt::format("{} {} ({}): \"{}\"\n", what, detail, _screen, Replace(sight.text->GetText(), "\n", " ")));
}

std::string Proofreader::Faults() const {
  std::string lines;
  for (const auto& [what, line] : _faults) lines += line;
  return lines;
}

}  // namespace gearlock
