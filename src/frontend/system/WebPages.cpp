// Pages of help and news: on phones in a view of the publisher's, elsewhere in the browser; or a few pictures to turn.
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Device/Device.h"
#include "engine/Log.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/publisher/WebView.h"
#include "frontend/shell/ProjectEnvironments.h"
#include "frontend/system/Vista.h"

namespace {

struct UIElement_WebViewPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "WebViewPopup", .Depth = 2300};
  Use<engine::Texture> texture;
  Use<GameObject> leftArrow, rightArrow;
  FIELDS(texture, leftArrow, rightArrow)

  void Open(const Str& folder, const Seq<Str>& pictures) {
    folder_ = folder;
    pictures_ = pictures;
    Turn(0);
    Show();
  }
  void OnClick_Next() { Turn(index_ + 1); }
  void OnClick_Prev() { Turn(index_ - 1); }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Next, OnClick_Prev, OnClick_Close)

 private:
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

bool HasWebView(const Str& page) { return !!IES::IESTableManager::GetClass("WebViewUrls", page); }
void WebViewPopup(const Str& page) {
  if (page.empty()) return;
  const auto row = FindRow("WebViewUrls", page);
  if (!row) return;
  if (const Str address = row->GetStringOrDefault(ProjectEnvironments::WebViewUrlPropName); !address.empty()) {
    if (!engine::Device::OpenAddress(address)) engine::Log::Warning(Format("No page can be shown: {0}", address));
    return;
  }
  const Seq<Str> pictures = GetStringArray(*row, "IconBundle");
  if (!pictures.empty()) Popup<UIElement_WebViewPopup>().Open(row->GetStringOrDefault("TexturePath"), pictures);
}
