#include "server/pages.h"

#include "base/log.h"
#include "server/keeper.h"

namespace {

struct LoadCall {
    std::string cursor;
    static constexpr Fields fields{field("cursor", &LoadCall::cursor)};
};

}  // namespace

Task<bool> Pages::next() {
    constexpr int MOST = 1000, TRIES = 3;
    constexpr double PAUSE = 2;
    if (number_ > 0 && page.cursor.empty()) co_return false;
    if (++number_ > MOST) throw Keeper::refused("dalvorn: в базе больше {} страниц", MOST);
    const std::string call = json::text(LoadCall{std::exchange(page, {}).cursor});
    StoreAnswer answer = co_await store_.call("ks_load", call);
    for (int attempt = 1; !answer.ok() && attempt <= TRIES; ++attempt) {
        logs::warning("dalvorn: страница загрузки {} не пришла ({}), повтор {}", number_, answer.error,
                      attempt);
        co_await store_.pause(PAUSE);
        answer = co_await store_.call("ks_load", call);
    }
    if (!answer.ok()) throw Keeper::refused("dalvorn: загрузка не удалась: {}", answer.error);
    if (const auto fault = json::parse(answer.body, page, {.form = Form::store}))
        throw Keeper::refused("dalvorn: страница {} не читается ({})", number_, fault->text());
    if (page.world && page.world->text == "null") page.world.reset();
    co_return true;
}
