// The dots at the menu's buttons: a row says what each one tells of.
#include "frontend/dots/MenuTrees.h"
#include "frontend/hud/Menu.h"

namespace {

// Where the activity of a node is seen; empty: not there.
struct Place {
  const char *Node, *Button, *Shortcut;
};
constexpr Place kRed[] = {
    {"Menu", "", "Menu"},
    {"Job", "Job", "Job"},
    {"Mail", "Mail", ""},
    {"Inventory", "CharacterEquipInfo", "CharacterEquipInfo"},
    {"Achievement", "Achievement", ""},
    {"MasterAchievement", "MasterAchievement", ""},
    {"FieldAchievement", "FieldAchievement", ""},
    {"Event", "Event", ""},
    {"LootBox", "LootBox", ""},
    {"DailyQuestTopMenu", "", "DailyQuest"},
    {"BarrackInGame", "", "PresentCondition"},
};
constexpr Place kNew[] = {
    {"Menu", "", "Menu"},
    {"Craft", "Craft", ""},
    {"Partner", "Partner", ""},
    {"Adventure", "Adventure", ""},
    {"Challenge", "Challenge", ""},
    {"Friend", "Friend", ""},
    {"CharacterEquipInfo", "CharacterEquipInfo", "CharacterEquipInfo"},
};

struct MenuDot final : Dots::NodeActivityHandler {
  MenuDot(const Place* place, bool isRed) : place_(*place), isRed_(isRed) {}

  bool OnActivityChanged(const Dots::Node& node) override { return Show(node.Activity()); }
  void InActive(const Dots::Node&) override { Show(false); }

 private:
  bool Show(bool isOn) {
    const bool hasButton = !*place_.Button || Hud::SetMenuDot(place_.Button, isOn, isRed_);
    const bool hasShortcut = !*place_.Shortcut || Hud::SetShortcutDot(place_.Shortcut, isOn, isRed_);
    return hasButton && hasShortcut;
  }

  const Place place_;
  const bool isRed_;
};

template <class Behaviour, size_t kCount>
void MakeTree(engine::GameObject& field, const Place (&places)[kCount], bool isRed) {
  engine::Attach<Behaviour>(field).Init([&places, isRed](Dots::Tree& dots) {
    for (const Place& place : places) dots.Bind(dots.Find(place.Node), Ref<MenuDot>::New(&place, isRed));
  });
}

}  // namespace

void Hud::MakeMenuDots(engine::GameObject& field) {
  MakeTree<RedDotTreeBehaviour>(field, kRed, true);
  MakeTree<NewDotTreeBehaviour>(field, kNew, false);
}
