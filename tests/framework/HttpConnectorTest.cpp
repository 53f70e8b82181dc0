/*
 * Sends requests to a local server and checks what the connector tells of success, an error
 * status, replacement and time-out. The server echoes method and body, so each answer shows what
 * really arrived. A test starts a request and steps the world until the connector is no longer
 * connecting.
 */
#include "framework/HttpConnector.h"

#include "../ui/MenuFixture.h"
#include "HttpServer.h"

namespace {

struct HttpConnectorTest : MenuTest {
  void Wait() {
    while (connector->IsConnecting()) world.Step(1, 1);
  }

  HttpServer server{[](const HttpServer::Request& request) -> HttpServer::Reply {
    // Pauses for a minute, so a request for this path is still open whenever a test interrupts it
    // or lets it time out.
    if (request.path == "/slow") return {.body = "late", .pauseMilliseconds = 60'000};
    return {.status = request.path == "/missing" ? 404 : 200, .body = request.method + " " + request.body};
  }};
  HttpConnector* connector = Add<HttpConnector>();
};

TEST_F(HttpConnectorTest, TellsOfOneRequestAtATime) {
  const HttpConnector::Bytes body{'a', 'b'};
  const struct {
    std::function<void()> start;
    const char* answer;
  } cases[] = {{[&] { connector->GET(server.Url("/"), {{"X-Club", "Varo"}}); }, "GET "},
               {[&] { connector->POST(server.Url("/"), body); }, "POST ab"},
               {[&] { connector->POST(server.Url("/"), {}); }, "POST "},
               {[&] { connector->PUT(server.Url("/"), body); }, "PUT ab"},
               {[&] { connector->DELETE(server.Url("/")); }, "DELETE "}};
  for (const auto& c : cases) {
    c.start();
    // The code is reset at the start, so the previous request's 200 must not show through.
    EXPECT_EQ(connector->GetResponseCode(), -1);
    Wait();
    EXPECT_TRUE(connector->IsSuccess()) << c.answer << connector->GetErrorMessage();
    EXPECT_EQ(connector->GetDataToText(), c.answer);
    EXPECT_EQ(connector->GetDownloadProgress(), 100);
  }
  EXPECT_NE(server.requests()[0].headers.find("X-Club: Varo\r\n"), std::string::npos);

  // The second takes the place of the first.
  connector->GET(server.Url("/slow"));
  world.Step(2, 2);
  connector->GET(server.Url("/missing"));
  // Ends long before the slow answer could come, and the 404 must be the second request's.
  Wait();
  EXPECT_TRUE(connector->IsError());
  EXPECT_EQ(connector->GetResponseCode(), 404);
  EXPECT_NE(connector->GetErrorMessage(), "");

  // Unlike a 404, which has a code and a message, a time-out leaves the code at -1 and the data
  // empty.
  world.scene().FindComponent<SystemConfig>()->networkTimeOut = 10;
  connector->GET(server.Url("/slow"));
  Wait();
  EXPECT_TRUE(connector->IsTimeOut());
  EXPECT_EQ(connector->GetResponseCode(), -1);
  EXPECT_TRUE(connector->GetData().empty());
  // A blank becomes %20 and not a plus, and ö becomes its two UTF-8 bytes.
  EXPECT_EQ(HttpConnector::EncodeURL("a b&ö"), "a%20b%26%C3%B6");
}

}  // namespace
