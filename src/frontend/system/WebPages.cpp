// Pages of help and news: on phones in a view of the publisher's, elsewhere in the browser; or a few pictures to turn.
#include <cmath>

#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "engine/Device/Device.h"
#include "engine/Device/Screen.h"
#include "engine/Log.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/publisher/Sdk.h"
#include "frontend/publisher/WebView.h"
#include "frontend/shell/ProjectEnvironments.h"
#include "frontend/system/Vista.h"

namespace {

struct UIElement_WebViewPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "WebViewPopup", .Depth = 50002};
  Use<engine::Texture> texture;
  Use<GameObject> leftArrow, rightArrow, Exit;
  FIELDS(texture, leftArrow, rightArrow, Exit)

  void Open(const Str& folder, const Seq<Str>& pictures) {
    SetActive(texture, true);
    folder_ = folder;
    pictures_ = pictures;
    Turn(0);
    Show();
  }
  // In the publisher's view, which lies over the middle of the picture.
  void OpenPage(const Str& address, const Seq<Str>& links) {
    constexpr float kShape = 1.771875f, kShare = .88f;  // width by height; of the side that is short of room
    const engine::Vector2 all = engine::Screen::Size();
    const float height = all.x / all.y > kShape ? kShare * all.y : kShare * all.x / kShape;
    for (const auto* part : {&leftArrow, &rightArrow}) SetActive(*part, false);
    SetActive(texture, false);
    const engine::Vector2 window = engine::Root::Window().GetComponent<engine::Root>()->Size();
    Exit->LocalPosition = {window.x / 2 - 50, window.y * .4f, 0};
    Show();
    const auto margin = [](float whole, float part) { return static_cast<int32_t>(std::lrint((whole - part) / 2)); };
    ShowInAppWebView(margin(all.x, height * kShape), margin(all.y, height), address, links);
  }
  void OnClick_Next() { Turn(index_ + 1); }
  void OnClick_Prev() { Turn(index_ - 1); }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Next, OnClick_Prev, OnClick_Close)

 private:
  void OnHidden() override { CloseInAppWebView(); }
  void Turn(size_t index) {
    if (index >= pictures_.size()) return;
    index_ = index;
    ShowPage(*texture, Format("{0}{1}", folder_, pictures_[index]));
    SetActive(leftArrow, index > 0);
    SetActive(rightArrow, index + 1 < pictures_.size());
  }

  Str folder_;
  Seq<Str> pictures_{empty};
  size_t index_ = 0;
};

}  // namespace

bool HasWebView(const Str& page) {
  const auto row = IES::IESTableManager::TryGetClass("WebViewUrls", page);
  return row && (!row->GetStringOrDefault(ProjectEnvironments::WebViewUrlPropName).empty() || !GetStringArray(*row, "IconBundle").empty());
}
void WebViewPopup(const Str& page) {
  if (page.empty()) return;
  const auto row = FindRow("WebViewUrls", page);
  if (!row) return;
  if (const Str address = row->GetStringOrDefault(ProjectEnvironments::WebViewUrlPropName); !address.empty()) {
    if (IsPhone()) return Popup<UIElement_WebViewPopup>().OpenPage(address, GetStringArray(*row, "AddWebLinkURL"));
    if (!engine::Device::OpenAddress(address)) engine::Log::Warning(Format("No page can be shown: {0}", address));
    return;
  }
  const Seq<Str> pictures = GetStringArray(*row, "IconBundle");
  if (!pictures.empty()) Popup<UIElement_WebViewPopup>().Open(row->GetStringOrDefault("TexturePath"), pictures);
}
