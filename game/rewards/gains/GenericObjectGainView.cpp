/*
 * Plays a full-screen reveal as a chain of timed routines. BannerIn brings up the picture, glow
 * and banners, BannerOut takes the banners away and calls the finish callback, and between them
 * the picture either just shrinks or flies into its place among the pieces. Most steps start
 * tweens without awaiting them and then wait for a sum of the same duration fields, so a changed
 * duration has to keep tweens and waits in step. Picture, texts and step events are to be set
 * before a reveal starts, as BannerIn resets only poses, scales and visibility.
 */
#include "game/rewards/gains/GenericObjectGainView.h"

#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/presentation/widgets/LektExtenstions.h"
#include "game/rewards/gains/IObjectProgressionView.h"

namespace gearlock {

namespace {

const Vector3 kGone{0, 0, 1}, kWhole{1, 1, 1}, kGlowSize{1.5f, 1.5f, 1};
constexpr float kFlashSeconds = 0.2f, kLeapHeight = 300;
constexpr Color kBackdrop{0, 0, 0, 0.4f};

// Only x moves, so each rectangle keeps the height it was laid out at.
void PlaceAtX(Rectangle& rectangle, float x) { rectangle.SetAnchoredPosition({x, rectangle.AnchoredPosition().y}); }

void SetBannerText(const Ref<Label>& label, const std::string& text) {
  LektExtenstions::DuplicatedSetText(label, text);
  LektExtenstions::DuplicatedSetEnable(label, !text.empty());
}

}  // namespace

DESCRIBE(GenericObjectGainView) {
  FIELDS(_centerAtlas, _bottomAtlas, _objectProgressionViewObject, _tankPartBG, _topBanner, _bottomBanner, _topPartText,
         _bottomPartText, _partGainGlow, _partGainGlowStipe, _partCompleteContainer);
  FIELDS(_tankPartShowAnimationTime, _tankPartShowAnimationFollowupTime, _tankPartShowToCombineDelay,
         _tankPartCombineAnimationTime, _newTankGetAnimationTime, _newTankGetFollowupTime, bannerStartingOffset);
  FIELDS(_newTankAnticipationParticle, _newTankBlastParticle, _getTankVFXParent);
  REQUIRED(_centerAtlas, _bottomAtlas, _tankPartBG, _topBanner, _bottomBanner, _topPartText, _bottomPartText,
           _partGainGlow, _partGainGlowStipe, _partCompleteContainer);
  OPERATIONS(Hide);
}

void GenericObjectGainView::PostAwake() { _bottomAtlas->SetActive(false); }

Ref<IObjectProgressionView> GenericObjectGainView::Progression() const {
  return _objectProgressionViewObject ? _objectProgressionViewObject->Find<IObjectProgressionView>() : nullptr;
}

Ref<Image> GenericObjectGainView::CenterImage() const { return _centerAtlas->GetImage(); }

// The top banner waits on the positive side and the bottom one on the negative side, so they slide
// in from opposite edges. Sprites and texts stay untouched, because BannerIn calls this after the
// caller has set them.
void GenericObjectGainView::Hide() {
  PlaceAtX(*_topBanner, bannerStartingOffset);
  PlaceAtX(*_bottomBanner, -bannerStartingOffset);
  // FlyIntoPlace leaves the picture at the place of its piece, so it has to return to the middle.
  CenterImage()->GetRectangle().SetAnchoredPosition({});
  for (const Ref<Image>& image : {CenterImage(), _partGainGlow, _partGainGlowStipe})
    image->GetObject().SetLocalScale(kGone);
  _tankPartBG->SetColor(Color::Clear());
  if (_objectProgressionViewObject) {
    _objectProgressionViewObject->SetActive(false);
    _objectProgressionViewObject->SetLocalScale(kGone);
  }
  _partCompleteContainer->SetActive(false);
  // BannerOut shrinks the container to nothing, so its scale is restored while it is inactive.
  _partCompleteContainer->SetLocalScale(kWhole);
}

void GenericObjectGainView::SetCenterImage(const std::string& spriteName, const std::string& atlasName) {
  if (!atlasName.empty()) _centerAtlas->ChangeAtlas(atlasName);
  _centerAtlas->ChangeSprite(spriteName);
  _centerAtlas->SetActive(true);
}

void GenericObjectGainView::SetUpperText(const std::string& text) { SetBannerText(_topPartText, text); }
void GenericObjectGainView::SetBottomText(const std::string& text) { SetBannerText(_bottomPartText, text); }

// Image and bottom label exclude each other. This overrides what SetBottomText chose for the
// label, so the later of the two calls decides whether it shows.
void GenericObjectGainView::SetBottomImage(const std::string& atlasName, const std::string& spriteName) {
  _bottomAtlas->ChangeAtlas(atlasName);
  _bottomAtlas->ChangeSprite(spriteName);
  _bottomAtlas->SetActive(!spriteName.empty());
  LektExtenstions::DuplicatedSetEnable(_bottomPartText, spriteName.empty());
}

void GenericObjectGainView::ShowGainAnimation(Color glowColor, Callback<void()> onFinished) {
  StartRoutine(ShowGainCorout(glowColor, onFinished));
}

void GenericObjectGainView::ShowPartGainAnimation(int partId, std::string bannerTextOnComplete, Color glowColor,
                                                  DelegateBool checkCompleteFunction, Callback<void()> onFinished) {
  StartRoutine(ShowPartGainCorout(partId, bannerTextOnComplete, glowColor, checkCompleteFunction, onFinished));
}

// With the default durations this takes 1.5 s for BannerIn, 0.35 s for the shrinking, 1 s of rest
// and 0.8 s for BannerOut, 3.65 s in all before onFinished is called.
Routine GenericObjectGainView::ShowGainCorout(Color glowColor, Callback<void()> onFinished) {
  co_await BannerIn(glowColor);
  co_await ShrinkPicture();
  OnPictureGone();
  co_await Seconds(_tankPartShowToCombineDelay);
  co_await BannerOut(onFinished);
}

// The text is taken by value because the routine outlives the call that started it, and a
// reference could dangle after the first wait.
Routine GenericObjectGainView::ShowPartGainCorout(int partId, std::string bannerTextOnComplete, Color glowColor,
                                                  DelegateBool isComplete, Callback<void()> onFinished) {
  co_await BannerIn(glowColor);
  // Not awaited, so that the picture shrinks while it flies; both take
  // _tankPartCombineAnimationTime.
  ShrinkPicture();
  FlyIntoPlace(partId);
  co_await Seconds(_tankPartCombineAnimationTime + _tankPartShowToCombineDelay);
  // Asked only after the piece has landed and rested, so the answer is the one that holds at that
  // moment.
  if (isComplete()) co_await CompleteWhole(bannerTextOnComplete);
  co_await BannerOut(onFinished);
}

Routine GenericObjectGainView::BannerIn(Color glowColor) {
  Hide();
  RaiseIfSet(_steps.start);
  _centerAtlas->SetActive(true);
  Tween::Color(_tankPartBG, kBackdrop, _tankPartShowAnimationTime).SetEase(Ease::OutSine);
  Tween::Scale(_centerAtlas, kWhole, _tankPartShowAnimationTime)
      .SetFrom(Vector3(0.3f, 0.3f, 1))
      .SetEase(Ease::OutBack)
      .OnEnd({this, [this, glowColor] { Shine(glowColor); }});
  // The wait counts from the start of the tweens above: by default 0.3 s for the picture to grow,
  // 0.2 s for Shine and 1 s to look at it.
  co_await Seconds(_tankPartShowAnimationTime + _tankPartShowAnimationFollowupTime + _tankPartShowToCombineDelay);
}

void GenericObjectGainView::Shine(Color glowColor) {
  const float seconds = _tankPartShowAnimationFollowupTime;
  SceneObject& stripe = _partGainGlowStipe->GetObject();
  // Ends a rotation left from an earlier reveal. It has to come before the new tweens on the
  // stripe, which it would end as well.
  Tween::KillAllOf(&stripe);
  stripe.SetLocalEulerAngles({});
  // Each loop goes on from where the last one ended, 120 degrees a second, so the stripe makes a
  // full turn every 3 s without jumping back. It runs until BannerOut kills it.
  Tween::LocalRotation(&stripe, {0, 0, 120}, 1, Turn::Full)
      .SetEase(Ease::Linear)
      .SetLoops(Tween::Endless, Loop::Incremental);
  Tween::Scale(&stripe, kWhole, seconds).SetFrom(kGone).SetEase(Ease::OutExpo);
  _partGainGlow->SetColor(glowColor);
  Tween::Scale(_partGainGlow, kGlowSize, seconds).SetEase(Ease::OutBack);
  PieceMotion::Flash(*CenterImage(), seconds);
  for (const Ref<Rectangle>& banner : {_topBanner, _bottomBanner})
    Tween::AnchoredPositionX(banner, 0, seconds).SetEase(Ease::OutExpo);
}

// Returns the picture's own tween so that a caller can await it. The picture stops at a fifth of
// its size, and OnPictureGone then switches it off.
Tween GenericObjectGainView::ShrinkPicture() {
  RaiseIfSet(_steps.partStart);
  Tween::Scale(_partGainGlowStipe, kGone, _tankPartCombineAnimationTime).SetEase(Ease::InExpo);
  Tween::Scale(_partGainGlow, kGone, _tankPartShowAnimationFollowupTime).SetEase(Ease::InBack);
  return Tween::Scale(_centerAtlas, {0.2f, 0.2f, 1}, _tankPartCombineAnimationTime).SetEase(Ease::InExpo);
}

void GenericObjectGainView::FlyIntoPlace(int partId) {
  const float seconds = _tankPartCombineAnimationTime;
  const Ref<IObjectProgressionView> pieces = Progression();
  const Ref<SceneObject> row = pieces->GetViewGameObject();
  row->SetActive(true);
  // The slot stays empty during the flight; GetPartAnimation is called for it on landing.
  pieces->SetPartAsGained(partId, false);

  // The place is measured at the size that the row is about to have.
  row->SetLocalScale(kWhole);
  Rectangle::Of(*row)->LayOutNow();
  const Ref<Rectangle> slot = pieces->GetPartAbsorbtionRect(partId);
  // The slot's position is brought into the space of the picture's parent, in which the picture
  // moves. A piece without a slot flies to the row itself.
  const Vector3 place =
      _centerAtlas->GetObject().Parent()->InverseTransformPoint(slot ? slot->Position() : row->Position());
  // Starts only after the measuring, since a row scaled to nothing would draw its slots together
  // into one point.
  Tween::Scale(row, kWhole, seconds / 2).SetFrom(kGone);

  const Ref<Rectangle> picture = &CenterImage()->GetRectangle();
  Tween::AnchoredPositionX(picture, place.x, seconds).SetEase(Ease::Linear);
  // Steady x with y rising and then falling makes an arc. By default y climbs to 300 in 0.175 s
  // and drops to the slot in another 0.175 s, which together match the 0.35 s of x.
  Sequence::New()
      .Append(Tween::AnchoredPositionY(picture, kLeapHeight, seconds / 2).SetEase(Ease::OutQuad))
      .Append(Tween::AnchoredPositionY(picture, place.y, seconds / 2).SetEase(Ease::InQuad))
      .SetTarget(this)
      .OnEnd({this, [this, partId] {
                // Picture and slot change over in the same callback, so the piece seems to turn
                // into its slot.
                OnPictureGone();
                Progression()->GetPartAnimation(partId, kFlashSeconds);
              }});
}

void GenericObjectGainView::OnPictureGone() {
  RaiseIfSet(_steps.partIn);
  _centerAtlas->SetActive(false);
  FlashBackdrop(kFlashSeconds);
}

// Sends the old texts out while the pieces blaze, then swaps the row for the whole. Awaiting the
// last tween is enough, as the others here have the same length.
Routine GenericObjectGainView::CompleteWhole(std::string bannerText) {
  const float seconds = _newTankGetAnimationTime;
  RaiseIfSet(_steps.completeStart);
  const Ref<SceneObject> anticipation = SpawnEffect(_newTankAnticipationParticle);
  Progression()->CompletePartAnimation(seconds);
  Tween::Scale(_partGainGlow, kGlowSize, seconds).SetFrom(kGone).SetEase(Ease::OutBack);
  Tween::Scale(_partGainGlowStipe, kWhole, seconds).SetEase(Ease::OutExpo);
  Tween::AnchoredPositionX(&_topPartText->GetRectangle(), -bannerStartingOffset, seconds).SetEase(Ease::InExpo);
  co_await Tween::AnchoredPositionX(&_bottomPartText->GetRectangle(), bannerStartingOffset, seconds)
      .SetEase(Ease::InExpo);

  if (anticipation) Destroy(anticipation);
  const Ref<SceneObject> blast = SpawnEffect(_newTankBlastParticle);
  ShowWhole(bannerText);
  co_await Seconds(_newTankGetFollowupTime + _tankPartShowToCombineDelay);
  if (blast) Destroy(blast);
}

// Called while both labels are off to the sides, so the new upper text replaces the old one
// unseen. The labels are moved to the opposite sides first and so seem to travel on in the same
// direction.
void GenericObjectGainView::ShowWhole(const std::string& bannerText) {
  RaiseIfSet(_steps.completeIn);
  _partCompleteContainer->SetActive(true);
  _partCompleteContainer->SetLocalScale(kWhole);
  FlashBackdrop(_newTankGetFollowupTime);
  _objectProgressionViewObject->SetActive(false);
  SetUpperText(bannerText);
  PlaceAtX(_topPartText->GetRectangle(), bannerStartingOffset);
  PlaceAtX(_bottomPartText->GetRectangle(), -bannerStartingOffset);
  for (const Ref<Label>& text : {_topPartText, _bottomPartText})
    Tween::AnchoredPositionX(&text->GetRectangle(), 0, _newTankGetFollowupTime).SetEase(Ease::OutExpo);
}

// The banners leave by the sides opposite to where they came in: the top one goes from 2100
// through 0 to -2100 by default.
Routine GenericObjectGainView::BannerOut(Callback<void()> onFinished) {
  const float seconds = _tankPartShowAnimationTime;
  RaiseIfSet(_steps.end);
  Tween::Scale(_partCompleteContainer, kGone, seconds).SetEase(Ease::InBack);
  Tween::AnchoredPositionX(_topBanner, -bannerStartingOffset, seconds).SetEase(Ease::InExpo);
  Tween::AnchoredPositionX(_bottomBanner, bannerStartingOffset, seconds).SetEase(Ease::InExpo);
  Tween::Scale(_partGainGlow, kGone, seconds);
  Tween::Scale(_partGainGlowStipe, kGone, seconds);
  Tween::Color(_tankPartBG, Color::Clear(), seconds).SetEase(Ease::InExpo);  // it stays as long as the banners
  if (_objectProgressionViewObject) Tween::Scale(_objectProgressionViewObject, kGone, seconds);
  co_await Seconds(seconds + 0.5f);
  Tween::KillAllOf(&_partGainGlowStipe->GetObject());
  _bottomAtlas->SetActive(false);
  // Comes last, because a caller may prepare the next reveal here, and hiding the bottom image
  // afterwards would undo that.
  onFinished();
}

void GenericObjectGainView::FlashBackdrop(float seconds) {
  Tween::Color(_tankPartBG, kBackdrop, seconds).SetFrom(Color::White()).SetEase(Ease::OutSine);
}

// Gives null when the effect or its parent is not set. The caller owns the copy and has to destroy
// it.
Ref<SceneObject> GenericObjectGainView::SpawnEffect(const Ref<SceneObject>& effect) const {
  return effect && _getTankVFXParent ? Copy(effect, {.parent = _getTankVFXParent}) : nullptr;
}

}  // namespace gearlock
