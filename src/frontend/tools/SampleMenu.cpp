/*
 * Gives a menu of three buttons its red and new dots, from two dot trees that it makes for itself
 * when it is first shown. Handlers bound to nodes of these trees bring each change to ShowDot,
 * which finds the button's dot by the node's name. The clicks on the menu and on the craft button
 * read the same trees, so OnShown has to come before them.
 */
#include "frontend/tools/SampleMenu.h"

#include "base/Format.h"
#include "base/Text.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/ViewModels/MailBox.h"
#include "client/Web/MailRequests.h"
#include "client/World/FieldObject.h"
#include "frontend/dots/Dot.h"
#include "frontend/dots/Seen.h"
#include "services/WebGameService/StoredCharacter.h"

namespace {

DOT(RedDotHandler, SampleMenu, Shown, ShowDot(name, on, true))
DOT(NewDotHandler, SampleMenu, Shown, ShowDot(name, on, false))

template <class Behaviour, class Handler>
engine::Live<Dots::MenuTree> MakeTree(SampleMenu& menu, std::initializer_list<const char*> buttons) {
  auto& tree = engine::Attach<Behaviour>(menu.Object());
  // The function has its own copy of the names, because the array behind an initializer_list ends
  // with the call that made it.
  tree.Init([live = engine::Live<SampleMenu>(&menu), buttons = std::vector<const char*>(buttons)](Dots::Tree& dots) {
    for (const char* button : buttons) dots.Bind(dots.Find(button), Ref<Handler>::New(live.get()));
  });
  return &tree;
}

}  // namespace

void SampleMenu::OnShown() {
  if (!red_) red_ = MakeTree<RedDotTreeBehaviour, RedDotHandler>(*this, {"Menu", "Mail"});
  if (!new_) new_ = MakeTree<NewDotTreeBehaviour, NewDotHandler>(*this, {"Menu", "Craft"});
  WebReqMailList(client()).Catch([] {});
}

void SampleMenu::ShowDot(const Str& name, bool isOn, bool isRed) {
  // A name other than "Mail" and "Craft" falls to the menu's dot.
  const auto& dot = name == "Mail" ? Dot_Mail : name == "Craft" ? Dot_Craft : Dot_Menu;
  isRed ? dot->ActiveRedDot(isOn) : dot->ActiveNewDot(isOn);
}

void SampleMenu::OnClick_Menu() {
  std::vector<Str> waiting;
  // Looks at direct children only, so the text names the next step and not what lies deeper.
  for (const auto& node : red_->Tree.Find("Menu")->Children())
    if (node->Activity()) waiting.push_back(node->Name);
  Toast(waiting.empty() ? "Nothing waits for you." : Format("Look at: {0}", Join(", ", waiting)));
}

void SampleMenu::OnClick_Mail() {
  if (client().MailBox->FamilyMails().empty()) return Toast("There is no mail.");
  ClientLib::ViewModels::MailBoxViewModel box(client(), ClientLib::ViewModels::ETab::Family);
  box.Refresh();
  box.AllReceive(client().FamilyData->Chars->GetOrDefault(client().Player->Name)->Guid);
}

void SampleMenu::OnClick_Craft() {
  // Recipes lie two levels below "Craft", under their tabs. Their ids are all noted before the
  // tree is invalidated, so that one pass is enough.
  for (const auto& tab : new_->Tree.Find("Menu", "Craft")->Children())
    for (const auto& recipe : tab->Children()) Dots::kSeenRecipes.Add(recipe->Id);
  new_->Tree.Invalidate();
}
