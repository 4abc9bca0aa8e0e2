// Files read and written as a whole. One that is there already stays as it is until the new one is
// complete, keeps its permissions, and is found through links; pipes and devices are written into.
#pragma once

#include <csignal>
#include <string>

// These throw std::runtime_error, with a text for the user.
std::string ReadFile(const std::string& path);
void CheckWritable(const std::string& path);  // leaves no trace
void WriteFile(const std::string& path, const std::string& bytes);

// False when there is something at that path.
bool WriteNewFile(const std::string& path, const std::string& bytes);

// Something that is done as a whole: Ctrl+C and other requests to end wait until it is.
class UninterruptedStep {
 public:
  UninterruptedStep();
  UninterruptedStep(const UninterruptedStep&) = delete;
  UninterruptedStep& operator=(const UninterruptedStep&) = delete;
  ~UninterruptedStep();

 private:
  sigset_t before_;
};
