// Ways to the game's contents, for menus, quests, tooltips and notices. A screen without any of this opens by Open("Mail").
#pragma once

#include "frontend/kit/Screen.h"

namespace OpenUI {

// By what the tables call it: "Card", "Job", "Reinforce", "Event", "DailyQuest" ... If the player can't go there now, he is told why.
void OpenContentByUIName(const Str& uiName);
// In the content window, after whose last screen the menu opens, or else the field is seen. The rule, parts with ">" between them, says
// where to go within the screen: it opens with that, and is told of a UIEvent_Shortcut after that.
Ptr<UIElement> OpenUIAtContentView(const Str& screen, const Str& shortcutRule, bool openMenuWhenClose = true,
                                   bool hideAllPrevElement = false);
void OpenContentByShortcutRule(const Str& contentName, const Str& shortcutRule);
// As rows of tables say it: "{UIWindow_ContentView,Craft,Sword}", "{UIWindow_Map,ZoneMap,town,FindFieldBoss}", "{UIWindow_Event,Event}".
void OpenUIStr(const Str& openUI);

// The bag with what opens beside it, and one of its items.
void OpenItemInventoryUI(const Str& panel, int32_t itemHandle = -1, bool openMenuWhenClose = true);
// The bag and what the hero wears.
void Bag(bool openMenuWhenClose = true);
// The first recipe that makes the item, or null.
Ptr<IES::IESClass> RecipeOf(const Str& itemName);
// With that recipe, if there is one.
void Craft(const Str& itemName);
void ShowCraftItem(const Str& recipeOrGroup);
void Partner(bool openMenuWhenClose = true);
void DungeonUI(const Str& dungeon);
void ShowDungeonGateway(const Seq<Str>& way);  // category, dungeon, episode, entrance; or only the first ones
// Empty for one without a category, absent for none.
Str FindDungeonOpenArgByDungeonId(const Str& dungeon);
bool IsCheckUnlockDungeon(const Str& dungeon);
void FieldAchievement(const Str& fieldAchievement);
void OpenZoneMapByZoneName(const Str& zone, const Str& goal);

// Whoever takes photographs sees the field again.
void CheckAndCloseCameraMode();

// Shows a tutorial, unless the family has seen it. False if it doesn't.
bool Tutorial(const Str& tutorial, int32_t page = 0, bool propertyCheck = true, bool isReplay = false);

// Once the player has come to a zone: what is on at present.
void OpenEventViewOnlyFromZoneInit();

}  // namespace OpenUI
