/*
 * Runs web and file requests on one shared libcurl multi handle, driven from the game's loop. A
 * WebRequest fills in a Transfer, Send queues it with the WebClient, and Advance starts it, moves
 * its bytes and concludes it. libcurl's write callback just gathers bytes in `arrived`; they go to
 * the handler or to `data` after libcurl has returned. Headers must be set before Send. Request
 * and client share the Transfer, so either may let go first. No locks guard any of this: all calls
 * belong on one thread.
 */
#include "engine/WebRequest.h"

#include <curl/curl.h>

#include "engine/Encoding.h"

namespace engine {

namespace {
/// What follows "file://" is a path as the file system knows it: blanks, "%" and "#" belong to its names.
std::string FileAddress(std::string_view url) {
  std::string address;
  for (char c : url) {
    // Where char is signed, the bytes of UTF-8 letters are negative; c >= 0 keeps them from
    // counting as control characters, and they pass unchanged. "a b#1" becomes "a%20b%231".
    if (c == '%' || c == '#' || c == '?' || (c >= 0 && c <= ' ')) address += "%" + ToHex(AsBytes({&c, 1}));
    else address += c;
  }
  return address;
}
}  // namespace

// Holds all that libcurl points into while a request runs: it copies neither the header list nor
// the body, so both must stay in place until the easy handle is released.
struct WebRequest::Transfer {
  ~Transfer() {
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
  }

  bool isFile() const { return url.starts_with("file:"); }

  // `transport` tells a broken exchange or handler from an answer of the server, such as a status
  // of 400 or more.
  void Fail(std::string text, bool transport) {
    error = std::move(text);
    transportError = transport;
  }

  /// Hands over what has arrived; false when the handler wants no more.
  bool Deliver() {
    if (arrived.empty()) return true;
    // The length is asked for once, with the first bytes, as the headers have come in by then.
    // libcurl answers -1 when the server named none.
    if (received == 0) {
      curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &announced);
      if (handler && announced > 0) {
        // Handlers count in 32 bits, so a body announced beyond 2147483647 bytes is turned down
        // before any of it is handed over.
        if (announced > std::numeric_limits<int32_t>::max()) return false;
        handler->ReceiveContentLengthHeader(static_cast<uint64_t>(announced));
        handler->ReceiveContentLength(static_cast<int32_t>(announced));
      }
    }
    received += static_cast<int64_t>(arrived.size());
    if (!handler) {
      data.insert(data.end(), arrived.begin(), arrived.end());
      arrived.clear();
      return true;
    }
    const auto chunk = handler->chunkBuffer();
    // A handler with a buffer of its own gets pieces of at most that size, copied into it: 10
    // bytes with a buffer of 4 go as 4, 4 and 2. Without one it sees all that has arrived at once.
    const size_t most = chunk.empty() ? arrived.size() : chunk.size();
    bool wanted = true;
    // `disposed` is tested before each piece because the handler may give up its own request while
    // it takes one.
    for (size_t at = 0; wanted && !disposed && at < arrived.size(); at += most) {
      const size_t length = std::min(most, arrived.size() - at);
      const uint8_t* from = arrived.data() + at;
      // copy_n answers the end of what it wrote, so going back by `length` gives the start of the
      // buffer.
      if (!chunk.empty()) from = std::copy_n(from, length, chunk.data()) - length;
      wanted = handler->ReceiveData(from, static_cast<int32_t>(length));
    }
    arrived.clear();
    return wanted;
  }

  std::string url;
  /// Empty for a plain request.
  std::string method;
  std::optional<std::string> trusted;
  std::vector<uint8_t> body;
  curl_slist* headers = nullptr;
  std::shared_ptr<DownloadHandler> handler;

  CURL* easy = nullptr;
  char curlError[CURL_ERROR_SIZE] = "";
  // `arrived` holds the bytes of the present round until Deliver empties it; `data` gathers the
  // whole body when there is no handler.
  std::vector<uint8_t> arrived, data;
  curl_off_t announced = -1;
  int64_t received = 0;
  curl_off_t sent = 0;
  int32_t responseCode = 0;
  std::string error, address;
  bool stranger = false, transportError = false, done = false, disposed = false;
};

/// All requests that run. libcurl is called from `Advance` only, so handlers may send and dispose as they like.
class WebClient {
 public:
  static WebClient& Get() {
    static WebClient client;
    return client;
  }

  void Add(std::shared_ptr<WebRequest::Transfer> transfer) { f_running.push_back(std::move(transfer)); }

  void Advance(double seconds) {
    // A handler that calls Advance itself returns here at once, so rounds never nest.
    if (f_running.empty() || f_advancing) return;
    f_advancing = true;
    using namespace std::chrono;
    // A fast body fills its socket many times a frame: go on while bytes come, but keep most of the frame for the game.
    const auto start = steady_clock::now(), patience = start + microseconds(static_cast<int64_t>(seconds * 1e6));
    for (bool moved = true; !f_running.empty();) {
      moved = Round();
      const auto now = steady_clock::now();
      // With seconds = 0 it goes on for about 4 ms while bytes come and stops at the first idle
      // round. With more, it waits up to that long for something to happen and returns after the
      // first round in which something did.
      if (moved ? now - start > milliseconds(4) : now >= patience) break;
      if (moved && seconds > 0) break;
      // Sleeps until a socket is ready or the time is up. Rounding up avoids waits of 0 ms that
      // would spin through the last fraction.
      if (!moved) curl_multi_poll(f_multi, nullptr, 0, static_cast<int>(ceil<milliseconds>(patience - now).count()), nullptr);
    }
    f_advancing = false;
  }

 private:
  using Transfer = WebRequest::Transfer;

  WebClient() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    f_multi = curl_multi_init();
  }
  ~WebClient() {
    // libcurl wants the easy handles taken off before the multi handle is cleaned up.
    for (auto& transfer : f_running) Release(*transfer);
    f_running.clear();
    curl_multi_cleanup(f_multi);
  }

  /// One pass over the network and all requests. Answers whether anything arrived or ended.
  bool Round() {
    for (size_t i = 0; i < f_running.size(); i++)
      if (!f_running[i]->easy && !f_running[i]->disposed) Start(*f_running[i]);
    int running = 0;
    // The write callbacks run in here and fill `arrived`; the loop below hands the bytes on.
    curl_multi_perform(f_multi, &running);

    bool moved = false;
    // A handler may send new requests, which lengthens f_running and can move its elements. Hence
    // the count taken beforehand, the shared pointer copied in each turn, and newcomers waiting
    // for the next round.
    for (size_t i = 0, count = f_running.size(); i < count; i++) {
      const auto transfer = f_running[i];
      if (!transfer->body.empty() && transfer->easy) curl_easy_getinfo(transfer->easy, CURLINFO_SIZE_UPLOAD_T, &transfer->sent);
      if (transfer->disposed || transfer->arrived.empty()) continue;
      moved = true;
      if (Hand(*transfer, [&] { return transfer->Deliver(); })) continue;
      // An exception has left its own text already, and giving up the request does so too; this
      // one is for a handler that simply answered no.
      if (transfer->error.empty()) transfer->Fail("The handler took no more of the body", true);
      Finish(*transfer);
    }
    int left = 0;
    // Read after the bytes are delivered, so a handler has had the whole body before
    // CompleteContent is called.
    while (const CURLMsg* message = curl_multi_info_read(f_multi, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      Transfer* transfer = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
      moved = true;
      // A request that its handler refused or that was given up has its outcome already and must
      // not be concluded again.
      if (!transfer->done && !transfer->disposed) Conclude(*transfer, message->data.result);
    }
    // Finished requests leave the list here, after the loops above, so none of them loses its
    // place while they run.
    std::erase_if(f_running, [this](const auto& transfer) {
      if (!transfer->done && !transfer->disposed) return false;
      Release(*transfer);
      return true;
    });
    return moved;
  }

  void Start(Transfer& transfer) {
    transfer.easy = curl_easy_init();
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(transfer.easy, option, value); };
    set(CURLOPT_URL, (transfer.isFile() ? FileAddress(transfer.url) : transfer.url).c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https,file");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_BUFFERSIZE, 262144L);
    set(CURLOPT_ERRORBUFFER, transfer.curlError);
    set(CURLOPT_PRIVATE, &transfer);
    set(CURLOPT_HTTPHEADER, transfer.headers);
    if (transfer.trusted) {
      set(CURLOPT_SSL_VERIFYPEER, 0L);
      set(CURLOPT_SSL_VERIFYHOST, 0L);
      if (!transfer.trusted->empty()) set(CURLOPT_PINNEDPUBLICKEY, transfer.trusted->c_str());
      // A line to somebody unknown is not taken up again for what only a known server may hear.
      else set(CURLOPT_FORBID_REUSE, 1L);
      set(CURLOPT_FOLLOWLOCATION, 0L);
      set(CURLOPT_NOPROXY, "*");
      set(CURLOPT_IPRESOLVE, static_cast<long>(CURL_IPRESOLVE_V4));
    }
    const bool post = transfer.method == "POST";
    if (!transfer.method.empty() && !post) set(CURLOPT_CUSTOMREQUEST, transfer.method.c_str());
    // For PUT the custom method set above replaces just the word POST; the body travels the same
    // way. An empty body still passes a non-null pointer, as libcurl would otherwise ask its read
    // callback for the data.
    if (post || transfer.method == "PUT") {
      set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(transfer.body.size()));
      set(CURLOPT_POSTFIELDS, transfer.body.data() ? transfer.body.data() : reinterpret_cast<const uint8_t*>(""));
      set(CURLOPT_POST, 1L);
    }
    set(CURLOPT_WRITEDATA, &transfer.arrived);
    set(CURLOPT_WRITEFUNCTION, +[](const uint8_t* data, size_t size, size_t count, std::vector<uint8_t>* arrived) {
      // Answering the full count tells libcurl that all was taken; a smaller number would end the
      // transfer with an error.
      arrived->insert(arrived->end(), data, data + size * count);
      return size * count;
    });
    curl_multi_add_handle(f_multi, transfer.easy);
  }

  /// A handler that throws fails its own request and nothing else.
  template <class F>
  static bool Hand(Transfer& transfer, F call) {
    // Answers what the call answers, or false after an exception, whose text becomes the error of
    // the request.
    try {
      return call();
    } catch (const std::exception& error) {
      transfer.Fail(error.what(), true);
      return false;
    }
  }

  static void Conclude(Transfer& transfer, CURLcode result) {
    long code = 0;
    curl_easy_getinfo(transfer.easy, CURLINFO_RESPONSE_CODE, &code);
    // Files have no status of their own, so they get the ones that callers know from servers: 200
    // when read, 404 when the file could not be opened, 0 for other failures.
    if (transfer.isFile()) code = result == CURLE_OK ? 200 : result == CURLE_FILE_COULDNT_READ_FILE ? 404 : 0;
    transfer.responseCode = static_cast<int32_t>(code);
    transfer.stranger = result == CURLE_SSL_PINNEDPUBKEYNOTMATCH;
    // The text belongs to the easy handle, so it is copied before Release frees that.
    if (const char* address = nullptr; curl_easy_getinfo(transfer.easy, CURLINFO_PRIMARY_IP, &address) == CURLE_OK && address != nullptr)
      transfer.address = address;
    // The status goes first: a missing file also has a failed result, but should count as an
    // answer and not as a broken transport. For the rest, libcurl's detailed text is preferred to
    // its general one.
    if (code >= 400)
      transfer.Fail(transfer.isFile() ? "File not found" : "The server answered " + std::to_string(code), false);
    else if (result != CURLE_OK)
      transfer.Fail(transfer.curlError[0] ? transfer.curlError : curl_easy_strerror(result), true);
    else if (transfer.handler)
      Hand(transfer, [&] { return transfer.handler->CompleteContent(), true; });
    Finish(transfer);
  }

  static void Finish(Transfer& transfer) { transfer.done = true; }

  void Release(Transfer& transfer) {
    if (!transfer.easy) return;
    curl_multi_remove_handle(f_multi, transfer.easy);
    // Set to null, so that the destructor of the Transfer does not clean up the same handle twice.
    curl_easy_cleanup(std::exchange(transfer.easy, nullptr));
  }

  CURLM* f_multi;
  std::vector<std::shared_ptr<Transfer>> f_running;
  bool f_advancing = false;
};

void DownloadHandler::ReceiveContentLengthHeader(uint64_t) {}

WebRequest::WebRequest(std::string url) : f_transfer(std::make_shared<Transfer>()) { f_transfer->url = std::move(url); }
WebRequest::~WebRequest() { Dispose(); }

// Without a handler the body gathers in `data`. The method stays empty, which leaves libcurl at
// its default, GET.
std::unique_ptr<WebRequest> WebRequest::Get(std::string url, std::shared_ptr<DownloadHandler> handler) {
  std::unique_ptr<WebRequest> request(new WebRequest(std::move(url)));
  request->f_transfer->handler = std::move(handler);
  return request;
}

std::unique_ptr<WebRequest> WebRequest::Post(std::string url, std::vector<uint8_t> body, std::string contentType) {
  std::unique_ptr<WebRequest> request(new WebRequest(std::move(url)));
  request->f_transfer->method = "POST";
  request->f_transfer->body = std::move(body);
  request->SetHeader("Content-Type", contentType);
  return request;
}

std::unique_ptr<WebRequest> WebRequest::Make(std::string method, std::string url, std::vector<uint8_t> body) {
  std::unique_ptr<WebRequest> request(new WebRequest(std::move(url)));
  request->f_transfer->method = std::move(method);
  request->f_transfer->body = std::move(body);
  return request;
}

void WebRequest::SetHeader(std::string_view name, std::string_view value) {
  std::string line;
  line.append(name).append(": ").append(value);
  // A line break would start a header, or a request, of the value's own making.
  std::erase_if(line, [](char c) { return c == '\r' || c == '\n'; });
  // libcurl copies the line and answers the head of the list, which changes with the first header.
  f_transfer->headers = curl_slist_append(f_transfer->headers, line.c_str());
}

void WebRequest::Trust(std::string key) { f_transfer->trusted = std::move(key); }
// Just queues the request; it starts in the next Advance.
void WebRequest::Send() { WebClient::Get().Add(f_transfer); }

// Marks the request and frees its body; the easy handle is released in the next round. Calling it
// again does nothing. A request that had finished keeps its status and error, but data() and
// text() are empty from then on.
void WebRequest::Dispose() {
  auto& transfer = *f_transfer;
  if (transfer.disposed) return;
  transfer.disposed = true;
  if (!transfer.done) transfer.Fail("The request was given up", true);
  transfer.done = true;
  transfer.data = {};
}

bool WebRequest::done() const { return f_transfer->done; }
float WebRequest::progress() const {
  const auto& transfer = *f_transfer;
  // A failed request does not jump to 1 but keeps the share it had reached.
  if (transfer.done && transfer.error.empty()) return 1;
  if (transfer.handler) return transfer.handler->GetProgress();
  return transfer.announced > 0
             ? static_cast<float>(static_cast<double>(transfer.received) / static_cast<double>(transfer.announced))
             : 0;
}
float WebRequest::uploadProgress() const {
  const auto& transfer = *f_transfer;
  if (transfer.done && transfer.error.empty()) return 1;
  // Without a body there is nothing to measure, so this stays 0 until the request has succeeded.
  return transfer.body.empty()
             ? 0
             : static_cast<float>(static_cast<double>(transfer.sent) / static_cast<double>(transfer.body.size()));
}
int32_t WebRequest::responseCode() const { return f_transfer->responseCode; }
const std::string& WebRequest::error() const { return f_transfer->error; }
bool WebRequest::isTransportError() const { return f_transfer->transportError; }
bool WebRequest::isStranger() const { return f_transfer->stranger; }
const std::string& WebRequest::address() const { return f_transfer->address; }
const std::string& WebRequest::url() const { return f_transfer->url; }
const std::vector<uint8_t>& WebRequest::data() const { return f_transfer->data; }
// A view into the request's own bytes: it ends with Dispose or the request, and may move while
// more arrives.
std::string_view WebRequest::text() const {
  return {reinterpret_cast<const char*>(f_transfer->data.data()), f_transfer->data.size()};
}

void WebRequest::Advance(double seconds) { WebClient::Get().Advance(seconds); }

}  // namespace engine
