#pragma once

#include <deque>

#include "platform/elements/Label.h"

namespace platform::Elements {

/// A scrolling list for any number of texts. Labels exist only for the visible rows and are reused.
class VirtualList : public Element {
public:
    explicit VirtualList(std::string templateName = "List", std::string rowTemplate = "ConsoleRow");
    ~VirtualList() override;

    /// `count` returns the number of items. `bind` makes a row show the item with this index.
    void SetItems(std::function<size_t()> count, std::function<void(Label& row, size_t index)> bind);
    void Refresh();  ///< call it after each change of the items
    /// If the first `number` items were removed, call this before Refresh(). The visible items then stay
    /// where they are.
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
    std::deque<std::shared_ptr<Label>> rows;    ///< the visible rows, for the items from `first` on
    std::vector<std::shared_ptr<Label>> spare;  ///< unused rows
    std::string rowTemplate;
    size_t first = 0;      ///< index of the first visible item
    bool isAtEnd = false;  ///< the list is scrolled to its end
    float hidden = 0;      ///< height of the part of the first row that lies above the visible area
};

}  // namespace platform::Elements
