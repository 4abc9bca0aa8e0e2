// Brackets one user edit. Layers and the options bar wait for the end of the outermost bracket
// before they follow the edit.
#pragma once

#include "engine/document/Document.h"

namespace Calvora {

class Transaction {
 public:
  explicit Transaction(Document& document) : document_(document) {
    document_.GetData().BeginTransaction();
  }
  Transaction(const Transaction&) = delete;
  Transaction& operator=(const Transaction&) = delete;
  ~Transaction() { document_.GetData().EndTransaction(); }

 private:
  Document& document_;
};

}  // namespace Calvora
