// Founding a guild, and its settings: both choose how it looks and which families it takes.
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "frontend/assets/Icons.h"
#include "frontend/guild/GuildLook.h"
#include "frontend/guild/GuildScreen.h"
#include "frontend/kit/Client.h"
#include "frontend/rules/Names.h"

namespace {

constexpr int32_t kCost = 1000, kShortestName = 4, kLongestName = 16, kLongestNotice = 120;

struct UISlot_GuildEmblem final : Follows<Slot, ViewModel::GuildEmblemViewModel> {
  Use<engine::Texture> Texture_Emblem;
  Use<GameObject> Sprite_Select;
  FIELDS(Texture_Emblem, Sprite_Select)

  CHANGES {
    SetIcon(Texture_Emblem, GetGuildEmblem(vm->Index));
    SHOW(Enable, Sprite_Select);
  }
  void OnClick_Select() { vm->Click(); }
  ACTIONS(OnClick_Select)
};

template <class Model>
struct LookScreen : GuildScreen<Model> {
  Use<Input> Input_Notice;
  Use<Label> Label_NoticeCount;
  Use<engine::Toggle> Toggle_PublicRecruit, Toggle_AutoJoin;
  Rows<UISlot_GuildEmblem> Grid_Emblem;
  Rows<FilterSlotView> Grid_Tags;
  FIELDS(Input_Notice, Label_NoticeCount, Toggle_PublicRecruit, Toggle_AutoJoin, Grid_Emblem, Grid_Tags)

  using GuildScreen<Model>::GuildScreen;

 protected:
  void ShowLook() {
    this->vm->Init();
    Grid_Emblem.Fill(this->vm->Emblems);
    Grid_Tags.Fill(this->vm->Tags);
    Toggle_PublicRecruit->Value = this->vm->PublicRecruit;
    Toggle_AutoJoin->Value = this->vm->AutoJoin;
    Input_Notice->Value = this->vm->Notice;
    Count(Input_Notice, Label_NoticeCount, kLongestNotice);
  }
  void TakeLook() {
    this->vm->PublicRecruit = Toggle_PublicRecruit->Value;
    this->vm->AutoJoin = Toggle_AutoJoin->Value;
    this->vm->Notice = Input_Notice->Value;
  }
  // "12/120", also while the player writes.
  void Count(const Use<Input>& input, const Use<Label>& label, int32_t most) {
    const auto draw = [&input, &label, most] { SetLabelText(label, Str(Format("{0}/{1}", GetTextLength(input->Value), most))); };
    draw();
    this->Listen(input->OnChange, draw);
  }
};

}  // namespace

struct UIElement_GuildCreate final : LookScreen<ViewModel::GuildCreateViewModel> {
  Use<Input> Input_Name;
  Use<Label> Label_NameCount, Label_Cost;
  Use<Button> Btn_GuildCreate;
  Use<Sprite> Sprite_Create{"Btn_GuildCreate"};
  FIELDS_OF(LookScreen, Input_Name, Label_NameCount, Label_Cost, Btn_GuildCreate, Sprite_Create)

  UIElement_GuildCreate() : LookScreen(EGuildElement::Create) {}

  void OnClick_GuildCreate() {
    const Str& name = Input_Name->Value;
    const int32_t length = GetTextLength(name);
    if (name.empty()) return Confirm(Text(1323));
    if (vm->SelectedTags.empty()) return Confirm(Text(1321));
    if (length < kShortestName || length > kLongestName || GetTextLength(Input_Notice->Value) > kLongestNotice ||
        name.view().find_first_of(" \n") != std::string_view::npos)
      return Warn(Text(2122, kLongestNotice / 2, kLongestNotice), 4);
    TakeLook();
    Ask(Text(352, name), Text(353), [this, name] { vm->Create(name); });
  }
  ACTIONS(OnClick_GuildCreate)

 private:
  void OnShown() override {
    ShowLook();
    Input_Name->Value = "";
    Count(Input_Name, Label_NameCount, kLongestName);
    SetLabelText(Label_Cost, Grouped(kCost));
    const bool canPay = client().FamilyData->GameMoney >= kCost;
    Btn_GuildCreate->Accepts = [canPay] { return canPay; };
    Sprite_Create->Alpha = canPay ? 1 : 0.4f;
  }
};
SCREEN(UIElement_GuildCreate, "GuildCreate");

struct UIElement_GuildSetUp final : LookScreen<ViewModel::GuildSetUpViewModel> {
  UIElement_GuildSetUp() : LookScreen(EGuildElement::SetUp) {}

  void OnClick_Set() {
    if (GetTextLength(Input_Notice->Value) > kLongestNotice)
      return Toast(TextDictionary::TextLengthMax(kLongestNotice / 2, kLongestNotice));
    TakeLook();
    vm->Set();
  }
  void OnClick_Delete() {
    Ask(Text(367), Text(368), [this] { vm->Delete(); });
  }
  void OnClick_GradeStrChange() { Open("GuildGradeStrChange", kAbove); }
  void OnClick_MasterChange() { Open("GuildMasterChange", kAbove); }
  ACTIONS(OnClick_Set, OnClick_Delete, OnClick_GradeStrChange, OnClick_MasterChange)

 private:
  void OnShown() override { ShowLook(); }
};
SCREEN(UIElement_GuildSetUp, "GuildSetUp");
