#pragma once

namespace Orvane {

class Task;

/// Layouts and pictures of a match that nobody asks for when they are needed.
namespace GameResources {

/// What is seen from the first moment on. It stays for the next match.
void LoadFirst();
/// Bursts, marks and balloons: they may still come while the curtain rises.
void LoadLater(Task* owner);

}  // namespace GameResources

}  // namespace Orvane
