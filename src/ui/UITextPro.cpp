#include "ui/UITextPro.h"

namespace Orvane {

DEFINE_CLASS(UITextPro, TextMesh, "UITextPro")

}  // namespace Orvane
