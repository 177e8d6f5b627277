// How the last thing that was done with an account ended. Each operation clears the record when it begins and fills it
// when it ends; the screens read it then.
#pragma once

#include <string>
#include <string_view>

#include "engine/routines/Task.h"
#include "service/backend/AuthError.h"

class AuthErrors {
public:
    enum class ErrorType { email, password, none };  // the field beside which the message belongs

    AuthError GetLastErrorCode() const { return lastErrorCode; }  // None: all went well
    const std::string& GetLastError() const { return lastError; }
    bool wasRefused() const { return isRefusal; }  // the back end has answered, in words that only it understands
    void ForceLastError(AuthError code);
    void DebugSetLastErrorCode(AuthError code) { lastErrorCode = code; }  // for hosts

    static std::string GetHumanErrorMessage(AuthError code);
    static ErrorType GetErrorType(AuthError code);
    void SetupLastAuthError() const;  // plays the error banner, if the player could not guess by himself

    static bool IsValidEmail(std::string_view email);
    bool PrecheckLogin(std::string_view loginText);  // true: nobody can have this address, and the record says why

    // for hosts: other spellings of the errors
    static AuthError IntenalFirebaseStringToAuthError(std::string_view value);  // "ERROR_INVALID_EMAIL"
    static AuthError IosNumberToAuthError(int number);                          // 17008

    // for the operations
    void clearLastError();
    bool LogTaskCompletion(const Task<void>& task, std::string_view operation);  // true: it went well

    // The same for a function of the back end. The answer counts as good if it is "ok", or whatever isGood says.
    using AnswerTest = bool (*)(std::string_view answer);
    static bool isOk(std::string_view answer) { return answer == "ok"; }
    bool recordCall(const Task<std::string>& call, std::string_view operation, AnswerTest isGood = isOk);

    void setLastError(AuthError code, std::string text);

private:
    AuthError lastErrorCode = AuthError::None;
    std::string lastError;
    bool isRefusal = false;
};
