// Files, jobs, web requests and the device: what the game asks of the machine below it.
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

#include <cstdlib>

#include "../TemporaryFolder.h"
#include "HttpServer.h"
#include "engine/Device.h"
#include "engine/Executor.h"
#include "engine/Files.h"
#include "engine/Scene.h"
#include "engine/Touch.h"
#include "engine/TouchReplay.h"
#include "engine/WebRequest.h"
#include "engine/World.h"
#include "partner/CustomDownloadHandlerScript.h"

using namespace Orvane;

using namespace engine;

namespace {

// Records the pauses and resumes it is told of, in their order.
struct PauseListener final : Component {
  DECLARE_CLASS()
  void HandlePause(bool paused) override { told += paused ? "pause " : "resume "; }
  std::string told;
};
DEFINE_CLASS(PauseListener, Component, "PauseListener")

void Finish(WebRequest& request) {
  while (!request.done()) WebRequest::Advance(0.01);
}

}  // namespace

TEST(FilesTest, WritesReadsAndSparesWhatStandsAtTheTarget) {
  TemporaryFolder folder;
  const std::string a = folder.path + "a", b = folder.path + "b";
  EXPECT_FALSE(Files::Read(a));
  EXPECT_TRUE(Files::Write(a, "a longer text"));
  // The shorter text must leave nothing of the longer one behind it.
  EXPECT_TRUE(Files::Write(a, "text"));
  EXPECT_EQ(Files::ReadText(a), "text");
  EXPECT_TRUE(Files::Write(b + ".new", "cut off")) << "what a killed program may leave";
  // Replace has to succeed although a leftover with the suffix .new lies beside the target, and
  // the count below shows that the leftover is gone.
  EXPECT_TRUE(Files::Replace(b, "other"));
  // Copy and Move never overwrite, so b keeps its text.
  EXPECT_FALSE(Files::Copy(a, b));
  EXPECT_FALSE(Files::Move(a, b));
  EXPECT_FALSE(Files::Move(folder.path + "missing", folder.path + "c"));
  EXPECT_EQ(Files::ReadText(b), "other");
  EXPECT_TRUE(Files::Copy(a, folder.path + "c"));
  EXPECT_TRUE(Files::Move(a, folder.path + "d"));
  EXPECT_FALSE(Files::Exists(a));
  // Writing does not create missing folders.
  EXPECT_FALSE(Files::Write(folder.path + "missing/a", "text"));
  EXPECT_FALSE(Files::Read(folder.path)) << "a folder is no file";
  // What remains is b, c and d, since a was moved.
  EXPECT_EQ(Files::List(folder.path).size(), 3u) << "no temporary file stays";

  EXPECT_TRUE(Files::SetReadOnly(b, true));
  EXPECT_TRUE(Files::IsReadOnly(b));
  // A read-only file refuses new content but can still be deleted.
  EXPECT_FALSE(Files::Replace(b, "new"));
  EXPECT_TRUE(Files::Delete(b));
  EXPECT_FALSE(Files::Delete(b));
  // The slash at the end must not hide the name that starts with a dot.
  EXPECT_TRUE(Files::IsHidden(folder.path + ".hidden/"));
  const auto age = std::chrono::system_clock::now() - Files::CreationTime(folder.path + "c").value();
  EXPECT_LT(std::chrono::abs(age), std::chrono::minutes(1));
}

TEST(FilesTest, ListsFilesBeforeSubfoldersAndDeletesTrees) {
  TemporaryFolder folder;
  const std::string root = folder.path + "tree";
  EXPECT_TRUE(Files::CreateFolder(root + "/a/deep/"));
  // The result tells whether a folder was made, so one that exists gives false, with or without
  // the slash at the end.
  EXPECT_FALSE(Files::CreateFolder(root + "/a/deep"));
  for (const char* name : {"/z", "/b", "/a/x", "/a/deep/y"}) EXPECT_TRUE(Files::Write(root + name, name));
  // A link to a folder above would be walked for ever, and deleting it must not reach through it.
  ASSERT_EQ(symlink(folder.path.c_str(), (root + "/a/up").c_str()), 0);
  // The files of a folder come sorted and before those of its subfolders, and the link does not
  // appear.
  EXPECT_EQ(Files::List(root), (std::vector<std::string>{root + "/b", root + "/z", root + "/a/x", root + "/a/deep/y"}));
  EXPECT_TRUE(Files::SetReadOnly(root + "/a/x", true));
  // On Unix nothing can be removed from a folder without write permission, so DeleteFolder has to
  // lift it first.
  EXPECT_TRUE(Files::SetReadOnly(root + "/a", true));
  EXPECT_TRUE(Files::DeleteFolder(root));
  EXPECT_FALSE(Files::DeleteFolder(root));
  // The link pointed here, so this folder would be gone if deleting had followed it.
  EXPECT_TRUE(Files::ExistsFolder(folder.path));
}

TEST(FilesTest, StreamsReadPiecesUpToTheEnd) {
  TemporaryFolder folder;
  ASSERT_TRUE(Files::Write(folder.path + "a", "0123456789"));
  auto stream = Files::Stream::Open(folder.path + "a");
  ASSERT_TRUE(stream);
  uint8_t piece[8];
  EXPECT_EQ(stream->Read(piece), 8u);
  // Only 2 of the 10 bytes are left. A short read is no error, and 0 marks the end.
  EXPECT_EQ(stream->Read(piece), 2u);
  EXPECT_EQ(stream->Read(piece), 0u);
  EXPECT_TRUE(stream->Seek(3));
  // A refused Seek leaves the place as it was, which is why the next read still gives the byte at
  // 3.
  EXPECT_FALSE(stream->Seek(11));
  EXPECT_FALSE(stream->Seek(-1));
  EXPECT_EQ(stream->Read({piece, 1}), 1u);
  EXPECT_EQ(piece[0], '3');
  EXPECT_EQ(stream->position(), 4);
}

TEST(ExecutorTest, JobsRunBesideTheGameAndResultsComeBack) {
  Executor executor(Executor::Mode::Threaded);
  AutoResetEvent first, second;
  // A callback or job on the wrong thread adds 100, so only 1 + 2 = 3 passes.
  int sum = 0;
  // Two jobs that wait for each other need two workers.
  executor.Run([&] { first.Set(), second.Wait(); return OnWorker() && !OnMainThread() ? 1 : 100; }, [&](int n) { sum += n; });
  executor.Run([&] { second.Set(), first.Wait(); return 2; }, [&](int n) { sum += OnMainThread() ? n : 100; });
  // An error in a job does not end the worker. It comes out of RunPosts on the thread that drains.
  executor.Run([] { throw std::runtime_error("broken"); });
  std::string error;
  // Results arrive only through RunPosts, so the executor is drained until nothing is running or
  // waiting.
  while (!executor.idle()) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    try {
      executor.RunPosts();
    } catch (const std::exception& e) {
      error = e.what();
    }
  }
  EXPECT_EQ(sum, 3);
  EXPECT_EQ(error, "broken");
}

TEST(ExecutorTest, PostsKeepTheirOrderAndWaitForTheNextDrain) {
  Executor executor(Executor::Mode::Deterministic);
  std::string log;
  // The inner post is made during a drain and must wait for the next one, or posts that renew
  // themselves would never let it end.
  executor.Post([&] { log += 'a', executor.Post([&] { log += 'd'; }); });
  // Two errors in one drain check that the second is kept and not lost.
  for (int i = 0; i < 2; i++) executor.Post([] { throw std::runtime_error("broken"); });
  executor.Post([&] { log += 'b'; });
  executor.Run([&] { log += OnWorker() ? 'J' : '?'; });
  EXPECT_THROW(executor.RunPosts(), std::runtime_error);
  // The b stands behind the failing posts, so the drain went on past them. The job has not run
  // yet, because in this mode it waits for RunJobs.
  EXPECT_EQ(log, "ab");
  executor.RunJobs();
  EXPECT_THROW(executor.RunPosts(), std::runtime_error) << "each error is told";
  // J comes from RunJobs, and d from the second drain, which also throws the second error.
  EXPECT_EQ(log, "abJd");
  EXPECT_TRUE(executor.idle());

  // The executor is destroyed right after Run, so its destructor has to finish the waiting job.
  bool saved = false;
  { Executor ending(Executor::Mode::Threaded); ending.Run([&] { saved = true; }); }
  EXPECT_TRUE(saved) << "a save that waits at the end of the program is written";
}

TEST(WebRequestTest, EveryRequestEndsWithABodyOrAReason) {
  // The third value of a reply is the length it announces: 1000 promises more than the 9 bytes
  // sent, and -2 announces none.
  HttpServer server([](const HttpServer::Request& request) -> HttpServer::Reply {
    if (request.path == "/short") return {200, "only this", 1000};
    if (request.path == "/open") return {200, "no length", -2};
    if (request.path == "/slow") return {200, std::string(4000, 's'), -1, 4, 20};
    if (request.path == "/moved") return {302, "", -1, 1, 0, "Location: /open\r\n"};
    if (request.path == "/echo") return {200, request.body};
    return {404, "nothing here"};
  });
  TemporaryFolder folder;
  ASSERT_TRUE(Files::Write(folder.path + "a", "a file"));
  // The name is full of characters that mean something in a URL. The path is taken literally, so
  // %41 must not turn into A.
  ASSERT_TRUE(Files::Write(folder.path + "my 50% #1 %41?", "a home folder"));

  const struct {
    std::string url;
    int32_t code;
    // fails covers each error, transport only those without a complete answer. A 404 from the
    // server fails but is no transport error and keeps its body, while /short has code 200 and yet
    // is one.
    bool fails, transport;
    std::string text;
  } cases[] = {
      {server.Url("/open"), 200, false, false, "no length"},
      {server.Url("/slow"), 200, false, false, std::string(4000, 's')},
      {server.Url("/moved"), 200, false, false, "no length"},
      {server.Url("/missing"), 404, true, false, "nothing here"},
      {server.Url("/short"), 200, true, true, "only this"},
      {"http://127.0.0.1:1/", 0, true, true, ""},
      {"file://" + folder.path + "a", 200, false, false, "a file"},
      {"file://" + folder.path + "b", 404, true, false, ""},
      {"file:///" + folder.path + "my 50% #1 %41?", 200, false, false, "a home folder"},
      {"gopher://127.0.0.1/", 0, true, true, ""},
      {"no address", 0, true, true, ""},
  };
  std::vector<std::unique_ptr<WebRequest>> requests;
  for (const auto& c : cases) {
    requests.push_back(WebRequest::Get(c.url));
    // All are sent before the first is waited for, so they are under way side by side.
    requests.back()->Send();
  }
  for (size_t i = 0; i < requests.size(); i++) {
    SCOPED_TRACE(cases[i].url);
    Finish(*requests[i]);
    EXPECT_EQ(requests[i]->responseCode(), cases[i].code);
    EXPECT_EQ(!requests[i]->error().empty(), cases[i].fails) << requests[i]->error();
    EXPECT_EQ(requests[i]->isTransportError(), cases[i].transport);
    EXPECT_EQ(requests[i]->text(), cases[i].text);
  }

  auto post = WebRequest::Post(server.Url("/echo"), {'h', 'i'}, "text/plain");
  // A line break inside a value would begin a header of its own. The check below wants the break
  // dropped and the rest kept in one line.
  post->SetHeader("X-Mark", "one\r\nX-Other: two");
  post->Send();
  Finish(*post);
  EXPECT_EQ(post->text(), "hi");
  const std::string headers = server.requests().back().headers;
  EXPECT_NE(headers.find("X-Mark: oneX-Other: two\r\n"), headers.npos) << headers;
}

TEST(WebRequestTest, BodiesGrowTheirBufferAndNeverPassItsEnd) {
  // The body is longer than two buffers of 1,048,576 bytes, so the handler has to grow beyond the
  // one it was lent.
  std::string body(2'500'000, ' ');
  // Neighbouring bytes differ, so a piece that is lost or put in a wrong place is likely to show
  // in the comparison.
  for (size_t i = 0; i < body.size(); i++) body[i] = static_cast<char>(i * 7);
  HttpServer server([&](const HttpServer::Request& request) -> HttpServer::Reply {
    return {200, body, request.path == "/silent" ? -2 : -1};
  });
  std::vector<uint8_t> chunk(262'144);
  const auto lent = std::make_shared<std::vector<uint8_t>>(1'048'576);

  auto handler = std::make_shared<CustomDownloadHandlerScript>(chunk, lent);
  auto request = WebRequest::Get(server.Url("/"), handler);
  request->Send();
  float last = 0;
  while (!request->done()) {
    WebRequest::Advance(0.01);
    // Progress may stand still but never fall, also when the buffer grows.
    EXPECT_GE(request->progress(), last);
    last = request->progress();
  }
  EXPECT_EQ(request->error(), "");
  EXPECT_EQ(last, 1);
  // Three times 1,048,576 is the first multiple that holds 2,500,000 bytes.
  EXPECT_EQ(handler->GetBytes()->size(), 3u * 1'048'576);
  EXPECT_EQ(handler->GetLength(), static_cast<int32_t>(body.size()));
  EXPECT_TRUE(std::equal(body.begin(), body.end(), handler->GetBytes()->begin(),
                         [](char a, uint8_t b) { return static_cast<uint8_t>(a) == b; }));
  // Growing has to use new memory, because the lent buffer still belongs to the caller.
  EXPECT_EQ(lent->size(), 1'048'576u);

  handler = std::make_shared<CustomDownloadHandlerScript>(chunk, lent);
  // Without an announced length the buffer is not enlarged, so the body stops fitting after
  // 1,048,576 bytes.
  request = WebRequest::Get(server.Url("/silent"), handler);
  request->Send();
  Finish(*request);
  EXPECT_TRUE(request->isTransportError()) << "an unannounced body ends at the buffer's end";
  // The handler has to go on with the lent buffer instead of trying to allocate 2 GB.
  handler->ReceiveContentLength(std::numeric_limits<int32_t>::max());
  EXPECT_EQ(handler->GetBytes(), lent) << "an absurd length gets no memory";
}

TEST(WebRequestTest, RequestsMayBeDroppedAnywhere) {
  HttpServer server([](const HttpServer::Request& request) -> HttpServer::Reply {
    return {200, std::string(100'000, 'x'), -1, 10, request.path == "/slow" ? 10'000 : 5};
  });
  // Destroys its own request from within the delivery of data, so Advance must not touch the
  // request after the handler returns.
  struct Handler : DownloadHandler {
    bool ReceiveData(const uint8_t*, int32_t) override { return request->reset(), true; }
    std::unique_ptr<WebRequest>* request;
  };
  auto handler = std::make_shared<Handler>();
  auto inside = WebRequest::Get(server.Url("/"), handler), running = WebRequest::Get(server.Url("/slow")),
       unsent = WebRequest::Get(server.Url("/"));
  // The address must be set before Send, since ReceiveData uses it with the first piece.
  handler->request = &inside;
  inside->Send();
  running->Send();
  while (inside) WebRequest::Advance(0.01);
  // Disposing of a running request ends it with an error, so whoever polls done() does not wait
  // for ever.
  running->Dispose();
  EXPECT_TRUE(running->done());
  EXPECT_NE(running->error(), "");
  // Advancing once more checks that nothing of the dropped requests is still listed.
  WebRequest::Advance();
}

namespace {
/// The tests may have run before in this process.
void Forget(const std::string& permission) { Files::Delete(Files::PersistentFolder() + "/allowed." + permission); }
}  // namespace

TEST(DeviceTest, QuestionsAndKeyboardsAreAnsweredWithoutAWindow) {
  World world;
  Device& device = Device::Current();
  const auto keyboard = device.OpenKeyboard("Ann");
  // Stands for what a player would type, and is taken over at the next step.
  device.typed = "Bea";
  Forget("pictures");
  device.AskPermissions({"pictures"});
  // Nothing may be answered inside the call itself, so both answers are still open before the
  // world steps.
  EXPECT_FALSE(keyboard->done || device.HasPermission("pictures"));
  world.Step(0, 1);
  EXPECT_TRUE(keyboard->done && !keyboard->visible && device.HasPermission("pictures"));
  EXPECT_EQ(keyboard->text, "Bea");

  device.grantsPermissions = false;
  device.AskPermissions({"camera"});
  world.Step(0, 1);
  EXPECT_FALSE(device.HasPermission("camera"));

  EXPECT_GT(device.FreeStorage("/"), 0);
  // A set value replaces the real free space from here on.
  device.freeStorage = 50.0f;
  EXPECT_EQ(device.FreeStorage("/"), 50);
}

TEST(DeviceTest, WhatWasAllowedStaysSoAfterANewStart) {
  Forget("album");
  // The first round finds nothing allowed and asks. The second, in a new world, must find the
  // answer without asking.
  for (const bool allowed : {false, true}) {
    World world;
    EXPECT_EQ(Device::Current().HasPermission("album"), allowed);
    Device::Current().AskPermissions({"album"});
    world.Step(0, 1);
  }
}

TEST(DeviceTest, AQuestionOfTheSystemPausesAllAndLiftsTheFingers) {
  World world;
  auto* listener = world.scene().Create("hidden")->AddComponent<PauseListener>();
  // Neither a disabled component nor a hidden object may miss a pause.
  listener->SetEnabled(false);
  listener->sceneObject()->SetActive(false);
  world.touches().Post({3, TouchPhase::Began, {10, 20}});
  world.Step(0, 1);
  Device::Current().AskPermissions({"pictures"});
  world.Step(0, 1);
  // The question is asked and answered within one step, so both calls have arrived.
  EXPECT_EQ(listener->told, "pause resume ");
  world.Step(0, 1);
  ASSERT_EQ(world.touches().touches().size(), 1u);
  // The finger that was down is cancelled in the step after the question, shown once in that
  // phase, and gone one step later.
  EXPECT_EQ(world.touches().touches()[0].phase, TouchPhase::Cancelled);
  world.Step(0, 1);
  EXPECT_TRUE(world.touches().touches().empty());
}

TEST(TouchInputTest, FingersWhoseReleaseGotLostMakeRoom) {
  TouchInput touches;
  // None of the 50 fingers is ever released. The ids have to start again after ten, so finger 110
  // gets 0 like finger 100.
  for (int64_t finger = 100; finger < 150; ++finger) {
    touches.PostFinger(finger, TouchPhase::Began, {});
    touches.BeginFrame();
    touches.BeginFrame();
    ASSERT_FALSE(touches.touches().empty());
    EXPECT_EQ(touches.touches().back().fingerId, (finger - 100) % 10);
  }
  // This frees all ids, which is why finger 7 gets 0 below.
  touches.CancelAll();
  touches.PostFinger(7, TouchPhase::Began, {});
  // The end of a finger that never began must not create a touch.
  touches.PostFinger(8, TouchPhase::Ended, {});
  for (int frame = 0; frame < 3; ++frame) touches.BeginFrame();
  ASSERT_EQ(touches.touches().size(), 1u);
  EXPECT_EQ(touches.touches()[0].fingerId, 0);
}

TEST(TouchInputTest, APullWithinALongFrameIsSeenAndATapMaySlip) {
  // Each case gives the pixels moved, the frames rested before moving and the length of a frame.
  for (const auto& [way, framesOfRest, seconds] :
       {std::tuple{3.0f, 0, 0.15f}, {100.0f, 0, 0.15f}, {100.0f, 2, 0.15f}, {30.0f, 0, 0.03f}, {100.0f, 0, 0.03f}}) {
    TouchInput touches;
    float time = 0;
    touches.Post({0, TouchPhase::Began, {}});
    for (int i = 0; i <= framesOfRest; ++i) touches.BeginFrame(time += seconds);
    // The move and the release both arrive between two frames, so a plain reading of the last
    // state would show only the release.
    for (const TouchPhase phase : {TouchPhase::Moved, TouchPhase::Ended}) touches.Post({0, phase, {way, 0}});
    for (const TouchPhase seen : {TouchPhase::Moved, TouchPhase::Ended}) {
      // Below 10 pixels in long frames, or 50 in short ones, the move counts as a slip and the
      // touch goes straight to its end. So 30 pixels at 0.03 seconds is a tap, while 100 is a
      // pull.
      if (seen == TouchPhase::Moved && way < (seconds < 0.05f ? 50 : 10)) continue;
      touches.BeginFrame(time += seconds);
      ASSERT_EQ(touches.touches().size(), 1u);
      EXPECT_EQ(touches.touches()[0].phase, seen) << way;
    }
  }

  // A hitch has held all of it, and short frames follow.
  TouchInput touches;
  constexpr std::array PULL{TouchPhase::Began, TouchPhase::Moved, TouchPhase::Ended};
  // All three phases are waiting before the first frame, and each must get a frame of its own, in
  // order.
  for (const TouchPhase phase : PULL) touches.Post({0, phase, {phase == TouchPhase::Began ? 0.0f : 100.0f, 0}});
  float time = 0.22f;
  for (const TouchPhase seen : PULL) {
    touches.BeginFrame(time += 0.03f);
    ASSERT_EQ(touches.touches().size(), 1u);
    EXPECT_EQ(touches.touches()[0].phase, seen) << "after a hitch";
  }
}

TEST(TouchReplayTest, ReplaysLinesAndNamesWhatIsWrong) {
  // The text mixes what the parser must accept: a comment, an empty line, commas between the
  // values and a carriage return at the end.
  auto replay = TouchReplay::Parse("# a tap\n2 0 began 10 20.5\n\n3, 0, ended, 10, 20.5\r\n3 back\n");
  ASSERT_TRUE(replay);
  TouchInput touches;
  std::string log;
  for (int frame = 0; frame < 5; frame++) {
    replay->Post(frame, touches);
    touches.BeginFrame();
    for (const Touch& touch : touches.touches()) {
      log += std::to_string(frame) + ":" + std::to_string(static_cast<int>(touch.phase)) + " ";
      EXPECT_EQ(touch.position.y, 20.5f);
    }
    if (touches.backKeyPressed()) log += "back ";
  }
  // Began has the value 0 and Ended 3. The touch and the back key share frame 3, and frames
  // without lines add nothing.
  EXPECT_EQ(log, "2:0 3:3 back ");

  // Each message names the line and what was expected there. Frames may repeat but not go back, as
  // the first case does.
  const std::pair<const char*, const char*> cases[] = {
      {"1 0 began 1 1\n0 0 ended 1 1", "line 2: expected a frame, not before that of the line above"},
      {"1 x began 1 1", "line 1: expected the number of a finger, or back"},
      {"1 0 begun 1 1", "line 1: expected began, moved, stationary, ended or cancelled"},
      {"1 0 began 1", "line 1: expected x and y in pixels"},
      {"1 0 began 1 1 1", "line 1: expected the end of the line"},
  };
  for (const auto& [text, expected] : cases) {
    std::string error;
    EXPECT_FALSE(TouchReplay::Parse(text, &error));
    EXPECT_EQ(error, expected);
  }
}
