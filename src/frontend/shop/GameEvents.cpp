// What goes on in the game at present: pages on the web, and contents of the game.
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "engine/Device/Device.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Tabs.h"
#include "frontend/rules/Times.h"
#include "frontend/system/Vista.h"
#include "frontend/windows/OpenUI.h"

namespace {

struct UIElement_GameEvent final : UIElement {
  Tabs grid;
  Use<Label> label_title, label_time;
  Use<GameObject> btn_EventLock;
  Use<engine::Texture> texture;
  FIELDS(grid, label_title, label_time, btn_EventLock, texture)

  void OnClick_EventPage() {
    if (!event_) return;
    const Str address = event_->GetStringOrDefault("Url");
    if (event_->GetStringOrDefault("EventType") == "Web") {
      engine::Device::OpenAddress(address);
    } else {
      IsLocked() ? Warn(Text(427)) : OpenUI::OpenUIStr(address);
    }
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_EventPage, OnClick_Close)

 private:
  void OnShown() override {
    if (!client().Player) return;
    std::vector<TabInfo> tabs;
    if (IES::IESTableManager::Contains("GameEvent"))
      for (const auto& row : IES::IESTableManager::GetTable("GameEvent")->Rows()) tabs.push_back({row->ClassName(), IES::GetName(*row)});
    grid.Fill(tabs, IfAlive([this](const Str& tab) { Choose(tab); }));
    if (!tabs.empty()) grid.Choose(tabs.front().Key);
  }

  void Choose(const Str& name) {
    event_ = FindRow("GameEvent", name);
    SetLabelText(label_title, IES::GetName(*event_));
    SetLabelText(label_time, Format("{0} ~ {1}", Date("OpenDateTime"), Date("CloseDateTime")));
    ShowPage(*texture, event_->GetStringOrDefault("TexturePath"));
    SetActive(btn_EventLock, IsLocked());
  }
  // Empty for one that can't be read.
  Str Date(const char* column) const {
    try {
      return GetDateAndTimeString(Util::StringParserNew::ToDateTime(event_->GetStringOrDefault(column)));
    } catch (const std::exception&) {
      return "";
    }
  }
  bool IsLocked() const {
    const auto content = IES::IESTableManager::TryGetClass("ContentManager", event_->GetStringOrDefault("UnlockKey"));
    const Str property = content ? content->GetStringOrDefault("UnlockProperty") : Str("");
    return !property.empty() && client().FamilyData->GetOrDefault(property, 0) == 0;
  }

  Ptr<IES::IESClass> event_;
};
HOST_WINDOW(UIWindow_GameEvent, Normal);
SCREEN(UIElement_GameEvent, "GameEvent", "UIWindow_GameEvent");

}  // namespace
