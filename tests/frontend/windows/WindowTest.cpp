// Which windows and screens are in sight, what they hear, and what the back key closes.
#include "client/World/FieldObject.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Screens.h"

namespace {

std::string told;  // since it was last looked at

struct Greeting {
  int32_t Number = 0;
};

// One screen in five variants that differ by number: 3 stays in sight when covered, 1 throws at
// the greeting 1, 4 throws as it closes, and 5 refuses to be closed by the back key. Whatever they
// hear goes to told, with the name of the screen before it.
template <int32_t kNumber>
struct TestScreen final : UIElement, Hears<Str>, Hears<Greeting> {
  TestScreen() { Hide = kNumber != 3; }
  void On(const Str& message) override { Tell(message); }
  void On(const Greeting& greeting) override {
    // Told before the error is thrown, so that a test can see that the message did arrive.
    Tell(Format("greeted{0}", greeting.Number));
    if (greeting.Number == 1 && kNumber == 1) throw Error("It minds the greeting.");
  }
  void OnShown() override { Tell("shown"); }
  void OnHidden() override { Tell("hidden"); }
  void OnClose() override {
    Tell("closed");
    if (kNumber == 4) throw Error("It fails as it closes.");
  }
  bool CloseCheck() override { return kNumber != 5; }
  void Tell(const Str& what) { told += Format("{0}:{1} ", Object().Name, what); }
};
using Screen1 = TestScreen<1>;
using Screen2 = TestScreen<2>;
using Screen3 = TestScreen<3>;
using Screen4 = TestScreen<4>;
using Screen5 = TestScreen<5>;
HOST_WINDOW(TestWindow, Normal);
HOST_WINDOW(TestOther, Normal);
HOST_WINDOW(TestMenu, MenuUI);
HOST_WINDOW(TestField, MainUI);
HOST_WINDOW(TestLoading, LoadingUI);
SCREEN(Screen1, "One", "TestWindow");
SCREEN(Screen2, "Two", "TestWindow");
SCREEN(Screen3, "Stays", "TestWindow");
SCREEN(Screen4, "Fails", "TestWindow");
SCREEN(Screen5, "Refuses", "TestOther");

struct TestFading final : UIWindow {
  TestFading() { WindowAnimationType = AnimationType::Fade; }
};
WINDOW(TestFading, Normal);

// Each pair of depth and back behaviour is a type of its own, so Popup gives a separate popup for
// each.
template <int32_t kDepth, SystemPopup::Back kOnBack>
struct TestPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "TestPopup", .Depth = kDepth, .OnBack = kOnBack};
  void Open() { Show(); }
};

struct WindowTest : Tests::Screens {
  // The record is shared by all tests, and screens closed after the last one have written to it.
  WindowTest() { told = ""; }
  ~WindowTest() override { UIGlobal::CloseAllUI(); }

  static std::string Told() { return std::exchange(told, ""); }
  // The names of the windows in sight.
  static std::string Seen() {
    // Looks like "TestWindow(Stays Two ) ": windows in the order of the root's children, each with
    // its active screens. Windows whose names don't begin with "Test" are passed over.
    std::string names;
    for (const auto& window : engine::Root::Window().Children()) {
      if (!window->Active() || !std::string_view(window->Name).starts_with("Test")) continue;
      names += Format("{0}(", window->Name);
      for (const auto& screen : window->Children())
        if (screen->Active()) names += Format("{0} ", screen->Name);
      names += ") ";
    }
    return names;
  }
};

TEST_F(WindowTest, TheScreenBelowComesBack) {
  Open("One", "hello");
  Open("Two");
  // A message arrives before its screen is shown, and the new screen is shown before the covered
  // one is closed and hidden.
  EXPECT_EQ(Told(), "One:hello One:shown Two:shown One:closed One:hidden ");
  UIGlobal::CloseTopUI();
  EXPECT_EQ(Told(), "Two:closed Two:hidden One:shown ");
  Open("One", Greeting{7});  // opens anew, but lies there only once
  EXPECT_EQ(Told(), "One:hidden One:greeted7 One:shown ");
  // One close is enough to empty the window, which proves that the second opening of One added no
  // second entry. The empty window closes too.
  UIGlobal::CloseTopUI();
  EXPECT_EQ(Seen(), "");
  EXPECT_FALSE(UIGlobal::IsOpen("TestWindow"));
}

TEST_F(WindowTest, ScreensHideWhatTheyCover) {
  for (const char* name : {"One", "Stays", "Two"}) Open(name);
  EXPECT_EQ(Seen(), "TestWindow(Stays Two ) ");
  // HidesAll also takes away the screen that otherwise stays when covered.
  Open("Fails", {.HidesAll = true});
  EXPECT_EQ(Seen(), "TestWindow(Fails ) ");
  Told();
  UIGlobal::CloseElement("TestWindow", "Fails");  // an error as it closes ends nothing else
  // The screens below are back before the closing one is told. Its error comes after "closed", and
  // "hidden" still follows.
  EXPECT_EQ(Told(), "Stays:shown Two:shown Fails:closed Fails:hidden ");
  UIGlobal::CloseElement("TestWindow", "Stays");  // from the middle
  // One stays hidden, since Two still covers it.
  EXPECT_EQ(Seen(), "TestWindow(Two ) ");
  UIGlobal::CloseTopUI();
  EXPECT_EQ(Seen(), "TestWindow(One ) ");
}

TEST_F(WindowTest, TheBackKeyClosesWhatItMay) {
  UIGlobal::OpenWindowByCategory(WindowCategory::MainUI);
  Open("Refuses");
  UIGlobal::OpenWindow("TestMenu");
  UIGlobal::OpenWindow("TestMenu");  // twice, but closed at once
  UIGlobal::CloseTopUI();
  // The menu went with the first call. This one meets the screen whose CloseCheck says no, and
  // doesn't go on to the field behind it.
  UIGlobal::CloseTopUI();
  EXPECT_EQ(Seen(), "TestField() TestOther(Refuses ) ");
  UIGlobal::CloseWindow("TestOther");
  UIGlobal::CloseTopUI();  // asks whether to leave the field
  EXPECT_EQ(Seen(), "TestField() ");

  Open("One");
  UIGlobal::OpenWindow("TestLoading");
  // The loading window takes the back key without closing, so One stays open. CloseAllUI spares
  // the loading window as well.
  UIGlobal::CloseTopUI();
  EXPECT_EQ(Seen(), "TestField() TestWindow(One ) TestLoading() ");
  UIGlobal::CloseAllUI();
  EXPECT_EQ(Seen(), "TestLoading() ");
}

TEST_F(WindowTest, TheBackKeyAsksPopupsFirst) {
  using enum SystemPopup::Back;
  auto& toast = Popup<TestPopup<3, Ignore>>();
  auto& question = Popup<TestPopup<2, CloseAble>>();
  auto& error = Popup<TestPopup<1, Blocked>>();
  Open("One");
  toast.Open();
  question.Open();
  error.Open();
  // Popups are asked by depth, not by the order of opening: the toast at 3 is passed over, and the
  // question at 2 closes although the error was opened later.
  UIGlobal::CloseTopUI();
  EXPECT_FALSE(question.Object().Active());
  // Now the error at depth 1 is next. It stays and also keeps the key from the screen below.
  UIGlobal::CloseTopUI();
  EXPECT_TRUE(error.Object().Active() && toast.Object().Active());
  error.Close();
  EXPECT_EQ(Seen(), "TestWindow(One ) ");
  // The toast is still open, but as it ignores the key, the screen closes.
  UIGlobal::CloseTopUI();
  EXPECT_EQ(Seen(), "");
}

TEST_F(WindowTest, BackToMainClosesOtherWindows) {
  UIGlobal::OpenWindowByCategory(WindowCategory::MainUI);
  UIGlobal::OpenWindow("TestMenu");
  Open("Refuses");
  Open("One", {.BackToMain = true});
  EXPECT_EQ(Seen(), "TestField() TestMenu() TestWindow(One ) ");
}

TEST_F(WindowTest, AFocusWindowHasAllToItself) {
  UIGlobal::OpenWindowByCategory(WindowCategory::MainUI);
  Open("Refuses");
  UIGlobal::OpenFocusWindow("TestWindow", "One");
  EXPECT_EQ(Seen(), "TestWindow(One ) ");
  // The back key doesn't end the focus; only CloseFocusWindow does.
  UIGlobal::CloseTopUI();
  UIGlobal::OpenWindow("TestMenu");
  EXPECT_EQ(Seen(), "TestWindow(One ) TestMenu() ");
  UIGlobal::CloseFocusWindow();
  // The field returns, but neither the menu opened meanwhile nor the screen that was open before.
  EXPECT_EQ(Seen(), "TestField() ");
  // A screen that doesn't exist starts no focus, so the field isn't hidden for nothing.
  UIGlobal::OpenFocusWindow("TestWindow", "Nothing");
  EXPECT_EQ(Seen(), "TestField() ");
  EXPECT_FALSE(UIGlobal::FocusWindowIsOpened());
}

TEST_F(WindowTest, EventsReachHiddenScreens) {
  Open("One");
  Open("Two");
  Open("Refuses");
  Told();
  // One lies hidden below Two and throws at this greeting. The others still have to hear it.
  Broadcast(Greeting{1});
  EXPECT_EQ(Told(), "One:greeted1 Two:greeted1 Refuses:greeted1 ");
  SendTo("TestOther", Greeting{2});
  EXPECT_EQ(Told(), "Refuses:greeted2 ");
}

TEST_F(WindowTest, ReopenedWhileItFadesItStays) {
  const auto window = UIGlobal::OpenWindow("TestFading");
  for (int i = 0; i < 60; ++i) engine::Scene::RunFrame(0.02f);
  UIGlobal::CloseWindow("TestFading");
  // One frame into the fade the window is still in sight, so the next opening meets it half
  // closed.
  engine::Scene::RunFrame(0.02f);
  EXPECT_EQ(Seen(), "TestFading() ");
  UIGlobal::OpenWindow("TestFading");
  for (int i = 0; i < 60; ++i) engine::Scene::RunFrame(0.02f);
  EXPECT_EQ(Seen(), "TestFading() ");
  // Opening again has to undo the fade as well, or the window would stay there half transparent.
  EXPECT_EQ(window->Object().GetComponent<engine::Panel>()->Alpha, 1);
  UIGlobal::CloseWindow("TestFading");
  for (int i = 0; i < 60; ++i) engine::Scene::RunFrame(0.02f);
  EXPECT_EQ(Seen(), "");
}

}  // namespace
