// Runs code in every vector form that this processor has.
#pragma once

#include <gtest/gtest.h>

#include "processor/Vectorized.h"

// Calls the function once per vector form, from plain up to the widest, by switching the global
// setting.
template <class Function>
void InEachVectorForm(Function&& function) {
  using Processor::VectorForm;
  const VectorForm widest = Processor::vectorForm;
  for (const VectorForm form : {VectorForm::kPlain, VectorForm::kAvx2, VectorForm::kAvx512}) {
    // Relies on the forms being listed in ascending order.
    if (form > widest) break;
    SCOPED_TRACE(testing::Message() << "vector form " << static_cast<int>(form));
    Processor::vectorForm = form;
    function();
  }
  Processor::vectorForm = widest;
}
