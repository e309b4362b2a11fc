#include "platform/elements/VirtualList.h"

#include <algorithm>

#include "platform/canvas/GrowWithText.h"
#include "platform/canvas/ScrollArea.h"
#include "platform/elements/Bodies.h"

// The rows have different heights, and calculating all of them would be slow. So the total height of the list
// is unknown: it only remembers its first visible row. While it scrolls, rows are added and removed at both
// ends.

namespace platform::Elements {

/// Handles drags and the wheel like every ScrollArea, but moves the rows of the list instead of its
/// object's first child.
class VirtualList::Area : public ScrollArea {
public:
    VirtualList* list = nullptr;

protected:
    Vector2 Room() override { return {0, list && list->Count() > 0 ? 1.0f : 0.0f}; }
    bool ScrollBy(Vector2 way) override { return list && list->ScrollBy(way.y); }
};

namespace {

float HeightOf(const Label& row) { return row.Body() ? Rectangle::Of(*row.Body()).Size().y : 0; }

}  // namespace

VirtualList::VirtualList(std::string templateName, std::string rowTemplate)
    : Element(std::move(templateName)), rowTemplate(std::move(rowTemplate)) {}

VirtualList::~VirtualList() { Disconnect(); }

void VirtualList::SetItems(std::function<size_t()> newCount, std::function<void(Label&, size_t)> newBind) {
    count = std::move(newCount);
    bind = std::move(newBind);
    first = 0;
    hidden = 0;
    Refresh();
}

void VirtualList::Connect(SceneObject& body) {
    auto area = body.Find<Area>();
    if (!area) area = body.Add<Area>();
    area->list = this;
    connections.push_back(Rectangle::Of(body).Resized.Add([this] { isAtEnd ? ScrollToEnd() : Refresh(); }));
    Refresh();
}

void VirtualList::Disconnect() {
    auto area = Body() ? Body()->Find<Area>() : nullptr;
    if (area) area->list = nullptr;
    for (auto& row : rows) HidePart(*row);
    for (auto& row : spare) HidePart(*row);
    rows.clear();
    spare.clear();
}

std::shared_ptr<Label> VirtualList::TakeRow(size_t index) {
    std::shared_ptr<Label> row;
    if (spare.empty()) {
        row = std::make_shared<Label>("", rowTemplate);
        ShowPart(*row, PartOf(*Body(), "Rows"));
    } else {
        row = std::move(spare.back());
        spare.pop_back();
        row->SetShown(true);
    }
    Bind(*row, index);
    return row;
}

void VirtualList::Bind(Label& row, size_t index) {
    bind(row, index);
    if (auto text = row.Body()->Find<GrowWithText>()) text->Grow();
}

void VirtualList::LetGo(std::shared_ptr<Label> row) {
    row->SetShown(false);
    spare.push_back(std::move(row));
}

void VirtualList::Refresh() {
    if (!Body() || !bind) return;
    DropMissing();
    for (size_t i = 0; i < rows.size(); ++i) Bind(*rows[i], first + i);
    Fill();
}

/// Removes the rows of items that no longer exist.
void VirtualList::DropMissing() {
    auto all = Count();
    while (!rows.empty() && first + rows.size() > all) {
        LetGo(std::move(rows.back()));
        rows.pop_back();
    }
    if (first >= all) {
        first = all > 0 ? all - 1 : 0;
        hidden = 0;
    }
}

void VirtualList::ForgetFirst(size_t number) {
    if (number > first) hidden = 0;
    first -= std::min(first, number);
}

void VirtualList::ScrollTo(size_t index) {
    for (auto& row : rows) LetGo(std::move(row));
    rows.clear();
    first = index;
    hidden = 0;
    Refresh();
}

void VirtualList::ScrollToEnd() {
    // If only a few items are new, it is faster to add their rows than to fill the whole list again.
    auto all = Count(), end = first + rows.size();
    if (rows.empty() || all < end || all - end > rows.size()) return ScrollTo(all > 0 ? all - 1 : 0);
    Refresh();
    for (end = first + rows.size(); end < all; ++end) rows.push_back(TakeRow(end));
    ScrollBy(1e9f);
}

bool VirtualList::ScrollBy(float way) {
    if (!Body() || !bind) return false;
    DropMissing();
    auto before = std::pair(first, hidden);
    hidden += way;
    Fill();
    return std::pair(first, hidden) != before;
}

/// Adds and removes rows until they cover exactly the visible area, then places them.
void VirtualList::Fill() {
    auto& room = Rectangle::Of(PartOf(*Body(), "Rows"));
    auto height = room.Size().y;
    auto all = Count();
    float length = 0;  // total height of all rows
    for (auto& row : rows) length += HeightOf(*row);

    auto addAbove = [&] {
        while (hidden < 0 && first > 0) {
            rows.push_front(TakeRow(--first));
            hidden += HeightOf(*rows.front());
            length += HeightOf(*rows.front());
        }
        hidden = std::max(hidden, 0.0f);
    };
    auto dropAbove = [&] {
        while (rows.size() > 1 && hidden >= HeightOf(*rows.front())) {
            auto gone = HeightOf(*rows.front());
            hidden -= gone;
            length -= gone;
            ++first;
            LetGo(std::move(rows.front()));
            rows.pop_front();
        }
    };
    addAbove();
    while (length - hidden < height && first + rows.size() < all) {
        rows.push_back(TakeRow(first + rows.size()));
        length += HeightOf(*rows.back());
        // Rows that have left the visible area are used again at once, so that scrolling far needs no extra
        // rows.
        dropAbove();
    }
    // If the items below don't fill the area, put the last row at its lower edge, and add rows above.
    if (length - hidden < height) {
        hidden = length - height;
        addAbove();
    }
    dropAbove();
    while (!rows.empty() && length - HeightOf(*rows.back()) - hidden >= height) {
        length -= HeightOf(*rows.back());
        LetGo(std::move(rows.back()));
        rows.pop_back();
    }

    isAtEnd = first + rows.size() == all && length - hidden < height + 1;
    auto top = -hidden;
    for (auto& row : rows) {
        auto rowHeight = HeightOf(*row);
        Rectangle::Of(*row->Body()).SetOffsets(Axis::Up, 1, -top - rowHeight, -top);
        top += rowHeight;
    }
}

}  // namespace platform::Elements
