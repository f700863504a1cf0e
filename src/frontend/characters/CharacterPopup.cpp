// Who a hero is: his level and title, what he wears, and how he looks in it.
#include <vector>

#include "client/Session/Client.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/actors/Actor.h"
#include "frontend/characters/Representative.h"
#include "frontend/items/EquipItemView.h"
#include "frontend/items/EquipPlaces.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Levels.h"
#include "frontend/widgets/ActorView.h"
#include "services/WebGameService/StoredCharacter.h"
#include "services/WebGameService/StoredFamily.h"
#include "services/WebGameService/StoredItem.h"

using namespace WebGameService::Contracts::Models::Persistency;

namespace {

struct ShownHero {
  int32_t ClassId = 0, Job = 0, Title = 0, Gender = 0;
  int64_t Exp = 0;
  Str Name, Customize;
  bool MayRepresent = false;   // he is one of ours, and another one represents us
  Actor::Equipment Equipment;  // by slot

  template <class Hero>
  explicit ShownHero(const Hero& hero)
      : ClassId(hero.ClassId), Gender(hero.Gender ? hero.Gender : 1), Exp(hero.Exp), Name(hero.Name), Customize(hero.Customize) {}
};

class UIElement_PopupCharInfo final : public SystemPopup {
 public:
  static constexpr Place kPlace{.Name = "CharInfoPopup", .Depth = 2300};
  Use<Label> Label_Level, Label_Name, Label_Title;
  Use<GameObject> Obj_Title, Btn_Represent, Obj_ItemList, Obj_CostumeList, Obj_Loading;
  Rows<UISlot_EquipItemView> EquipRoot, CostumeRoot;
  Use<engine::FigureView> ModelView;
  FIELDS(Label_Level, Label_Name, Label_Title, Obj_Title, Btn_Represent, Obj_ItemList, Obj_CostumeList, Obj_Loading, EquipRoot, CostumeRoot,
         ModelView)

  void Init(const ShownHero& hero) {
    Show();
    const auto job = FindRow("Job", hero.Job), pc = FindRow("PC", hero.ClassId);
    if (!job) return;
    name_ = hero.Name;
    SetLabelText(Label_Name, hero.Name);
    SetLabelText(Label_Level, Format("Lv.{0}", pc ? GetLevel(*pc, hero.Exp) : 1));
    const auto title = hero.Title ? FindRow("CharacterTitle", hero.Title) : nullptr;
    const Str titleName = title ? IES::GetName(*title) : "";
    SetLabelText(Label_Title, titleName);
    SetActive(Obj_Title, !titleName.empty());
    SetActive(Btn_Represent, hero.MayRepresent);
    ShowWorn(hero);

    SetActive(Obj_Loading, true);
    Actor& actor = NewActor(ModelView, *this);
    actor.buildCallbacks.onBuildFinish.SubscribeForever([popup = engine::Live<UIElement_PopupCharInfo>(this)](Actor&) {
      if (popup) SetActive(popup->Obj_Loading, false);
    });
    actor.BuildActorViaCustomize(hero.Customize, job->ClassName(), hero.Gender);
    actor.BuildActorViaEquipItem(hero.Equipment, job->ClassName(), "", hero.Gender);
  }

  void OnClick_ItemList() { ShowCostume(false); }
  void OnClick_CostumeItem() { ShowCostume(true); }
  void OnClick_RepresentChar() {
    AskToRepresent(name_, IfAlive([this] { SetActive(Btn_Represent, false); }));
  }
  ACTIONS(OnClick_ItemList, OnClick_CostumeItem, OnClick_RepresentChar, Close)

 private:
  void ShowCostume(bool isCostume) { ShowOnly(isCostume, Obj_ItemList, Obj_CostumeList); }

  void ShowWorn(const ShownHero& hero) {
    const auto iconAt = [&](int32_t slot, const char* empty) {
      const Actor::Item* worn = hero.Equipment.Find(slot);
      const auto row = worn ? FindRow("Item", worn->ItemId) : nullptr;
      const auto icon = Ref<ViewModel::IconViewModel>::New(row);
      if (row) {
        icon->SetIconByIES({.Gender = hero.Gender});
        icon->ClickCommand = ViewModel::ClickCommand{.Select = [this, row](ViewModel::IconViewModel&) {
          ItemInfoPopup(row, Object().Position());
          return false;
        }};
      } else {
        icon->BgSprite(empty);
        icon->Empty(true);
      }
      return icon;
    };
    std::vector<Ref<ViewModel::IconViewModel>> equipment, costume;
    for (const EquipPlace& place : kEquipPlaces) {
      const auto number = static_cast<int32_t>(equipment.size());
      if (number != kStampPlace) equipment.push_back(iconAt(number, place.Empty));
      costume.push_back(iconAt(place.CostumeSlot, place.EmptyCostume));
    }
    EquipRoot.Fill(equipment);
    CostumeRoot.Fill(costume);
  }

  Str name_;
};

}  // namespace

namespace kit {

// Of another family.
void CharInfoPopup(const OtherCharacterLoadInfo& character) {
  ShownHero hero(character);
  hero.Job = character.JobInfo ? character.JobInfo->JobId : 0;
  hero.Title = character.CharTitleId;
  for (const OtherCharacterItemInfo& item : character.EquipItemsInfo) hero.Equipment[item.EquipPos] = {item.ClassId, 0};
  Popup<UIElement_PopupCharInfo>().Init(hero);
}

void CharInfoPopup(const SimplePcLoadInfo& character) {
  ShownHero hero(character);
  hero.Job = character.JobId;
  hero.MayRepresent = !character.IsRepresent;
  for (const DbEquippedItem& worn : character.EquippedItemInventory)
    if (worn.EquippedItem) hero.Equipment[worn.EquipPos] = {worn.EquippedItem->ClassId, worn.EquippedItem->Reinforce};
  Popup<UIElement_PopupCharInfo>().Init(hero);
}

}  // namespace kit
