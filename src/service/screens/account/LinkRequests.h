// What the screens share that ask for an e-mail with a code.
#pragma once

#include <string>
#include <string_view>

#include "engine/routines/Task.h"

class UIO_Sheet;

Task<void> requestLink(const std::string& email, bool checkEmail, bool allowSpam);
bool goToVerification(std::string_view source);  // if the e-mail is on its way
std::string complaintAboutAddress();             // what the player must know that the error banner does not tell
void reportSignup(int& attempts, bool allowSpam);

void addNewsToggle(UIO_Sheet& sheet, float width, bool& allowSpam);
