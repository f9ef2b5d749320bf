#include "server/growth/backup.h"

#include "base/log.h"
#include "server/pages.h"
#include "server/player_record.h"
#include "server/world_parts.h"

namespace {

struct Copy {
    std::string coll = "dalvorn_bk", key;
    Id uid;
    json::Raw value;

    static constexpr Fields fields{field("coll", &Copy::coll), field("key", &Copy::key),
                                   field("uid", &Copy::uid, omit_empty), field("value", &Copy::value)};
};
struct CopyCall {
    std::vector<Copy> backup;
    static constexpr Fields fields{field("backup", &CopyCall::backup)};
};
struct Written {
    std::size_t n = 0;
    static constexpr Fields fields{field("n", &Written::n)};
};

class Copyist {
  public:
    Copyist(Store& store, std::string tag) : store_(store), tag_(std::move(tag)) {}

    Task<bool> copy(const StoredKingdom& kingdom) {
        std::vector<std::string> keys;
        const bool is_good = co_await copy_world(kingdom, keys) && co_await copy_players();
        if (!is_good) co_return false;
        WorldCore core = kingdom.core;
        core.generation = 1;
        core.parts = keys;
        std::vector<Copy> items{{.key = "bk_world_" + tag_, .value = {json::text(core)}}};
        if (!co_await write("ядра мира", std::move(items))) co_return false;
        logs::info("dalvorn: миграция — копия базы bk_world_{}: частей мира {}, игроков {}", tag_,
                   keys.size(), players_);
        co_return true;
    }

  private:
    Task<bool> copy_world(const StoredKingdom& kingdom, std::vector<std::string>& keys) {
        std::vector<WorldPiece> pieces;
        cut({"d"}, kingdom.world, pieces);
        cut({"players"}, json::text(kingdom.newer), pieces);
        Packer packer(1);
        for (WorldPiece& piece : pieces)
            if (const auto full = packer.add(std::move(piece)))
                if (!co_await copy_part(*full, keys)) co_return false;
        const auto last = packer.finish();
        co_return !last || co_await copy_part(*last, keys);
    }

    Task<bool> copy_part(const WorldPart& part, std::vector<std::string>& keys) {
        const std::string key = "bk_world_" + tag_ + "_" + std::to_string(keys.size());
        keys.push_back(key);
        std::vector<Copy> items{{.key = key, .value = {json::text(part)}}};
        co_return co_await write("части мира " + key, std::move(items));
    }

    Task<bool> copy_players() {
        Pages pages(store_);
        std::vector<Copy> items;
        std::size_t size = 0;
        while (co_await pages.next())
            for (StoredPlayer& player : pages.page.players) {
                const std::size_t own = player.state.text.size() + 1;
                if (!items.empty() && size + own > RECORD_LIMIT) {
                    if (!co_await write_players(std::exchange(items, {}))) co_return false;
                    size = 0;
                }
                items.push_back(
                    {.key = "bk_state_" + tag_, .uid = player.uid, .value = std::move(player.state)});
                size += own;
                ++players_;
            }
        co_return items.empty() || co_await write_players(std::move(items));
    }
    Task<bool> write_players(std::vector<Copy> items) {
        return write(std::to_string(items.size()) + " игроков", std::move(items));
    }

    Task<bool> write(std::string what, std::vector<Copy> items) {
        const std::size_t sent = items.size();
        std::string call = json::text(CopyCall{std::move(items)});
        const StoreAnswer answer = co_await store_.call("ks_save", std::move(call));
        Written written;
        if (answer.ok()) static_cast<void>(json::parse(answer.body, written));
        if (answer.ok() && written.n == sent) co_return true;
        logs::error("dalvorn: миграция — копия {} не записана: {}", what,
                    answer.ok()
                        ? fmt::format("модуль Nakama записал {} из {} — модуль без копии (dalvorn выложен "
                                      "раньше модуля?)",
                                      written.n, sent)
                        : answer.error);
        co_return false;
    }

    Store& store_;
    const std::string tag_;
    std::size_t players_ = 0;  ///< copied
};

}  // namespace

Task<bool> back_up(Store& store, std::string tag, const StoredKingdom& kingdom) {
    Copyist copyist(store, std::move(tag));
    co_return co_await copyist.copy(kingdom);
}
