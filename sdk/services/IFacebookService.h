#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/OrderedMap.h"
#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "platform/core/Value.h"
#include "sdk/core/CoreService.h"

namespace platform {
class Picture;
struct WebForm;
}  // namespace platform

namespace Veltrane::Facebook {

/// How a request to the social network ended.
struct Result {
    std::string Error;  ///< empty when nothing failed
    bool Cancelled = false;
    OrderedMap<std::string, Value> ResultDictionary;
    std::string RawResult;

    std::string ToString() const;
};

struct LoginResult : Result {
    bool IsLoggedIn = false;
    NullableString AuthenticationTokenString;
    std::string UserId;
    std::string AccessTokenString;
    DateTime ExpirationTime;
    std::vector<std::string> Permissions;

    std::string ToString() const;  ///< leaves out the access tokens
};

struct GraphApiResult : Result {
    std::vector<Value> ResultList;
    std::shared_ptr<Picture> Texture;

    std::string ToString() const;
};

struct ShareResult : Result {
    std::string PostId;

    std::string ToString() const;
};

struct InviteResult : Result {
    std::string RequestId;
    std::vector<std::string> Recipients;

    std::string ToString() const;
};

/// Permissions that FacebookLogin() can request.
namespace FacebookLoginPermissions {
inline constexpr const char* Email = "email";
inline constexpr const char* GamingProfile = "gaming_profile";
inline constexpr const char* GamingUserPicture = "gaming_user_picture";
inline constexpr const char* PublicProfile = "public_profile";
inline constexpr const char* UserAgeRange = "user_age_range";
inline constexpr const char* UserBirthday = "user_birthday";
inline constexpr const char* UserFriends = "user_friends";
inline constexpr const char* UserGender = "user_gender";
inline constexpr const char* UserHometown = "user_hometown";
inline constexpr const char* UserLink = "user_link";
inline constexpr const char* UserLocation = "user_location";
inline constexpr const char* UserMessengerContact = "user_messenger_contact";
}  // namespace FacebookLoginPermissions

enum class HttpMethod : int32_t { GET = 0, POST = 1, DELETE = 2 };

/// A social network: login, sharing, invitations of friends, and events that measure the success of
/// advertisements. Events that are logged before the network's library is initialized are sent later. All
/// other calls before that, including LogPurchase(), only log a warning, and their callbacks are never
/// called.
class IFacebookService : public virtual ICoreService {
public:
    using Parameters = OrderedMap<std::string, Value>;
    using FormData = OrderedMap<std::string, std::string>;
    template <class ResultType>
    using Callback = std::function<void(const ResultType&)>;

    Signal<> SdkInitialized;
    Signal<> ViewWillShow;  ///< a view of the network will cover the game
    Signal<> ViewClosed;

    virtual bool IsSdkInitialized() const = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual void InitializeSdk() = 0;
    void FacebookLogin(const std::vector<std::string>& permissions, Callback<LoginResult> callback) {
        FacebookLogin(permissions, true, std::move(callback));
    }
    /// `readPermission` must be true for permissions to read, false for permissions to publish.
    virtual void FacebookLogin(const std::vector<std::string>& permissions, bool readPermission,
                               Callback<LoginResult> callback) = 0;
    virtual void FacebookLogout() = 0;

    virtual void LogEvent(const std::string& logEventName) = 0;
    virtual void LogEvent(const std::string& logEventName, float valueToSum,
                          const Parameters& parameters) = 0;
    void LogPurchase(float purchaseValue, const std::string& currency) {
        LogPurchase(purchaseValue, currency, {});
    }
    virtual void LogPurchase(float purchaseValue, const std::string& currency,
                             const Parameters& parameters) = 0;
    virtual void LogLevelEvent(int32_t level) = 0;
    virtual void LogCompletedTutorial(const std::string& contentId, bool success) = 0;
    virtual void LogSpentCreditsEvent(const std::string& contentId, const std::string& contentType,
                                      float totalValue) = 0;

    void GraphApiCall(const std::string& query, HttpMethod httpMethod, Callback<GraphApiResult> callback) {
        GraphApiCall(query, httpMethod, FormData(), std::move(callback));
    }
    virtual void GraphApiCall(const std::string& query, HttpMethod httpMethod, const WebForm& wwwForm,
                              Callback<GraphApiResult> callback) = 0;
    virtual void GraphApiCall(const std::string& query, HttpMethod httpMethod, const FormData& formData,
                              Callback<GraphApiResult> callback) = 0;
    virtual void ShareLink(const std::string& link, Callback<ShareResult> callback) = 0;
    virtual void Invite(const std::string& message, Callback<InviteResult> callback) = 0;

    static void Describe(TypeBuilder<IFacebookService>& type);
};

}  // namespace Veltrane::Facebook
