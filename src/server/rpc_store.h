#pragma once

#include "server/store.h"
#include "wire/http.h"

struct RpcRules {
    std::string url = "http://127.0.0.1:7350";  ///< of the backend
    std::string key;
    double timeout = 20;  ///< seconds
};

/// The storage of a real deployment, which belongs to the backend.
class RpcStore : public Store {
  public:
    RpcStore(Wire& wire, RpcRules rules) : wire_(wire), rules_(std::move(rules)) {}

    Task<StoreAnswer> call(std::string_view operation, std::string payload) override;
    Task<> pause(double seconds) override { return wire_.pause(seconds); }

    std::int64_t errors = 0;         ///< calls that failed or were refused
    std::size_t save_max_bytes = 0;  ///< the largest call that saved something

  private:
    Wire& wire_;
    const RpcRules rules_;
};

/// Judges what the backend has answered.
StoreAnswer store_answer(HttpResult result);
