#pragma once

#include <deque>

#include "platform/elements/Label.h"

namespace platform::Elements {

/// A long list of texts, of which only the rows that are seen exist.
class VirtualList : public Element {
public:
    explicit VirtualList(std::string look = "List", std::string rowLook = "ConsoleRow");
    ~VirtualList() override;

    /// How many there are, and what makes a row show one of them.
    void SetItems(std::function<size_t()> count, std::function<void(Label& row, size_t index)> bind);
    void Refresh();  ///< after any change of the items
    /// The first ones are gone: what is seen stays where it is, if it is still there.
    void ForgetFirst(size_t number);
    void ScrollTo(size_t index);
    void ScrollToEnd();

    const std::deque<std::shared_ptr<Label>>& Rows() const { return rows; }

protected:
    void Connect(SceneObject& body) override;
    void Disconnect() override;

private:
    class Area;
    friend class Area;

    size_t Count() const { return count ? count() : 0; }
    std::shared_ptr<Label> TakeRow(size_t index);
    void Bind(Label& row, size_t index);
    void LetGo(std::shared_ptr<Label> row);
    void DropMissing();
    void Fill();
    bool ScrollBy(float way);

    std::function<size_t()> count;
    std::function<void(Label&, size_t)> bind;
    std::deque<std::shared_ptr<Label>> rows;    ///< of the items from `first` on
    std::vector<std::shared_ptr<Label>> spare;  ///< for the next ones
    std::string rowLook;
    size_t first = 0;
    bool isAtEnd = false;
    float hidden = 0;  ///< how much of the first row lies above the list
};

}  // namespace platform::Elements
