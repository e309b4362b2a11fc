/*
 * Turns the results into text: a line with the type's own members, then for most derived types the
 * text of Result with the error and the raw answer.
 */
#include "platform/core/Text.h"
#include "sdk/json/DateTimeText.h"
#include "sdk/services/IFacebookService.h"

// The ToString() functions of the results, for messages in the log.

namespace Veltrane::Facebook {

std::string Result::ToString() const {
    return Format("{0} :: Error={1}, Cancelled={2}\nRawResult:\n{3}\n", "Result", Error, Cancelled,
                  RawResult);
}

// Tells only whether the tokens exist and leaves out their text. The part from Result is left out
// too, so the raw answer of a login doesn't appear either.
std::string LoginResult::ToString() const {
    return Format(
        "{0} :: IsLoggedIn={1}, UserId={2}, HasAuthenticationToken={3}, HasAccessToken={4}, Expires={5}",
        "LoginResult", IsLoggedIn, UserId, AuthenticationTokenString.has_value(), !AccessTokenString.empty(),
        ToText(ExpirationTime));
}

std::string GraphApiResult::ToString() const {
    return Format("{0} :: HasTexture={1}\n{2}", "GraphApiResult", Texture != nullptr, Result::ToString());
}

std::string ShareResult::ToString() const {
    return "ShareResult :: PostId=" + PostId + "\n" + Result::ToString();
}

std::string InviteResult::ToString() const {
    std::string names;
    // The separator goes before each name but the first: "a" and "b" give "a, b", and no
    // recipients give an empty text.
    for (auto& recipient : Recipients) names += (names.empty() ? "" : ", ") + recipient;
    return Format("{0} :: RequestId={1}, Recipients={2}\n{3}", "InviteResult", RequestId, names,
                  Result::ToString());
}

}  // namespace Veltrane::Facebook
