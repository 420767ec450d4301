/*
 * Lets an author scrub through cutscenes: a drop-down picks one from a folder, a slider picks a
 * place among its commands, and CutscenePlayer is told to show that place. Both controls end in
 * Show, which also writes the caption.
 */
#include "engine/ui/DropDown.h"
#include "engine/ui/Slider.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/tools/ToolWidgets.h"

namespace gearlock {

/// For authors: a slider that jumps to any command of any cutscene.
class CutsceneTimelineViewer : public Component {
  ENGINE_CLASS(CutsceneTimelineViewer, Component)

  void OnStart() override {
    _all = AssetStore::LoadFolder<CutsceneData>(_path);
    // An option's index is used as an index into _all, so the names stay in load order and must
    // not be sorted.
    SetOptions(*_cutscenes, NamesOf(_all));
    _cutscenes->onValueChanged += {this, &Self::Choose};
    _position->onValueChanged += {this, &Self::Show};
    if (!_all.IsEmpty()) Choose(0);
  }

  void Choose(int index) {
    // Set silently, so that Show runs below, once the range fits the new cutscene.
    _position->SetValueWithoutNotice(0);
    _position->SetRange(0, static_cast<float>(_all[index]->Commands().Count()));
    Show(0);
  }

  void Show(float position) {
    const Ref<CutsceneData> cutscene = _all[_cutscenes->Value()];
    const int index = RoundToInt(position);
    // The slider counts commands: at 3 the caption names Commands()[2], and at 0 it names none.
    const std::string_view last = index > 0 ? NameOf(cutscene->Commands()[index - 1]->_commandType) : "";
    _caption->SetText(FormatPattern("{0} / {1}  {2}", index, cutscene->Commands().Count(), last));
    CutscenePlayer::instance->UpdateTimelineViewer(cutscene, index, {});
  }

  std::string _path = "Cutscenes";
  Ref<DropDown> _cutscenes;
  Ref<Slider> _position;
  Ref<Label> _caption;

  List<Ref<CutsceneData>> _all;
};

DESCRIBE(CutsceneTimelineViewer) {
  FIELDS(_path, _cutscenes, _position, _caption);
  REQUIRED(_cutscenes, _position, _caption);
}

}  // namespace gearlock
