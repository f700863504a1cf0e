// Who a family is: its level, guild and heroes. Others can be asked to be friends, or blocked.
#include <cmath>

#include "base/Text.h"
#include "client/Account/BlockList.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Web/ContentsRequests.h"
#include "client/Web/FamilyRequests.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/rules/Times.h"
#include "frontend/social/Friends.h"
#include "rules/PureFormula/Pure.h"
#include "services/WebGameService/StoredFamily.h"

using WebGameService::Contracts::GetOtherFamilyResponse, IES::IESTableManager::GetTable;
using WebGameService::Contracts::Models::Persistency::OtherFamilyLoadInfo;

namespace {

struct Character {
  Str Name;
  int32_t Level = 0, JobId = 0;
  bool IsRepresent = false;
  Func<void()> ShowInfo;
};

struct Slot_FamilyCharacter final : Slot {
  Use<engine::Texture> Texture_JobIcon;
  Use<Label> Label_Name, Label_Level;
  Use<GameObject> Label_Represent;
  FIELDS(Texture_JobIcon, Label_Name, Label_Level, Label_Represent)

  void Set(const Character& character) {
    SetLabelText(Label_Name, character.Name);
    SetLabelText(Label_Level, Str(Format("Lv.{0}", character.Level)));
    SetActive(Label_Represent, character.IsRepresent);
    if (const auto job = IES::IESTableManager::GetClass("Job", character.JobId)) SetItemIcon(*job, Texture_JobIcon);
    show_ = character.ShowInfo;
  }
  void OnClick_ShowCharInfo() { show_(); }
  ACTIONS(OnClick_ShowCharInfo)

 private:
  Func<void()> show_;
};

struct UIElement_PopupFamilyInfo final : SystemPopup {
  static constexpr Place kPlace{.Name = "FamilyPopup"};
  Use<Label> Label_FamilyName, Label_Level, Label_GuildName, Label_Login;
  Use<GameObject> Obj_BlockOn, Obj_BlockOff, Obj_RequestFriend;
  Use<engine::ScrollView> ScrollView;
  Rows<Slot_FamilyCharacter> Grid;
  FIELDS(Label_FamilyName, Label_Level, Label_GuildName, Label_Login, Obj_BlockOn, Obj_BlockOff, Obj_RequestFriend, ScrollView, Grid)

  // It opens once there is something to see.
  void Init(const Str& name) {
    if (IsNullOrWhiteSpace(name)) return Close();
    if (name == client().FamilyData->FamilyName) return ShowOwn();
    Newest(
        loads_, [name] { return kit::Busy([name] { return ClientLib::WebReqOtherFamilyLoad(client(), name); }); },
        [this](const GetOtherFamilyResponse& answer) {
          if (answer.Error == GetOtherFamilyResponse::ErrorCode::Ok && answer.LoadInfo) return ShowOther(*answer.LoadInfo);
          Close();
          Confirm(Text(2161));
        });
  }

  void OnClick_RequestFriend() {
    Ask(Format("{0}\n{1}", name_, Text(1969)), Text(1004),
        [this] { Busy([name = name_] { return ViewModel::FriendRequest(name); }, [this](const Str& text) { Confirm(text); }); });
  }
  void OnClick_Block() {
    Ask(Question{.Message = Format("{0}\n{1}", name_, Text(1964)),
                 .Warning = Text(1965),
                 .Buttons = {{Text(269)}, {Text(311), [this] { Send(ClientLib::WebReqBlock(client(), name_, level_), 1967, "block"); }}},
                 .IsBlocking = true});
  }
  void OnClick_Unblock() {
    Ask(Format("{0}\n{1}", name_, Text(1966)), Text(1218), [this] { Send(ClientLib::WebReqUnblock(client(), name_), 1968, "unblock"); });
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_RequestFriend, OnClick_Block, OnClick_Unblock, OnClick_Close)

 private:
  void OnShown() override {
    Listen(client().OnChangeFamilyBlockList, [this] { DrawBlocked(); });
  }

  void ShowOwn() {
    const auto& family = *client().FamilyData;
    std::vector<Character> characters;
    for (const auto& [slot, each] : family.Chars->All())
      characters.push_back({each->Name, LevelOf(each->Exp), each->JobId,
                            family.RepresentCharacter && each->Name == family.RepresentCharacter->Name, [each] { CharInfoPopup(*each); }});
    Draw(family.FamilyName, family.FamilyLevel, family.Guild.Name, Text(1293), characters);
  }
  void ShowOther(const OtherFamilyLoadInfo& family) {
    std::vector<Character> characters;
    for (const auto& each : family.Chars)
      characters.push_back({each.Name, LevelOf(each.Exp), each.JobInfo ? each.JobInfo->JobId : 0,
                            family.RepresentChar && each.Name == family.RepresentChar->Name, [each] { CharInfoPopup(each); }});
    const int32_t level = PureFormula::Pure::CalcFamilyLevel(GetTable("Exp"), static_cast<double>(family.FamilyPoint));
    Draw(family.Name, level, family.GuildName,
         family.IsConnected ? Text(1293) : ParseToLastLoginTime(std::trunc(family.LastSessionTimeMin)), characters);
  }
  static int32_t LevelOf(int64_t exp) { return PureFormula::Pure::CalcLevel(GetTable("Exp"), exp, "CharExp"); }

  void Draw(const Str& name, int32_t level, const Str& guild, const Str& login, const std::vector<Character>& characters) {
    name_ = name, level_ = level;
    Show();
    SetLabelText(Label_FamilyName, name);
    SetLabelText(Label_Level, Str(Format("Lv.{0}", level)));
    SetLabelText(Label_GuildName, guild);
    SetLabelText(Label_Login, login);
    SetActive(Obj_RequestFriend, !IsOwn());
    DrawBlocked();
    Grid.Fill(characters, &Slot_FamilyCharacter::Set);
    ScrollView->ToStart();
  }
  bool IsOwn() const { return name_ == client().FamilyData->FamilyName; }
  void DrawBlocked() const {
    const bool isBlocked = client().FamilyData->Block->Contain(name_);
    SetActive(Obj_BlockOn, !IsOwn() && isBlocked);
    SetActive(Obj_BlockOff, !IsOwn() && !isBlocked);
  }

  template <class Answer>
  void Send(const Promise<Answer>& request, int32_t text, const char* what) {
    Busy([request] { return request; },
         [this, text, what, name = name_](const Answer& answer) {
           if (answer.Error == Answer::ErrorCode::Ok) return Confirm(Format("{0}\n{1}", name, Text(text)));
           Logger::Log::Error("FamilyPopupViewModel", "{0} - {1}", what, answer.Error);
         });
  }

  Str name_ = "";
  int32_t level_ = 0;
  uint32_t loads_ = 0;
};

}  // namespace

void kit::FamilyPopup(const Str& family) { Popup<UIElement_PopupFamilyInfo>().Init(family); }
