#include "engine/object/ContentFaults.h"
#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/tools/ToolWidgets.h"
#include "game/tools/review/LocalizationSceneManager.h"
#include "game/tools/review/ScreenStill.h"

namespace gearlock {

namespace {

/// What the pattern's one "*" stands for in the id, if it fits.
std::optional<std::string> Match(std::string_view pattern, std::string_view id) {
  const size_t star = pattern.find('*');
  if (star == pattern.npos) return pattern == id ? std::optional<std::string>("") : std::nullopt;
  if (id.size() < pattern.size() || !id.starts_with(pattern.substr(0, star)) || !id.ends_with(pattern.substr(star + 1)))
    return std::nullopt;
  return std::string(id.substr(star, id.size() - pattern.size() + 1));
}

}  // namespace

/// The labels of a template into which code writes texts.
struct TextPlace {
  Ref<SceneObject> screen;
  Map<std::string, List<std::string>> labels;  // patterns of ids, by the label's path
  ENGINE_STRUCT(TextPlace, screen, labels)

  Ref<Label> LabelAt(const std::string& path) const {
    const Ref<SceneObject> object = screen ? screen->FindChild(path) : nullptr;
    return object ? object->Find<Label>() : nullptr;
  }
};

/// Lists the ids of the language file by screen, and shows each text in a still of its screen.
class LocalizationTextManager : public LocalizationMode {
  ENGINE_CLASS(LocalizationTextManager, LocalizationMode)

  struct Writing {
    Ref<Label> label;  // in a template
    std::string textId;
  };
  /// The text under review first, then those that go with it, such as the description of a name.
  using Sample = List<Writing>;

  static constexpr const char* kNoScreen = "Without a screen";

  void CheckContent(ContentFaults& faults) const override {
    for (const TextPlace& place : _places)
      for (const auto& [path, patterns] : place.labels)
        if (!place.LabelAt(path)) faults.Add("a screen has no label " + path);
  }

  void OnStart() override {
    List<std::string> listed = CollectFixedTexts();
    for (const auto& [id, text] : GameTextManager::defaultDictionary()) {
      const auto fits = [&](const std::string& pattern) { return Match(pattern, id).has_value(); };
      if (listed.Contains(id) || _reviewedElsewhere.Any(fits)) continue;
      if (!CollectWrittenText(id)) Add(kNoScreen, {{_plainLabel->Find<Label>(), id}});
    }
    for (const auto& [screen, samples] : _samples) _screens.Add(screen);
    std::ranges::sort(_screens);
    SetOptions(*_screenList, _screens);
    _screenList->onValueChanged += {this, &Self::ListTexts};
    ListTexts(0);
  }

  /// Those that templates name themselves, each in the first screen that has it. Returns their ids.
  List<std::string> CollectFixedTexts() {
    List<std::string> ids;
    for (const Ref<SceneObject>& screen : _templates)
      for (const Ref<GameTextLektReplacer>& text : screen->FindAllBelow<GameTextLektReplacer>(true))
        if (text->Find<Label>() && !text->textId.empty() && !ids.Contains(text->textId))
          Add(AssetStore::PathOf(*screen), {{text->Find<Label>(), ids.Add(text->textId)}});
    return ids;
  }

  /// The first place that fits has it.
  bool CollectWrittenText(const std::string& id) {
    for (const TextPlace& place : _places)
      for (const auto& [path, patterns] : place.labels)
        for (const std::string& pattern : patterns)
          if (const std::optional<std::string> stem = Match(pattern, id)) {
            Sample sample{{place.LabelAt(path), id}};
            if (!stem->empty()) sample.AddRange(Companions(place, path, *stem));
            Add(AssetStore::PathOf(*place.screen), sample);
            return true;
          }
    return false;
  }

  static Sample Companions(const TextPlace& place, const std::string& takenPath, const std::string& stem) {
    Sample companions;
    for (const auto& [path, patterns] : place.labels)
      for (const std::string& pattern : patterns)
        if (const std::string id = Replace(pattern, "*", stem);
            path != takenPath && id != pattern && GameTextManager::HasText(id))
          companions.Add({place.LabelAt(path), id});
    return companions;
  }

  void Add(const std::string& screen, Sample sample) {
    if (!_samples.Contains(screen)) _samples.Set(screen, {});
    _samples[screen].Add(std::move(sample));
  }

  void ListTexts(int screenIndex) {
    DestroyObjects(_buttons);
    const List<Sample>& samples = _samples[_screens[screenIndex]];
    for (const Sample& sample : samples)
      _buttons.Add(AddButton(buttonTemplate, sample[0].textId, {this, [this, sample] { ShowData(sample); }}));
    ShowData(samples[0]);
  }

  void ShowData(Sample sample) {
    _shown = std::move(sample);
    Refresh();
  }

  void Refresh() {
    if (_shown.IsEmpty()) return;
    for (const Ref<SceneObject>& old : _frame->Children()) DestroyNow(old);
    ScreenStill still(*_shown[0].label, _frame);
    for (const Writing& writing : _shown) still.Write(*writing.label, writing.textId);
    _caption->SetText(_shown[0].textId);
  }

  List<Ref<SceneObject>> _templates;
  List<TextPlace> _places;
  List<std::string> _reviewedElsewhere;  // patterns of ids
  Ref<SceneObject> _plainLabel;          // a template, for the texts that none of those has
  Ref<DropDown> _screenList;
  Ref<Button> buttonTemplate;
  Ref<SceneObject> _frame;
  Ref<Label> _caption;

  Map<std::string, List<Sample>> _samples;  // by screen
  List<std::string> _screens;
  List<Ref<Button>> _buttons;
  Sample _shown;
};

DESCRIBE(LocalizationTextManager) {
  FIELDS(_templates, _places, _reviewedElsewhere, _plainLabel, _screenList, buttonTemplate, _frame, _caption);
  REQUIRED(_plainLabel, _screenList, buttonTemplate, _frame, _caption);
  OPERATIONS(Refresh);
}

}  // namespace gearlock
