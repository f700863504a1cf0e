#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "services/LocalServices/HttpServer.h"
#include "services/WebRequestHelper/Http.h"

namespace {

using namespace WebRequestHelper;
using LocalServices::HttpServer;

TEST(Http, SendsMethodPathHeadersAndBodyAsGiven) {
  std::vector<HttpServer::Request> seen;
  HttpServer server([&](const HttpServer::Request& request) {
    seen.push_back(request);
    return HttpServer::Answer{request.Path == "/base/missing" ? 404 : 200, "{\"text\":\"한\"}"};
  });
  HttpClient client(server.Url() + "/base/");
  client.DefaultHeaders.Set("World", "dev");
  client.DefaultHeaders.Add("Empty", "");
  client.Authenticator.AccessToken = "token 1";

  HttpRequest post{Method::PUT, "/account", {}, {}, "{\"a\":1}", "application/json"};
  post.Headers.Add("authorization", "replaced");
  const HttpResponse answer = client.Execute(post);
  EXPECT_EQ(answer.Status, ResponseStatus::Completed);
  EXPECT_EQ(answer.StatusCode, HttpStatusCode::OK);
  EXPECT_EQ(answer.StatusDescription, "OK");
  EXPECT_EQ(answer.Content, "{\"text\":\"한\"}");
  EXPECT_EQ(answer.ContentType, "application/json");

  const HttpResponse missing = client.Execute({Method::DELETE, "missing", "Name=a%20b&Empty="});
  EXPECT_EQ(missing.StatusCode, HttpStatusCode::NotFound);
  EXPECT_EQ(missing.StatusDescription, "Not Found");

  ASSERT_EQ(seen.size(), 2u);
  EXPECT_EQ(seen[0].Method + seen[0].Path, "PUT/base/account");
  EXPECT_EQ(seen[0].Body, "{\"a\":1}");
  EXPECT_EQ(seen[0].Header("World"), "dev");
  EXPECT_EQ(seen[0].Header("Authorization"), "token 1");
  EXPECT_EQ(seen[0].Header("Content-Type"), "application/json");
  EXPECT_EQ(seen[1].Method + seen[1].Path, "DELETE/base/missing");
  EXPECT_EQ(seen[1].Body, "");
  EXPECT_EQ(seen[1].Query, "Name=a%20b&Empty=");
}

TEST(Http, AnEndlessAnswerIsNoAnswer) {
  HttpServer server([](const HttpServer::Request&) { return HttpServer::Answer{200, std::string(65 << 20, ' ')}; });
  HttpClient client(server.Url());
  client.TimeoutMilliseconds = 300'000;  // a busy machine takes its time for 64 MB
  const HttpResponse response = client.Execute({Method::GET, "/"});
  EXPECT_EQ(response.Status, ResponseStatus::Error);
  EXPECT_EQ(response.ErrorMessage, "The answer is longer than 64 MB.");
  EXPECT_EQ(response.Content, "");
}

TEST(Http, DownloadsEndOnlyWhenNothingComes) {
  std::atomic<bool> hasCome = false;
  HttpServer slow([&](const HttpServer::Request&) {
    hasCome.wait(false);
    return HttpServer::Answer{200, "file"};
  });
  HttpClient client(slow.Url());
  client.TimeoutMilliseconds = 1;
  const HttpExchange file = client.Download({}, 4, 600), silent = client.Download({}, 4, 1);
  silent.Wait();
  EXPECT_EQ(silent.Response().Status, ResponseStatus::TimedOut);
  EXPECT_FALSE(file.Done());
  hasCome = true;
  hasCome.notify_all();
  file.Wait();
  EXPECT_EQ(file.Response().Status, ResponseStatus::Completed);
  EXPECT_EQ(file.Response().Content, "file");

  const HttpExchange tooLong = client.Download({}, 3);
  tooLong.Wait();
  EXPECT_EQ(tooLong.Response().ErrorMessage, "The file is longer than it should be.");
}

TEST(Http, EveryExchangeEndsAlsoWithoutAnAnswer) {
  HttpServer slow([](const HttpServer::Request&) {
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    return HttpServer::Answer{};
  });
  HttpExchange late, refused;
  {
    HttpClient client(slow.Url());
    client.TimeoutMilliseconds = 50;
    late = client.Send({Method::GET, "/"});
    client.BaseUrl = "http://127.0.0.1:1";
    refused = client.Send({Method::GET, "/"});
  }
  late.Wait();
  refused.Wait();
  EXPECT_EQ(late.Response().Status, ResponseStatus::TimedOut);
  EXPECT_EQ(late.Response().StatusCode, HttpStatusCode{});
  EXPECT_EQ(refused.Response().Status, ResponseStatus::Error);
  EXPECT_FALSE(refused.Response().ErrorMessage.empty());
}

}  // namespace
