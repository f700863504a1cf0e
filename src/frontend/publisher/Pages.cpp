// The publisher's pages, and other networks.
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/publisher/Lumo.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/publisher/Sdk.h"
#include "frontend/shell/ProjectEnvironments.h"

namespace Log = Logger::Log;

namespace {

// For requests that take a listener when the game has no use for the answer.
const auto Ignore = [](std::string_view, const std::string&) {};

// The game's id is filled in by default, so callers name only the character and the questions they
// want.
struct HelpInfo {
  Str GameID = ProjectEnvironments::PublisherGameId, CharacterName;
  Seq<Str> questionInfos;
  FIELDS(GameID, CharacterName, questionInfos)
};
// ShowWeb fills in the first two by position and leaves both flags false. New fields belong at the
// end.
struct WebInfo {
  Str url, title;
  bool fullScreen{}, eventWeb{};
  FIELDS(url, title, fullScreen, eventWeb)
};
struct WebRequest {
  Str url;
  Dict<Str, Str> requestHeader{empty};
  Seq<Str> webLinkURLs{empty};
  FIELDS(url, requestHeader, webLinkURLs)
};
// Filled by position in ShowInAppWebView: margins of 40 and 20 become left 40, top 20, right 40,
// bottom 20.
struct Margins {
  int32_t left{}, top{}, right{}, bottom{};
  FIELDS(left, top, right, bottom)
};
struct WebSettings {
  Margins margins;
  FIELDS(margins)
};

// The one page view inside the game; null while none is open.
Ref<engine::PlatformObject> webView;

// Headers that tell a page which user and character asks.
Dict<Str, Str> Headers() {
  // Put together anew for each ShowInAppWebView, so a page gets the token that holds at that time.
  // Without a user the headers stay empty, and world and character are left out too.
  Dict<Str, Str> headers{empty};
  if (const auto& user = Lumo().User) {
    headers.Set("x-lumo-wyqsn", Format("{0}", user->wyqsn));
    headers.Set("x-lumo-wyqacode", user->wyqaCode);
    headers.Set("x-lumo-wyqtoken", user->wyqToken);
    headers.Set("x-lumo-country", EnumName(static_cast<WYQA::WYQCountry>(WYQA::Call("getCountry").Whole)));
    headers.Set("x-lumo-language", Lumo().LanguageCode);
    headers.Set("x-lumo-os", IsIPhone ? "IPhonePlayer" : "Android");
    const int32_t slot = client().LastPlayedCharacterSlot;
    // The last slot played may have no character in this family; the header is then left out
    // rather than sent with a wrong slot.
    if (client().FamilyData->Chars->GetOrDefault(slot)) headers.Set("x-mvor-charslot", Format("{0}", slot));
    if (const Str& world = ClientLib::Globals::WorldName; !world.empty()) headers.Set("x-mvor-worldname", world);
  }
  return headers;
}

}  // namespace

// Opens the view if there is none, otherwise shows the new address in the open one. Margins count
// only when the view is created: to change them, it has to be closed first.
void ShowInAppWebView(int32_t marginX, int32_t marginY, const Str& address, const Seq<Str>& links) {
  if (const auto views = webView ? nullptr : engine::Platform::Find("wyqa.ZQXPWeb"))
    webView = views->Call("create", {WYQA::Activity(), Str(Json::Encode(WebSettings{{marginX, marginY, marginX, marginY}}))}).Object;
  // Still null if the platform object wasn't found or gave no view; then nothing is shown.
  if (!webView) return;
  WebRequest request{address, Headers()};
  for (const Str& link : links)
    if (!link.empty()) request.webLinkURLs.Add(link);
  Log::Warn("Publisher", "[ShowInAppWebView] {0}", address);
  webView->Call("showWithRequest", {Str(Json::Encode(request))});
}
void CloseInAppWebView() {
  // webView is emptied before the view is told to close, so IsInAppWebViewOpen already says no
  // during that call. Closing twice does nothing.
  if (const auto view = std::exchange(webView, nullptr)) view->Call("close");
}
bool IsInAppWebViewOpen() { return static_cast<bool>(webView); }

void ShowPublisherNotice() {
  if (IsPhone()) WYQA::Show("showNotice", WYQA::Listener(Ignore));
}
void ShowFAQ() {
  if (IsPhone()) WYQA::Show("showFAQ");
}
// Names the two facts the help center should ask for along with the character.
void ShowHelpCenter(const Str& character) {
  if (IsPhone())
    WYQA::Show("showHelpCenter", Str(Json::Encode(HelpInfo{.CharacterName = character, .questionInfos = {"GameVersion", "CHRACTERID"}})));
}
void ShowPlate(int32_t group) {
  if (!IsPhone()) return;
  // Pushes can be chosen there, too.
  const auto closed = WYQA::Listener([](std::string_view operation, const std::string&) {
    // Other operations of the plate are passed over; only its closing fetches the push choices
    // again, as the player may have changed them.
    if (operation == "onClose") GetPushPolicy();
  });
  // The others are for data that is saved, brought back, and for whatever else is done there.
  WYQA::Show("showPlate", group, Str(Json::Encode(HelpInfo{.CharacterName = "Lumo"})), closed, WYQA::Listener(Ignore),
             WYQA::Listener(Ignore), WYQA::Listener(Ignore));
}
void ShowWeb(const Str& address, const Str& title) {
  // Who listens to its end, and to links of the game's own.
  if (IsPhone()) WYQA::Show("showWeb", Str(Json::Encode(WebInfo{address, title})), WYQA::Listener(Ignore), WYQA::Listener(Ignore));
}
void CloseWeb() {
  if (IsPhone()) WYQA::Show("closeWeb");
}

void Share() {
  if (IsPhone()) WYQA::Show("share", "title", "description", ProjectEnvironments::PublisherHomePage, WYQA::Listener(Ignore));
}
void ShowOfferwall() {
  if (IsPhone()) WYQA::Show("showOfferwall", WYQA::Listener(Ignore));
}
void SnsConnect(int32_t kind) {
  if (IsPhone()) WYQA::Show("snsConnect", kind, WYQA::Listener(Ignore));
}
void SnsDisconnect(int32_t kind) {
  if (IsPhone()) WYQA::Show("snsDisconnect", kind, WYQA::Listener(Ignore));
}
void GetSnsConnectionStatus() {
  if (IsPhone()) WYQA::Show("getSnsConnectionStatus", WYQA::Listener(Ignore));
}
void GetSnsTokenList() {
  if (IsPhone()) WYQA::Show("getSnsTokenList", WYQA::Listener(Ignore));
}
void GetSnsUserInfo() {
  // Asks for Facebook alone, while the connecting calls above take the network from the caller.
  if (IsPhone()) WYQA::Show("getSnsUserInfo", static_cast<int32_t>(WYQA::FaceBook), WYQA::Listener(Ignore));
}
void GetFriends(int32_t kind) {
  if (IsPhone()) WYQA::Call("getFriends", kind, 0, "friends", WYQA::Listener(Ignore));
}

namespace {
// The id sits one level down, in result, beside the error fields inherited from ZQXPResult.
struct AdIdResult : WYQA::ZQXPResult {
  struct Set {
    Str adId = "";
    FIELDS(adId)
  } result;
  FIELDS_OF(ZQXPResult, result)
};
}  // namespace
// Called by GetUserInfo after each successful load of the user. The id arrives later, so
// Lumo().AdvertisingId may still be empty when this returns.
void GetAdvertisingId() {
  if (!IsPhone()) return;
  WYQA::Call("getAdvertisingId", WYQA::Answers<AdIdResult>([](const AdIdResult& answer) {
               // A failed answer keeps the id known before; the log line below is written either
               // way.
               if (answer.errorCode == WYQA::Success) Lumo().AdvertisingId = answer.result.adId;
               Log::Info("Publisher", "GetAdvertisingId - ({0}), {1}", answer.errorCode, answer.errorText);
             }));
}
