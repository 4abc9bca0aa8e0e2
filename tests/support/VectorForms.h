// Runs code in every vector form that this processor has.
#pragma once

#include <gtest/gtest.h>

#include "engine/image/Vectorized.h"

template <class Function>
void InEachVectorForm(Function&& function) {
  using Calvora::VectorForm;
  const VectorForm widest = Calvora::vectorForm;
  for (const VectorForm form : {VectorForm::kSse2, VectorForm::kAvx2, VectorForm::kAvx512}) {
    if (form > widest) break;
    SCOPED_TRACE(testing::Message() << "vector form " << static_cast<int>(form));
    Calvora::vectorForm = form;
    function();
  }
  Calvora::vectorForm = widest;
}
