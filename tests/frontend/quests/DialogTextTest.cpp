#include "client/World/FieldObject.h"
#include "frontend/kit/Tables.h"
#include "frontend/quests/DialogText.h"
#include "tests/support/Screens.h"

namespace {

struct DialogTextTest : Tests::Screens {
  // The pages as one text: what is said, then how.
  std::string Read(const Str& columns) {
    tables.Add(R"(<idspace id="Item"><class ClassId="1" ClassName="Ore" Name="(25)Iron"/></idspace>)");
    tables.Add(R"(<idspace id="Npc"><class ClassId="1" ClassName="Wolf" Name="Wolf" ObjectAttribute="mon"/></idspace>)");
    tables.Add(Format(R"(<idspace id="DIALOG"><class ClassId="1" ClassName="Talk" {0}/></idspace>)", columns));
    std::string pages;
    for (const auto& page : ViewModel::ReadDialog(*FindRow("DIALOG", "Talk")))
      pages += Format("<{0}> {1} {2} {3} {4}\n", page.Text, page.FontSize, page.Emoticon, page.IsCameraShake, page.SoundClassName);
    return pages;
  }
};

TEST_F(DialogTextTest, PagesSayWhatAndHow) {
  tables.Add(R"(<idspace id="PC"><class ClassId="1" ClassName="Warrior"/></idspace>)");
  client.Player = Ref<ClientLib::FieldObject>::New(IES::IESTableManager::GetClass("PC", 1), 1, client);
  client.Player->Name = "Ann";
  EXPECT_EQ(Read(R"(Text1="Hello {PlayerName}{Friend}{np}(30)(Emoticon_Laugh)Bye (0) (see above) {open" Text2="" Text4="never")"),
            "<Hello Ann> 20  False \n<Bye (0) (see above) {open> 30 Emoticon_Laugh: False \n<> 20  False \n");
  client.Player = nullptr;
}

TEST_F(DialogTextTest, NamesBecomeLinks) {
  EXPECT_EQ(Read(R"(Text1="[ff0000]Bring[-] [Item,Ore] [Item,Lost]{np}(Sound:Voice_01)(CameraShake)[Npc,Wolf](Sound)!")"),
            "<[ff0000]Bring[-] [url=Item,Ore][u][c][378cff]Iron[-][/c][/u][/url] [Item,Lost]> 25  False \n"
            "<[url=Npc,Wolf][u][c][ff4b1b]Wolf[-][/c][/u][/url]!> 20  True Voice_01\n");
}

}  // namespace
