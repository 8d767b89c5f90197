#include "foundation/questions.h"

void ReportUnanswered(const char* collection) {
    if (collection && Asked().hasService(collection)) engine::LogError("a question about {} has no answer, though it has a service", collection);
}
