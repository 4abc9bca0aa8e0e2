/*
 * Holds a plain pointer to the current user, null until SetUser.
 */
#include "platform/User.h"

namespace Platform {
namespace {

User* present = nullptr;

}  // namespace

void SetUser(User* user) { present = user; }

User* GetUser() { return present; }

}  // namespace Platform
