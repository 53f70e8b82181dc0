#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

/// A web server on the loopback for tests. It answers as it is told to, also wrongly.
class HttpServer {
 public:
  struct Request {
    std::string method, path, headers, body;
  };
  struct Reply {
    int status = 200;
    std::string body;
    /// Announced instead of the body's own length; -2 announces none and ends the body by closing.
    int64_t length = -1;
    /// A pause before each of so many pieces of the body.
    int pieces = 1, pauseMilliseconds = 0;
    std::string headers;  ///< whole lines, each with "\r\n"
  };

  explicit HttpServer(std::function<Reply(const Request&)> answer);
  ~HttpServer();

  std::string Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(f_port) + path; }
  std::vector<Request> requests() const;

 private:
  void Serve();
  void Talk(int connection);

  std::function<Reply(const Request&)> f_answer;
  int f_listener;
  int f_port = 0;
  mutable std::mutex f_lock;
  std::vector<Request> f_requests;
  std::vector<std::thread> f_talks;
  std::atomic<bool> f_ending = false;
  std::thread f_thread;
};
