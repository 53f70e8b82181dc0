/*
 * Listens on a loopback port in one thread and serves each connection in a thread of its own: it
 * reads one request, notes it, asks the callback for the reply, sends that and closes. The
 * destructor raises a flag that the threads' waiting loops look at, then joins them.
 */
#include "HttpServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdlib>

HttpServer::HttpServer(std::function<Reply(const Request&)> answer)
    : f_answer(std::move(answer)), f_listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  // The port stays 0 in the zeroed address, so the system picks a free one; getsockname then
  // writes it back for Url().
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  if (bind(f_listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(f_listener, 64) != 0 ||
      getsockname(f_listener, reinterpret_cast<sockaddr*>(&address), &size) != 0)
    std::abort();
  f_port = ntohs(address.sin_port);
  f_thread = std::thread([this] { Serve(); });
}

HttpServer::~HttpServer() {
  f_ending = true;
  // Serve() must have ended before the loop below, as it alone appends to f_talks, and without a
  // lock.
  f_thread.join();
  for (auto& talk : f_talks) talk.join();
  close(f_listener);
}

std::vector<HttpServer::Request> HttpServer::requests() const {
  std::lock_guard lock(f_lock);
  return f_requests;
}

void HttpServer::Serve() {
  while (!f_ending) {
    pollfd ready{f_listener, POLLIN, 0};
    if (poll(&ready, 1, 10) <= 0) continue;
    const int connection = accept4(f_listener, nullptr, nullptr, SOCK_CLOEXEC);
    if (connection >= 0) f_talks.emplace_back([this, connection] { Talk(connection); });
  }
}

void HttpServer::Talk(int connection) {
  const auto send = [&](std::string_view text) {
    while (!text.empty()) {
      const ssize_t sent = ::send(connection, text.data(), text.size(), MSG_NOSIGNAL);
      if (sent <= 0) return false;
      text.remove_prefix(static_cast<size_t>(sent));
    }
    return true;
  };
  const auto readUntil = [&](std::string& text, auto complete) {
    char piece[4096];
    while (!complete()) {
      pollfd ready{connection, POLLIN, 0};
      // A timeout only gives the chance to see f_ending; a client that sends nothing would
      // otherwise hold up the destructor in recv.
      if (poll(&ready, 1, 10) == 0) {
        if (f_ending) return false;
        continue;
      }
      const ssize_t got = recv(connection, piece, sizeof piece, 0);
      if (got <= 0) return false;
      text.append(piece, static_cast<size_t>(got));
    }
    return true;
  };

  std::string text;
  size_t end = 0;
  if (readUntil(text, [&] { return (end = text.find("\r\n\r\n")) != text.npos; })) {
    Request request;
    const size_t space = text.find(' ');
    request.method = text.substr(0, space);
    request.path = text.substr(space + 1, text.find(' ', space + 1) - space - 1);
    request.headers = text.substr(0, end + 2);
    request.body = text.substr(end + 4);
    const size_t length = request.headers.find("Content-Length: ");
    const size_t wanted = length == text.npos ? 0 : std::strtoul(request.headers.c_str() + length + 16, nullptr, 10);
    if (readUntil(request.body, [&] { return request.body.size() >= wanted; })) {
      {
        std::lock_guard lock(f_lock);
        // Noted before the answer goes out, so a client that has its reply also finds its request
        // in requests().
        f_requests.push_back(request);
      }
      // Outside the lock, so the callback may call requests() itself; with several connections it
      // can run in several threads at once.
      const Reply reply = f_answer(request);
      std::string head = "HTTP/1.1 " + std::to_string(reply.status) + " Reply\r\nConnection: close\r\n" + reply.headers;
      if (reply.length != -2)
        head += "Content-Length: " + std::to_string(reply.length < 0 ? static_cast<int64_t>(reply.body.size()) : reply.length) +
                "\r\n";
      bool open = send(head + "\r\n");
      // Rounded up: 10 bytes in 3 pieces go as 4, 4 and 2. An empty body gives size 0, but then
      // the loop does not run.
      const size_t pieces = static_cast<size_t>(std::max(reply.pieces, 1)), size = (reply.body.size() + pieces - 1) / pieces;
      for (size_t at = 0; open && !f_ending && at < reply.body.size(); at += size) {
        for (int waited = 0; waited < reply.pauseMilliseconds && !f_ending; waited += 5)
          std::this_thread::sleep_for(std::chrono::milliseconds(5));
        open = send(std::string_view(reply.body).substr(at, size));
      }
    }
  }
  close(connection);
}
