#include "frontend/partners/Stories.h"

#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Tween.h"
#include "engine/Wait.h"
#include "foundation/Logger/Log.h"
#include "frontend/dots/Rows.h"
#include "frontend/kit/Screen.h"
#include "frontend/movies/MovieWindows.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/system/Vista.h"
#include "frontend/widgets/ActorView.h"

namespace {

struct StoryMessage {
  Ptr<IES::IESClass> Partner;
};

struct UIElement_FellowStoryBoardView final : UIElement, Hears<StoryMessage> {
  Use<Label> UILabel_FellowStory, UILabel_FellowName, UILabel_CVName;
  Use<engine::Texture> Texture_FellowBackGround;
  Use<GameObject> obj_CvInfo;
  Use<engine::FigureView> ModelView;
  Use<engine::ScrollView> ScrollView_Story;
  FIELDS(UILabel_FellowStory, UILabel_FellowName, UILabel_CVName, Texture_FellowBackGround, obj_CvInfo, ModelView, ScrollView_Story)

  void On(const StoryMessage& message) override { partner_ = message.Partner; }
  void OnShown() override {
    if (!partner_) return;
    SetLabelText(UILabel_FellowName, IES::GetName(*partner_));
    const Str voice = partner_->GetStringOrDefault("VoiceActor");
    SetLabelText(UILabel_CVName, Format("CV. {0}", voice));
    SetActive(obj_CvInfo, !voice.empty());
    const auto story = Dots::RowOf("FellowStory", partner_->GetStringOrDefault("Story"));
    SetLabelText(UILabel_FellowStory, story ? story->GetStringOrDefault("Story") : "");
    const Str picture = story ? story->GetStringOrDefault("TexturePath") : "";
    SetActive(Texture_FellowBackGround, !picture.empty());
    if (!picture.empty()) ShowPage(*Texture_FellowBackGround, picture);
    ShowActor(ModelView, *this, *partner_);
    ScrollView_Story->ToStart();
  }

 private:
  Ptr<IES::IESClass> partner_;
};
SCREEN(UIElement_FellowStoryBoardView, "FellowStoryBoard");

class UIElement_PartnerVideoPopup final : public SystemPopup {
 public:
  static constexpr Place kPlace{.Name = "PartnerVideoPopup", .Depth = 2320, .OnBack = Back::Blocked};
  Use<engine::Tween> Tw_Left, Tw_Right;
  FIELDS(Tw_Left, Tw_Right)

  void Play(const Str& video) {
    Show();
    StartRoutine(Run(this, video));
  }

 private:
  using Wait = engine::Wait;
  static Routine<Wait> Run(engine::Live<UIElement_PartnerVideoPopup> popup, Str video) {
    popup->Tw_Left->Reset(), popup->Tw_Right->Reset();
    popup->MoveCurtains(true);
    auto wait = Wait::Seconds(popup->Tw_Left->Seconds + 1.2f);
    co_yield wait;
    const auto pauseMusic = [](bool isPaused) { return [isPaused] { SOUND::PausePelbrinMusicGroup(0, isPaused); }; };
    PlayVideo(video, pauseMusic(true), pauseMusic(false));
    wait = Wait::Seconds(0.3f);
    co_yield wait;
    if (!popup) co_return;
    popup->MoveCurtains(false);
    wait = Wait::Seconds(popup->Tw_Left->Seconds);
    co_yield wait;
    if (popup) popup->Close();
  }
  void MoveCurtains(bool areClosing) { Tw_Left->Play(areClosing), Tw_Right->Play(areClosing); }
};

}  // namespace

void OpenStoryBoard(Ptr<IES::IESClass> partner) { Open("FellowStoryBoard", StoryMessage{partner}, {.HidesPrevious = false}); }

void ShowStoryVideo(const Str& video) {
  if (video.empty()) return Logger::Log::Error("UIElement_PartnerVideo", "VideoName Is Wrong!");
  Popup<UIElement_PartnerVideoPopup>().Play(video);
}
