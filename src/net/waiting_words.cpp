#include "net/waiting_words.h"

#include <algorithm>

#include "base/clock.h"
#include "base/json_reader.h"
#include "base/json_writer.h"
#include "base/log.h"
#include "base/settings_file.h"

WaitingWords::WaitingWords(std::string file) : file_(std::move(file)) {
    const std::string kept = SettingsFile(file_).text("waiting", "words");
    if (!kept.empty() && json::parse(kept, words_)) words_.clear();
}

void WaitingWords::save() const {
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

void WaitingWords::add(Word word) {
    words_.push_back(std::move(word));
    save();
}

void WaitingWords::pause(double seconds) { next_at_ = std::max(next_at_, clocks::steady() + seconds); }

std::optional<std::string> WaitingWords::next(std::int64_t now) {
    if (words_.empty() || clocks::steady() < next_at_) return std::nullopt;
    const Word word = std::move(words_.front());
    words_.erase(words_.begin());
    save();
    if (word.until > 0 && word.until < now) return next(now);
    pause(READ);
    return word.text;
}

void WaitingWords::clear() {
    if (words_.empty()) return;
    words_.clear();
    save();
}
