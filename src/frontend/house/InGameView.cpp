// The house as one thinks of it in the field: a line for each thing that it makes.
#include "frontend/house/Progress.h"
#include "frontend/kit/Screen.h"
#include "frontend/publisher/WebView.h"
#include "frontend/shell/GameManager.h"

namespace {

// Shows in the field how much the house has ready, with a line for each kind of stock and a note
// when a level-up is complete. The screen reads the numbers from its HouseProgress, which is
// initialised before the first drawing, and draws them again about once a second while it is open.
struct UISlot_BarrackInGame final : Slot {
  Use<Label> Label_Count;
  Use<GameObject> Sprite_Disable;
  FIELDS(Label_Count, Sprite_Disable)

  void Set(ViewModel::HouseProgress::Stock stock) {
    // A stock with room for nothing is shown as disabled and without numbers; 3 ready out of 8
    // reads "3/8".
    const bool isThere = stock.Most > 0;
    SetLabelText(Label_Count, isThere ? Str(Format("{0}/{1}", stock.Ready, stock.Most)) : Str(""));
    SetActive(Sprite_Disable, !isThere);
  }
};

}  // namespace

struct UIElement_BarrackInGameView final : UIElement {
  static constexpr char kHelp[] = "Guide_BarrackStatus";
  Use<UISlot_BarrackInGame> Grain, Fruits, Meat, Cook, Task;
  Use<Label> UILabel_FunitureLevelUp;
  Use<GameObject> Btn_HelpIcon;
  FIELDS(Grain, Fruits, Meat, Cook, Task, UILabel_FunitureLevelUp, Btn_HelpIcon)

  void OnClick_Close() { Close(); }
  void OnClick_Barrack() { GameManager::AskToReturnBarrack(); }
  void OnClick_HelpIcon() { WebViewPopup(kHelp); }
  ACTIONS(OnClick_Close, OnClick_Barrack, OnClick_HelpIcon)

 private:
  void OnShown() override {
    house_.Init();
    // The button appears only if there is a help page to open.
    SetActive(Btn_HelpIcon, HasWebView(kHelp));
    Draw();
  }
  void Update() override {
    // Time is added up over the frames, so the stocks aren't worked out in each of them.
    elapsed_ += engine::Time::deltaTime();
    if (elapsed_ >= 1) Draw();
  }
  void Draw() {
    // Reset here, so that a full second passes after any drawing, the one on opening included.
    elapsed_ = 0;
    Grain->Set(house_.StockOf("Grain"));
    Fruits->Set(house_.StockOf("Fruit"));
    Meat->Set(house_.StockOf("Meat"));
    Cook->Set(house_.StockOfTasks("Cook"));
    Task->Set(house_.StockOfTasks("Task"));
    SetLabelText(UILabel_FunitureLevelUp, ViewModel::IsLevelUpComplete() ? Text(1813) : Str(""));
  }

  ViewModel::HouseProgress house_;
  float elapsed_ = 0;  // seconds
};
SCREEN(UIElement_BarrackInGameView, "BarrackInGameView", "UIWindow_MainUI");
