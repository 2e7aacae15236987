#include <gmock/gmock.h>

#include "engine/base/Log.h"
#include "game/foundation/net/HttpMessages.h"
#include "game/foundation/net/Router.h"

namespace TobuKit {
namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(Uri, Encodes) {
  EXPECT_EQ(UriEncode::Encode("a b/~é"), "a%20b%2F~%C3%A9");
  EXPECT_EQ(UriEncode::Encode("/a(b)?", true), "/a(b)%3F");
  EXPECT_EQ(UriEncode::EncodeRfc1738("~"), "%7E");
  EXPECT_EQ(UriEncode::Decode("a%20b+%C3%A9%4%zz%"), "a b+é%4%zz%");
  EXPECT_EQ(VirtualPath::Combine({"a", "", "b"}), "a/b");
  EXPECT_THAT(VirtualPath::Split("/a//b/"), ElementsAre("a", "b"));
  EXPECT_THAT(QueryString::Parse("https://x/?x=1&y&X=2=3"),
              ElementsAre(Pair("x", ElementsAre("1", "2=3")), Pair("y", ElementsAre(""))));
  EXPECT_THAT(QueryString::Parse(""), ElementsAre(Pair("", ElementsAre(""))));
}

TEST(HttpDate, ParsesAllFormats) {
  const Engine::DateTime time(std::chrono::seconds(784111777));
  EXPECT_EQ(HttpDate::Format(time), "Sun, 06 Nov 1994 08:49:37 GMT");
  for (const char* text : {"Sun, 06 Nov 1994 08:49:37 GMT", "Sunday, 06-Nov-94 08:49:37 GMT",
                           "Sun Nov  6 08:49:37 1994", "Sun Nov 06 08:49:37 1994"}) {
    EXPECT_EQ(HttpDate::TryParse(text), time) << text;
  }
  for (const char* text : {"0", "Sun, 06 Nov 99999 08:49:37 GMT"}) EXPECT_FALSE(HttpDate::TryParse(text)) << text;
  EXPECT_THROW(HttpDate::Parse("soon"), std::invalid_argument);
}

TEST(HttpRequest, KeepsHeaders) {
  HttpRequest request("GET", "/");
  request.AddHeader("a", "1");
  request.AddHeader("a", "2");
  EXPECT_TRUE(request.ContainsHeaderField("a", "2"));
  request.SetHeader("a", "x\t(\"\\)", true);
  EXPECT_THAT(request.Headers(), ElementsAre(Pair("a", ElementsAre("x [' ]"))));
  EXPECT_EQ(request.GetHeader("b"), "");
}

TEST(HttpResponse, ReadsCachingHeaders) {
  const auto now = HttpDate::Parse("Sun, 06 Nov 1994 08:49:37 GMT");
  Engine::Time::SetClock([&] { return now; });
  const std::string later = "Sun, 06 Nov 1994 08:50:37 GMT", earlier = "Sun, 06 Nov 1994 08:48:37 GMT";
  struct Case {
    int status;
    HttpResponse::HeaderTable headers;
    bool isCacheable;
    std::optional<int> seconds;  // seconds until the response expires
  };
  const Case cases[] = {
      {200, {{"ETag", "x"}, {"Cache-Control", "private, max-age=90"}, {"Expires", earlier}}, true, 90},
      {200, {{"ETag", "x"}, {"Cache-Control", "private"}, {"Expires", later}}, true, 60},
      {200, {{"ETag", "x"}, {"Expires", earlier}}, false, -60},
      {200, {{"ETag", "x"}, {"Expires", "0"}}, true, {}},
      {200, {{"ETag", "x"}, {"Cache-Control", "max-age=99999999999999999999"}}, true, {}},
      {200, {{"ETag", "x"}, {"Cache-Control", "no-cache, max-age=60"}}, false, {}},
      {200, {{"Expires", later}}, false, 60},
      {404, {{"ETag", "x"}, {"Expires", later}}, false, {}},
  };
  Engine::Log::SetConsole(false);
  for (const auto& [status, headers, isCacheable, seconds] : cases) {
    const HttpResponse response("", headers, status);
    EXPECT_EQ(response.IsCacheable(), isCacheable) << testing::PrintToString(headers);
    EXPECT_EQ(response.Expires(), seconds ? std::optional(now + std::chrono::seconds(*seconds)) : std::nullopt);
  }
  Engine::Log::SetConsole(true);

  HttpResponse response("a\nb", cases[0].headers, 200);
  response.Data();
  HttpResponse loaded = HttpResponse::Load(response.Save());
  EXPECT_EQ(loaded.AccessCount(), 1);
  EXPECT_EQ(loaded.Data(), "a\nb");
  EXPECT_EQ(loaded.StatusClass(), 2);
  EXPECT_EQ(loaded.Expires(), response.Expires());
  EXPECT_EQ(loaded.Headers(), response.Headers());
  Engine::Time::SetClock(nullptr);
}

TEST(Router, FindsRoutes) {
  Router<int> router, inner("api/*");
  inner.Add("*", "*/today", 4);
  router.Add("item/:id", 1);
  router.Add("GET", "item/new", 2);
  router.Add("item/new", 3);
  router.Add(std::make_shared<Router<int>>(inner));
  router.Add(Route<int>::Post() / "a" / Route<int>::Param("b") | 5);
  EXPECT_THROW(router.Add("GET", "item/new", 6), std::invalid_argument);

  struct Case {
    const char *method, *path;
    int value;  // 0 if no route matches
    RouteBase::Parameters parameters;
  };
  const Case cases[] = {
      {"GET", "/item/42", 1, {{"id", "42"}}},
      {"GET", "item/new", 2, {}},
      {"POST", "item/new", 3, {}},
      {"GET", "item/42/x", 0, {}},
      {"GET", "api/x/today", 4, {}},
      {"GET", "api/today", 0, {}},
      {"POST", "a/c", 5, {{"b", "c"}}},
      {"GET", "a/c", 0, {}},
  };
  for (const auto& [method, path, value, expected] : cases) {
    RouteBase::Parameters parameters;
    const auto* route = router.Route(method, path, parameters);
    EXPECT_EQ(route ? route->Value : 0, value) << path;
    EXPECT_EQ(parameters, expected) << path;
  }
}

}  // namespace
}  // namespace TobuKit
