// The panel of what the hero wears: his figure among it, his status, and all that can be done with an item.
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "frontend/characters/DetailInfo.h"
#include "frontend/dots/Dot.h"
#include "frontend/dots/MenuTrees.h"
#include "frontend/items/EquipItemView.h"
#include "frontend/items/EquipPlaces.h"
#include "frontend/items/Equipment.h"
#include "frontend/items/ItemBox.h"
#include "frontend/items/ItemInfoView.h"
#include "frontend/items/SidePanels.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/session/Events.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/widgets/ActorView.h"
#include "frontend/windows/OpenMessages.h"

using ViewModel::EquipType, ViewModel::InventoryElement, ViewModel::InventoryViewModel;

// Draws the worn items and the hero's status from the view model, and passes clicks and inventory
// events back to it. CHANGES redraws from properties, so the handlers set state and leave the
// drawing to it, while the hero's figure is drawn directly by ShowHero. Wearing or taking off an
// item isn't drawn at once: OnInventoryChanged sets framesToDress_, and Update counts it down
// before it refreshes slots and figure. The nested views get their own view models when the
// inventory's message arrives, before anything here is shown.
struct UIElement_CharacterEquipInfoView final : PanelView<&InventoryViewModel::CharacterEquipVM>, Hears<UIEvent_TutorialPrepares> {
  // One slot for each entry of kEquipPlaces. The index is the place, so EquipSlots must come in
  // the same order.
  engine::Uses<UISlot_EquipItemView, std::size(kEquipPlaces)> Slots;
  Use<Label> UILabel_OverAll, UILabel_AttackPower, UILabel_Defense, UILabel_MaxHp, UILabel_MaxMp, UILabel_CharacterName,
      UILabel_CharacterLevel, UILabel_CharacterTitle;
  Use<GameObject> DefaultEquip, CostumeEquip, Title_NewDot;
  Use<engine::FigureView> ModelView;
  Use<UIElement_ItemInfoView> InfoView;
  Use<UIElement_ItemSellPopupView> SellPopupView;
  Use<UIElement_ItemBox> ItemBox;
  Use<UIElement_CharaterDetailInfo> DetailInfo;
  FIELDS(Slots, UILabel_OverAll, UILabel_AttackPower, UILabel_Defense, UILabel_MaxHp, UILabel_MaxMp, UILabel_CharacterName,
         UILabel_CharacterLevel, UILabel_CharacterTitle, DefaultEquip, CostumeEquip, Title_NewDot, ModelView, InfoView, SellPopupView,
         ItemBox, DetailInfo)

  UIElement_CharacterEquipInfoView() {
    tutorialType = Tutorial::Inventory;
    UIContentName = ViewModel::UIContentName::Ignore;
  }

  void On(const InventoryPanelMessage& message) override {
    PanelView::On(message);
    InfoView->Bind(vm->ItemInfoVM);
    SellPopupView->Bind(vm->ItemSellPopupVm);
    // A box that closes by itself has to clear the item here, or the view model would go on
    // holding it as open. Setting null then comes back through CHANGES and hides the box. IfAlive
    // guards the captured pointer, because the box keeps the callback.
    ItemBox->OnBoxClosed = IfAlive([this] { vm->TargetChoiceItem(nullptr); });
  }

  CHANGES {
    TEXT(CharacterName, UILabel_CharacterName);
    TEXT(CharacterLevel, UILabel_CharacterLevel);
    TEXT(CharacterTitle, UILabel_CharacterTitle);
    const auto number = [](int32_t value) { return Grouped(value); };
    DRAW(OverAll) SetLabelText(UILabel_OverAll, number(vm->OverAll()));
    DRAW(AttackPower) SetLabelText(UILabel_AttackPower, number(vm->AttackPower()));
    DRAW(Defense) SetLabelText(UILabel_Defense, number(vm->Defense()));
    DRAW(MaxHp) SetLabelText(UILabel_MaxHp, number(vm->MaxHp()));
    DRAW(MaxMp) SetLabelText(UILabel_MaxMp, number(vm->MaxMp()));
    DRAW(EquipSlots) {
      // Stops at the shorter of the two lists. With 10 icons for 12 slots, the last two slots keep
      // what they were bound to before.
      for (size_t i = 0; i < vm->EquipSlots().size() && i < Slots.size(); ++i) Slots[i]->Bind(vm->EquipSlots()[i]);
    }
    DRAW(EquipType) {
      const bool isCostume = vm->EquipType() == EquipType::Costume;
      ShowOnly(isCostume, DefaultEquip, CostumeEquip);
      // The stamp's slot is switched apart from the two groups, and is active for costumes alone.
      SetActive(Slots[kStampPlace], isCostume);
    }
    DRAW(OpenItemInfo) {
      // Both panels are drawn under this one property, because they take each other's place. A
      // change of either flag must therefore be announced as OpenItemInfo, or the status sheet
      // would stay as it was.
      SetActive(InfoView, vm->OpenItemInfo());
      SetActive(DetailInfo, vm->OpenCharacterInfo());
    }
    DRAW(OpenItemSellPopup) SetActive(SellPopupView, vm->OpenItemSellPopup() != ViewModel::ItemSellPopupViewModel::Purpose::None);
    DRAW(TargetChoiceItem) {
      // Null hides the box and skips Init. That is also how a closed box arrives here, by way of
      // OnBoxClosed.
      SetActive(ItemBox, !!vm->TargetChoiceItem());
      if (vm->TargetChoiceItem()) ItemBox->vm->Init(vm->TargetChoiceItem());
    }
    WHEN(TargetFellowRecruitItem) Open("FellowRecruitmentPopup", UISystem::FellowRecruitMessage{vm->TargetFellowRecruitItem()});
  }

  void OnShown() override {
    Inventory->RefreshLeftElement(InventoryElement::CharacterEquipInfo);
    // Each showing starts with the equipment, even if costumes were open when the panel was last
    // hidden.
    vm->ChangeEquipCategory(EquipType::Character);
    ShowHero();
    Listen(InventoryChangedEventHandler, [this](const InventoryChangedEventArgs& change) { OnInventoryChanged(change); });
    // The information may be about the family item that was just used up, so it closes.
    Listen(OnFamilyItemUsedHandler, [this] { vm->OpenItemInfo(false); });
    if (NewDots()) NewDots()->Bind(NewDots()->Find("Menu", "CharacterEquipInfo", "CharacterTitle"), Ref<CharacterTitleHandler>::New(this));
    const auto is = [](const char* flag) { return client().FamilyData->GetBool(flag); };
    // Opens the card tutorial once the inventory's own tutorial is done and boss cards are
    // unlocked, until Tuto_CardEquip is set.
    if (is("Tuto_Inventory") && is("Unlock_BossCard") && !is("Tuto_CardEquip")) TutorialPopup("CardEquip", 0, false);
  }
  // Popups belong to the view model, which outlives the showing. Left open, they would be there
  // again the next time.
  void OnHidden() override { vm->ClosePopup(); }
  void On(const UIEvent_TutorialPrepares&) override { vm->ClosePopup(); }
  // CloseTop returns true if it closed something, and then the panel itself must stay. With the
  // item's information open, the first request closes that and gets false; the next finds nothing
  // open, gets true, and the panel may go.
  bool CloseCheck() override { return !vm->CloseTop(); }

  void OnClick_ShowEquip() { ShowCategory(EquipType::Character, ViewModel::InvenTabCategory::Equip); }
  void OnClick_ShowCostume() { ShowCategory(EquipType::Costume, ViewModel::InvenTabCategory::Costume); }
  void OnClick_DetailInfo() { vm->OpenCharacterInfo(true); }
  void OnClick_CloseDetailInfo() { vm->OpenCharacterInfo(false); }
  void OnClick_CharacterTitle() {
    if (!vm->OpenItemInfo()) Open("CharacterTitle", {.HidesAll = true});
  }
  void OnClick_OpenFamilyStorage() { Inventory->OpenPanel(InventoryElement::FamilyStorage); }
  void OnClick_OpenEquipDisplay() { StorageDisPlayPopup(); }
  ACTIONS(OnClick_ShowEquip, OnClick_ShowCostume, OnClick_DetailInfo, OnClick_CloseDetailInfo, OnClick_CharacterTitle,
          OnClick_OpenFamilyStorage, OnClick_OpenEquipDisplay)

  void SetTitleRedDotActive(bool isNew) { SetActive(Title_NewDot, isNew); }

 private:
  void ShowCategory(EquipType type, ViewModel::InvenTabCategory tab) {
    // The category is rebuilt only on a change, but the inventory's tab is set every time: the bag
    // may have been turned to another tab while the category here stayed the same.
    if (vm->EquipType() != type) vm->ChangeEquipCategory(type);
    Inventory->CurInvenTabCategory(tab);
  }
  void ShowHero() {
    if (client().Player) ShowActor(ModelView, *this, *client().Player);
  }

  void OnInventoryChanged(const InventoryChangedEventArgs& change) {
    using enum InventoryChangedEventArgs::E_EVT;
    // Without a hero there is nothing to dress, and the event is dropped whole, the countdown
    // included.
    if (!client().Player) return;
    if (vm->ItemInfoVM->TargetItemInstance()) vm->ItemInfoVM->UpdateByClientInventory();
    if (change.eventAction == UPDATED) vm->ItemSellPopupVm->Update();
    // The second Update from here redraws: 2 becomes 1 and it returns, 1 becomes 0 and it goes on.
    // Another change in between starts again at 2, so a quick series of changes is drawn once,
    // after the last.
    if (change.eventAction == EQUIP || change.eventAction == UNEQUIP) framesToDress_ = 2;
  }
  void Update() override {
    // Read on every Update. The status properties announce only changed values, so equal ones cost
    // no redrawing of labels.
    vm->UpdateCharacterStatus();
    // By then the hero's own object has it, too.
    if (framesToDress_ == 0 || --framesToDress_ > 0) return;
    vm->UpdateEquipSlots();
    ShowHero();
  }

  DOT(CharacterTitleHandler, UIElement_CharacterEquipInfoView, Shown, SetTitleRedDotActive(on))
  int32_t framesToDress_ = 0;
};
SCREEN(UIElement_CharacterEquipInfoView, "CharacterEquipInfo");

static const ViewModel::SidePanel kCharacterEquipInfo{{.Element = InventoryElement::CharacterEquipInfo,
                                                       .Command = ViewModel::ItemInfoCommand,
                                                       .Mark =
                                                           [](InventoryViewModel& inventory, ViewModel::IconViewModel& icon) {
                                                             // OnlySelected sets the mark without asking the
                                                             // click command, which Click would run. The
                                                             // comparison goes by item, since the lists make new
                                                             // icons for it.
                                                             if (inventory.SelectedItem && icon.IsOfSameItem(*inventory.SelectedItem))
                                                               icon.OnlySelected(true);
                                                           },
                                                       .Shown = {.Recommend = true, .BundleSell = true, .Extension = true}}};
