#include "net/waiting_words.h"

#include <algorithm>

#include "base/clock.h"
#include "base/json_reader.h"
#include "base/json_writer.h"
#include "base/log.h"
#include "base/settings_file.h"

WaitingWords::WaitingWords(std::string file) : file_(std::move(file)) {
    const std::string kept = SettingsFile(file_).text("waiting", "words");
    is_kept_ = !kept.empty();
    if (is_kept_ && json::parse(kept, words_)) words_.clear();
}

WaitingWords::~WaitingWords() {
    if (is_kept_) save();
}

void WaitingWords::save() {
    is_kept_ = !words_.empty();
    SettingsFile settings(file_);
    if (words_.empty())
        settings.remove("waiting", "words");
    else
        settings.set_text("waiting", "words", json::text(words_));
    try {
        settings.save();
    } catch (const std::exception& error) {
        logs::warning("{}", error.what());  // he reads them if he stays
    }
}

bool WaitingWords::hear(const Word& word) {
    constexpr std::size_t MOST = 100;
    if (word.now == 0) return true;
    const auto is_same = [&](const Word& each) { return each.now == word.now && each.text == word.text; };
    if (std::ranges::any_of(heard_, is_same)) return false;
    heard_.push_back(word);
    if (heard_.size() > MOST) heard_.pop_front();
    return true;
}

bool WaitingWords::take_place() {
    constexpr double AT_ONCE = 0.5;
    const double now = clocks::steady();
    if (now - told_at_.front() < AT_ONCE) return false;
    told_at_ = {told_at_.back(), now};
    pause(READ);
    return true;
}

void WaitingWords::keep(std::vector<Word> words) {
    for (Word& word : words) {
        std::erase_if(words_, [&](const Word& same) { return same.text == word.text; });  // once is enough
        words_.push_back(std::move(word));
    }
    save();
}

void WaitingWords::pause(double seconds) { next_at_ = std::max(next_at_, clocks::steady() + seconds); }

std::optional<std::string> WaitingWords::next(std::int64_t now) {
    if (words_.empty() || clocks::steady() < next_at_) return std::nullopt;
    const Word word = std::move(words_.front());
    words_.erase(words_.begin());
    if (words_.empty() && is_kept_) save();  // not each time: that could be seen
    if (word.is_over(now)) return next(now);
    pause(READ);
    return word.text;
}

void WaitingWords::clear() {
    words_.clear();
    heard_.clear();
    if (is_kept_) save();
}
