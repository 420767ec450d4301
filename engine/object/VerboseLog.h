#pragma once

namespace engine {

/// For the whole process. Until then logs print warnings and errors only; information is just kept.
void SetVerboseLog(bool isVerbose);
bool IsVerboseLog();

}  // namespace engine
