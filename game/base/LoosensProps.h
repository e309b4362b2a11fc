#pragma once

namespace Game {

/// On whatever knocks props loose by touching them.
class LoosensProps {
public:
    virtual ~LoosensProps() = default;
};

}  // namespace Game
