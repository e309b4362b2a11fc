#pragma once

#include <functional>
#include <string>
#include <vector>

#include "sdk/log/Namespaces.h"
#include "sdk/ui/CoverPage.h"

namespace Veltrane {

/// Stands in for the consent vendor's screens: one that asks, and one with a switch for each service. The
/// answers are kept, so the question comes once.
class ConsentPages {
public:
    using Answered = std::function<void(const std::string& json)>;

    /// Answers at once when the player has decided before, unless it is to ask again.
    void Ask(bool again, Answered answered);
    void ShowDetails(Answered answered);
    static std::string AnswerForAll(bool isGranted);

private:
    struct Service {
        const char* row;  ///< on the page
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
    bool isAsking = false;  ///< the details came from the question
    Answered answered;
};

}  // namespace Veltrane
