// Where developers choose what they want of the game: items, monsters, quests, and switches of the program. What the zone has to do goes to
// it as a line of chat, so it takes a game master.
#include <charconv>

#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Chat/ChatOperations.h"
#include "client/Chat/ClientCheats.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "engine/Assets/Scenes.h"
#include "engine/Drawing/Camera.h"
#include "engine/Figures/Shadows.h"
#include "engine/Log.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/dungeons/QueueState.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/publisher/Sdk.h"
#include "frontend/tools/CheatRows.h"
#include "frontend/tools/DebugOverlays.h"
#include "frontend/tools/DeveloperKeys.h"
#include "frontend/tools/HUDFPS.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/windows/UIGlobal.h"

namespace {

using ClientCheatLib::ZoneCheat::Request;

void SendLine(const Str& line) { ClientLib::ReqZoneChat(client(), 0, line); }

// What the program does itself, by class ids of the table "CHEAT".

void FlipWindows() {
  const bool isOn = hudState().CheatCamOn = !hudState().CheatCamOn;
  for (const char* name : {"UIWindow_Hud", "UIWindow_MainUI", "UIWindow_Quest", "UIWindow_Chat", "UIWindow_Joystick"})
    if (const auto window = UIGlobal::FindWindow(name)) window->SetActiveWindow(!isOn);
  if (const auto map = UIGlobal::FindWindow("UIWindow_Map")) map->SetActiveWindow(false);
}
// All objects of the zone.
void FlipObjects() {
  if (const auto objects = engine::Scene::Find("Objects"))
    for (const auto& each : objects->Children()) each->Active(!each->Active());
}
void FlipShadows() {
  for (engine::GroundMark* mark : engine::Scene::FindAll<engine::GroundMark>())
    if (mark->Object().Name == "Shadow") mark->Enabled(!mark->Enabled());
}
void FlipZone() {
  if (const auto zone = engine::Scenes::Find(ZoneBuilder::ZoneSceneName()))
    for (const auto& root : zone->Children()) root->Active(!root->Active());
}
void Background(float red, float green, float blue) {
  if (const auto camera = engine::Camera::Main()) camera->Background = {red, green, blue, 1};
}
void Flip(GameManager::Overlay overlay) { SwitchDebug(overlay, !IsDebugOn(overlay)); }
void FlipAggro() {
  SendLine(Format("@@aggrotable {0}", GameManager::IsDebugOn(GameManager::Overlay::AggroTable) ? "false" : "true"));
  Flip(GameManager::Overlay::AggroTable);
}

// Of dungeons for which others are sought.
void ShowTestEntrances(bool areShown) { ClientLib::Globals::Stowlet().Set(Stowlet::EKeyType::Global, kTestEntrances, areShown); }

struct Switch {
  int32_t ClassId;
  void (*Run)();
};
constexpr Switch kSwitches[] = {
    {70001, FlipWindows},
    {70002, FlipObjects},
    {70003, FlipZone},
    {70004, FlipShadows},
    {70005, [] { Background(0, 1, 0); }},
    {70006, [] { Background(1, 0, 1); }},
    {70007, [] { Background(0, 0, 0); }},
    {120001, [] { Flip(GameManager::Overlay::PacketInfo); }},
    {120002, [] { Flip(GameManager::Overlay::Stat); }},
    {120003, FlipAggro},
    {120004, [] { Flip(GameManager::Overlay::Distance); }},
    {120005, [] { Flip(GameManager::Overlay::Position); }},
    {120006, [] { Flip(GameManager::Overlay::ChaseTargetHandle); }},
    {120007, [] { Flip(GameManager::Overlay::NavMesh); }},
    {120008, HUDFPS::Toggle},
    {120009, [] { Flip(GameManager::Overlay::Skill); }},
    {120010, [] { Flip(GameManager::Overlay::BuffList); }},
    {120012, [] { Flip(GameManager::Overlay::AutoStatus); }},
    {80012, [] { ShowTestEntrances(true); }},
    {80013, [] { ShowTestEntrances(false); }},
    {80014, [] { GameManager::DebugModeInfiniteTowerScrollCheat = true; }},
    {80015, [] { GameManager::DebugModeInfiniteTowerScrollCheat = false; }},
    {19998, [] { GameManager::DebugModeRevelationCheat = true; }},
    {19999, [] { GameManager::DebugModeRevelationCheat = false; }},
};
// Ids that are kept for such things. Those without a line above do nothing.
bool IsProgramsOwn(int32_t classId) { return (classId >= 70000 && classId < 80000) || (classId > 120000 && classId < 130000); }

struct CheatSlot : Slot {
  Use<Label> labelName;
  FIELDS(labelName)
  Func<void()> Run;

  void UpdateData(const CheatRows::Text& text, const Func<void()>& run) {
    SetLabelText(labelName, text.Words);
    if (text.FontSize > 0) labelName->FontSize = text.FontSize;
    Run = run;
  }
  void OnClick() {
    if (const Func<void()> run = Run) run();
  }
  ACTIONS(OnClick)
};
struct ListItem_CheatPrefab final : CheatSlot {};
struct CheatChoice final : CheatSlot {};

struct UIWindow_Cheat final : UIWindow {
  using Choice = std::pair<Str, Str>;  // its name, and what is read

  Use<Label> label_Category, label_Group;
  Use<Input> input_Search, input_Value1, input_Value2;
  Use<engine::Toggle> enableEuipToggle;
  Use<engine::ScrollView> scroll_List, scroll_Popup;
  Rows<ListItem_CheatPrefab> CheatList;
  Rows<CheatChoice> Popup;
  Use<GameObject> root, popupRoot;
  FIELDS(label_Category, label_Group, input_Search, input_Value1, input_Value2, enableEuipToggle, scroll_List, scroll_Popup, CheatList,
         Popup, root, popupRoot)

  UIWindow_Cheat() { Depth = 900; }

  void OnClick_ShowCategory() {
    std::vector<Choice> choices;
    for (const auto& category : ClientCheatLib::CheatInfo::Categories) choices.emplace_back(category.Name, category.Name);
    choices.emplace_back("", "---------------");
    if (IES::IESTableManager::Contains("CHEAT"))
      for (const Str& category : IES::IESTableManager::GetTable("CHEAT")->GetCategoryList())
        choices.emplace_back(Format("CHEAT.{0}", category), Format("CHEAT.{0}", category));
    for (const char* name : {"AssetBundleManager", "FieldItem", "LumoBanner"}) choices.emplace_back(name, name);
    Choose(choices, [this](const Str& category) { Onclick_CategoryTab(category); });
  }
  void OnClick_ShowGroup() {
    std::vector<Choice> choices;
    for (const auto& [name, words] : CheatRows::Groups(Category())) choices.emplace_back(name, words);
    Choose(choices, [this](const Str& group) {
      group_ = group;
      UpdateCheat();
    });
  }
  void Onclick_CategoryTab(const Str& category) {
    selectTable_ = category, group_ = "ALL";
    UpdateTab(true);
    UpdateCheat();
  }
  void OnClick_HidePopup() { SetActive(popupRoot, false); }
  void OnClick_Toggle() {
    if (selectTable_ == "Item" || selectTable_ == "FamilyItem") UpdateCheat();
  }
  void OnClick_QuickBtn() {
    constexpr int32_t kRows[] = {20016, 20008, 20101, 20030, 10001, 20024};
    const std::string_view name = Button::Current()->Object().Name;
    int32_t number = 0;
    std::from_chars(name.data() + std::min<size_t>(name.size(), 4), name.data() + name.size(), number);  // "Btn_1"
    if (number == 7) return CloseTutorialPopup();
    if (number >= 1 && number <= 6) Request(client(), "CHEAT", "CHEAT", kRows[number - 1]);
  }
  void OnClick_Close() { SetActive(root, false); }
  void FindObejct() { UpdateCheat(); }
  ACTIONS(OnClick_ShowCategory, OnClick_ShowGroup, OnClick_HidePopup, OnClick_QuickBtn, OnClick_Close, FindObejct)

 private:
  void Awake() override {
    input_Search->OnSubmit = [this] { FindObejct(); };
    enableEuipToggle->OnChange.SubscribeForever([this] { OnClick_Toggle(); });
  }
  void OnShown() override {
    SetActive(root, true);
    OnClick_HidePopup();
    UpdateTab(false);
    UpdateCheat();
  }

  // "CHEAT.Overlay" is a category with its group.
  Str Category() const { return Str(selectTable_.view().substr(0, selectTable_.view().find('.'))); }
  Str Group() const {
    const size_t dot = selectTable_.view().find('.');
    return dot == std::string_view::npos ? group_ : Str(selectTable_.view().substr(dot + 1));
  }

  void Choose(const std::vector<Choice>& choices, const Func<void(const Str&)>& chosen) {
    SetActive(popupRoot, true);
    Popup.Fill(choices, [&](CheatChoice& slot, const Choice& choice) {
      slot.UpdateData({choice.second}, [this, chosen, name = choice.first] {
        OnClick_HidePopup();
        if (!name.empty()) chosen(name);
      });
    });
    scroll_Popup->ToStart();
  }

  // The inputs that the category's cheats need. An input with an empty caption is shown, too.
  void UpdateTab(bool reset) {
    const Str category = Category(), group = Group();
    const auto ask = [&](const Use<Input>& input, bool isAsked, const Str& caption) {
      if (reset) input->Change("");
      input->Hint = caption;
      SetActive(input, isAsked);
    };
    const bool isNpc = category == "Npc" || category == "NpcCategory", isItem = category == "Item" || category == "FamilyItem";
    const bool isContents = category == "CHEAT" && group == "Contents";
    const bool isPlain = category == "Achievement" || category == "FieldAchieve" ||
                         (category == "CHEAT" && (group == "Battle" || group == "QuestUtil" || group == "Ranking"));
    ask(input_Value1, isNpc || isItem || isContents || isPlain, isItem ? Text(632) : isNpc || isContents ? Text(67) : Str(""));
    ask(input_Value2, isNpc, Text(632));
    if (reset) input_Search->Change("");
    SetLabelText(label_Category, category);
  }

  void UpdateCheat() {
    const Str group = Group(), category = Category();
    const auto groups = CheatRows::Groups(category);
    const Str* words = groups.Find(group);
    SetLabelText(label_Group, words ? *words : group);
    if (!client().Player && !client().IsTestMode()) return;
    const Str table = CheatRows::GetTableNameByCategory(category);
    // Banners are tried out by their places; the table says where the game shows them.
    if (category == "LumoBanner" || !IES::IESTableManager::Contains(table)) return ListNames(category, group);

    const CheatRows::Filter filter{category, group, input_Search->Value, enableEuipToggle->Value};
    std::vector<Ptr<IES::IESClass>> rows;
    OrderedSet<Str> seen;  // one row stands for its category
    for (const auto& row : IES::IESTableManager::GetTable(table)->Rows())
      if (CheatRows::Fits(*row, filter) && (category != "NpcCategory" || seen.Add(row->Category()))) rows.push_back(row);
    CheatList.Fill(rows, [&](ListItem_CheatPrefab& slot, Ptr<IES::IESClass> row) {
      slot.UpdateData(CheatRows::TextOf(*row, category),
                      [this, category, table, id = row->ClassId()] { OnClickCheatItem(category, table, id); });
    });
    scroll_List->ToStart();
  }

  void OnClickCheatItem(const Str& category, const Str& table, int32_t classId) {
    if (table == "CHEAT") {
      for (const Switch& each : kSwitches)
        if (each.ClassId == classId) return each.Run();
      if (IsProgramsOwn(classId)) return;
    }
    const auto number = [](const Use<Input>& input) {
      int32_t value = 0;
      return input->Object().Active() && TryParse(input->Value, value) ? value : 0;
    };
    Request(client(), category, table, classId, number(input_Value1), input_Value1->Value, number(input_Value2));
    if (table == "Zone") CheatOn(false);
  }

  // Categories without a table. Others leave the list as it is.
  void ListNames(const Str& category, const Str& group) {
    std::vector<Str> names;
    Func<void(const Str& name)> run;
    if (category == "AssetBundleManager") {
      for (const Str& bundle : AssetBundleManager::LoadedAssetBundles()) names.push_back(bundle);
      run = [group](const Str& name) { OnClickAssetBundleItem(name, group); };
    } else if (category == "FieldItem") {
      for (const auto& row : IES::IESTableManager::GetByCategory("Item", "Instant_item")) names.push_back(row->ClassName());
      run = [](const Str& name) { SendLine(Format("@@createfielditem {0}", name)); };
    } else if (category == "LumoBanner") {
      for (int32_t i = 1; i <= 25; ++i) names.push_back(Format("{0}", i));
      for (int32_t i = 1; i <= 13; ++i)
        for (int32_t part = 1; part <= 2; ++part) names.push_back(Format("m{0}_{1}", i, part));
      run = [this](const Str& name) {
        IsPhone() ? UiPromotionBanner(name) : engine::Log::Message(Format("OnClickLumoBanner - {0}", name));
        OnClick_Close();
      };
    } else {
      return;
    }
    CheatList.Fill(names, [&](ListItem_CheatPrefab& slot, const Str& name) { slot.UpdateData({name, 18}, [run, name] { run(name); }); });
    scroll_List->ToStart();
  }
  static void OnClickAssetBundleItem(const Str& name, const Str& subCommand) {
    Str error = "";
    const auto bundle = AssetBundleManager::GetLoadedAssetBundle(name, error);
    if (!bundle) return engine::Log::Message(Format("not found loaded assetBundle. {0}", name));
    engine::Log::Message(Format("name: {0}, assets: {1}, ref: {2}", name, bundle->m_AssetBundle->All(engine::AssetKind::Object).size(),
                                bundle->m_ReferencedCount));
    if (subCommand == "Unload" || subCommand == "Unload-Force") AssetBundleManager::UnloadAssetBundle(name, subCommand == "Unload-Force");
  }

  Str selectTable_ = "Item", group_ = "ALL";
};
WINDOW(UIWindow_Cheat, Ignore);

}  // namespace

namespace UI {

bool CheatOn() { return UIGlobal::IsOpen("UIWindow_Cheat"); }
void CheatOn(bool isOn) {
  if (isOn)
    UIGlobal::OpenWindow("UIWindow_Cheat");
  else
    UIGlobal::CloseWindow("UIWindow_Cheat");
}

}  // namespace UI
