#include "server/rpc_store.h"

#include "base/json_reader.h"
#include "base/text.h"

namespace {

struct Verdict {
    bool ok = true;
    std::string err = "отказ";
    std::optional<std::int64_t> bytes;

    static constexpr Fields fields{field("ok", &Verdict::ok), field("err", &Verdict::err),
                                   field("bytes", &Verdict::bytes)};
};

constexpr int DONE = 200, SERVER_FAILED = 500;

}  // namespace

Task<StoreAnswer> RpcStore::call(std::string_view operation, std::string payload) {
    constexpr std::size_t MOST = std::size_t{256} << 20;
    if (operation == "ks_save") save_max_bytes = std::max(save_max_bytes, payload.size());
    HttpCall call{.method = "POST",
                  .url = rules_.url + "/v2/rpc/" + std::string(operation) +
                         "?http_key=" + http::encode(rules_.key) + "&unwrap",
                  .headers = {{"Content-Type", "application/json"}},
                  .body = std::move(payload),
                  .timeout = rules_.timeout,
                  .limit = MOST};
    StoreAnswer answer = store_answer(co_await http::send(wire_, std::move(call)));
    if (!answer.ok()) ++errors;
    co_return answer;
}

StoreAnswer store_answer(HttpResult result) {
    if (result.status != DONE) {
        constexpr std::size_t SHOWN = 200;
        const std::string start = text::encode(text::decode(result.body).substr(0, SHOWN));
        return {.error = "http " + std::to_string(result.status) + " " + start,
                .is_known = result.status != 0 && result.status < SERVER_FAILED,
                .is_heard = result.status != 0};
    }
    json::Reader in(result.body);
    Verdict verdict;
    if (in.kind() != json::Reader::Kind::object || json::parse(result.body, verdict))
        return {.error = "json", .is_known = false};
    if (!verdict.ok)
        return {.error =
                    verdict.err + " " + (verdict.bytes ? std::to_string(*verdict.bytes) : "?") + " байт"};
    return {.body = std::move(result.body)};
}
