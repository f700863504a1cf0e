// The window over the scene in which clothes are drawn.
#include "base/Text.h"
#include "data/IES/IESClass.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Device/Screen.h"
#include "engine/Ui/Touch.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Text.h"
#include "frontend/movies/VarezazGacha.h"
#include "frontend/sound/SoundManager.h"

using namespace engine;

WINDOW(UIWindow_VarezazGacha, Normal);

namespace {

// A copy of the sample, at that place of the window.
GameObject& Put(const Sample<GameObject>& sample, GameObject& parent, Vector3 place) {
  GameObject& copy = sample.Make(parent);
  copy.LocalPosition = place;
  return copy;
}
// Pictures of clothes differ by the hero's gender.
void ShowPicture(const IES::IESClass& item, Ptr<Texture> texture) {
  const auto path = [&](const char* column) {
    return Replace(item.GetStringOrDefault(column), "{gender}", VarezazGacha::UserGender == 1 ? "m" : "f");
  };
  RequestTexture(path("TexturePath"), path("Icon"), texture);
}

}  // namespace

void UIWindow_VarezazGacha::Awake() {
  DragArea->OnPress.SubscribeForever([this](bool isDown) { Drag(isDown); });
  SetAllVisible(false);
}
bool UIWindow_VarezazGacha::HideCheck() {
  if (listner) listner->OnBackButton();
  return false;
}
void UIWindow_VarezazGacha::SetAllVisible(bool isVisible) {
  SetVisibleLoading(isVisible), SetVisibleDragArrow(isVisible), SetVisibleSkipBtn(isVisible);
  SetVisibleResultBtnGroup(isVisible), SetVisibleDetailView(isVisible);
}
void UIWindow_VarezazGacha::SetVisibleDragArrow(bool isVisible) {
  kit::SetActive(dragArrow, isVisible);
  if (isVisible && dragArrowTweenPosition) dragArrowTweenPosition->Reset();
}

// Heights are shares of the window's.
void UIWindow_VarezazGacha::Drag(bool isDown) {
  isDraging_ = isDown;
  if (!listner) return;
  if (!isDown) return listner->OnDragEnd();
  if (!Touches::All().empty()) listner->OnDragStart(Touches::All().back().Place.y / Screen::InUnits().y);
}
void UIWindow_VarezazGacha::Update() {
  if (isDraging_ && listner && !Touches::All().empty()) listner->OnDrag(Touches::All().back().Place.y / Screen::InUnits().y);
}

void UIWindow_VarezazGacha::ClickSkip() {
  if (listner) listner->OnClickSkip();
}
void UIWindow_VarezazGacha::ClickAgain() {
  SOUND::PlayPelbrinSound("button_l1_7");
  if (listner) listner->OnClickAgain();
}
void UIWindow_VarezazGacha::ClickExit() {
  SOUND::PlayPelbrinSound("button_l1_10");
  if (listner) listner->OnClickExit();
}
void UIWindow_VarezazGacha::ClickItemConfirm() {
  SOUND::PlayPelbrinSound("button_l1_5");
  SetVisibleDetailView(false);
  if (listner) listner->OnClickItemConfirm();
}

void UIWindow_VarezazGacha::CreateItemBtn(int32_t index, Vector3 place) {
  GameObject& copy = Put(itemBtnPreset, *itemRoot, place);
  for (Button* button : copy.GetComponentsBelow<Button>()) {
    button->Object().Name = Format("Ball{0}", index + 1);
    button->OnClick.SubscribeForever([this, index] {
      if (listner) listner->OnClickItem(index);
    });
  }
}
void UIWindow_VarezazGacha::CreateItemIcon(const IES::IESClass& item, Vector3 place) {
  const auto textures = Put(itemIconPreset, *itemRoot, place).GetComponentsBelow<Texture>();
  if (!textures.empty()) ShowPicture(item, textures.front());
}
void UIWindow_VarezazGacha::ShowDetailItem(Gacha::VarezazGrade grade, const IES::IESClass& item) {
  using enum Gacha::VarezazGrade;
  SetVisibleDetailView(true);
  detailRoot->LocalScale = {.6f, .6f, 1};
  Tween::Begin(*detailRoot, Tween::What::Scale, {1, 1, 1}, .2f).Curves = Tween::Curve::EaseOut;
  const size_t frame = grade == S ? 2 : grade == A ? 1 : 0;
  for (size_t i = 0; i < detailPanelByGrade.size(); ++i) kit::SetActive(detailPanelByGrade[i], i == frame);
  kit::SetActive(lightEff, grade == S);
  if (grade == S && lightEff) lightEff->Play();
  SetLabelText(detailItemName, kit::Text(862, IES::GetName(item)));
  ShowPicture(item, detailIcon);
}
void UIWindow_VarezazGacha::Clear() {
  for (const auto& icon : std::vector(itemRoot->Children())) icon->Destroy();
  SetAllVisible(false);
}
