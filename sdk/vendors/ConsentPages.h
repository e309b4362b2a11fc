#pragma once

#include <functional>
#include <string>
#include <vector>

#include "sdk/log/Namespaces.h"
#include "sdk/ui/CoverPage.h"

namespace Veltrane {

/// Simulates the consent vendor's pages: a question with buttons to agree or refuse, and a details page with
/// a switch for each service. The answer is stored, so the player is asked only once. Requests that come
/// while a page is open get the player's answer on that page, too.
class ConsentPages {
public:
    using Answered = std::function<void(const std::string& json)>;

    /// Shows the question. If the player has answered before, calls `answered` at once, unless `again` is
    /// set or a page is open.
    void Ask(bool again, Answered answered);
    void ShowDetails(Answered answered);
    void ForgetRequests() { requests.clear(); }  ///< an open page stays, and its answer is only stored
    static std::string AnswerForAll(bool isGranted);

private:
    struct Service {
        const char* row;  ///< name of the service's row on the details page
        std::string templateId;
    };
    static std::vector<Service> Services();
    static std::string AnswerWith(const std::function<bool(const Service& service)>& isGranted);

    void OpenQuestion();
    void OpenDetails();
    void Open(const char* path);
    void Save(const std::string& json);
    void Finish();

    Ref<UI::CoverPage> page;
    bool isAsking = false;  ///< whether closing the details page returns to the question
    std::vector<Answered> requests;
};

}  // namespace Veltrane
