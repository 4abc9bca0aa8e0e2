// The names that layouts use for the numbers of the framework: options, styles, fonts.
#pragma once

namespace Vantor {

class CViewParams;

void DefineFrameworkConstants(CViewParams& params);

}  // namespace Vantor
