#pragma once

#include "net/kingdom_line.h"

/// After a change of the password the kingdom has to end all other sessions of the account. It is told with
/// each connection until it has answered.
class SessionCut {
  public:
    SessionCut(Wire& wire, Account& account, KingdomLine& line)
        : wire_(wire), account_(account), line_(line) {}

    /// The password has just changed.
    void begin() { beginning_ = outlive_others(); }
    void tell();
    void take(const PongMessage& message);
    void forget() { beginning_.end(); }

  private:
    Task<> outlive_others();

    Wire& wire_;
    Account& account_;
    KingdomLine& line_;
    int ping_ = 0;  ///< that comes back when the kingdom knows
    Task<> beginning_;
};
