#pragma once

#include <memory>
#include <string>
#include <unordered_map>

/// What each network has of the places that there are for all. Each place holds one share of it: their
/// `use_count` tells how many it has.
class Shares {
  public:
    using Share = std::shared_ptr<void>;

    Share take(const std::string& network) {
        std::weak_ptr<void>& known = shares_[network];
        Share share = known.lock();
        if (!share) known = share = std::make_shared<char>();
        forget_old_ones();
        return share;
    }

  private:
    void forget_old_ones() {
        if (shares_.size() < enough_) return;
        std::erase_if(shares_, [](const auto& each) { return each.second.expired(); });
        enough_ = 2 * shares_.size() + 100;
    }

    std::unordered_map<std::string, std::weak_ptr<void>> shares_;
    std::size_t enough_ = 100;
};
