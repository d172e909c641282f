/*
 * Times two things: building a store with all languages, and looking up one text in a store that
 * is set up before the loop.
 */
#include <benchmark/benchmark.h>

#include "translate.h"
#include "translation_store.h"

namespace {

// What the start pays for all languages.
void Register(benchmark::State& state) {
  for (auto _ : state) {
    // A new store in each round, so that registration is paid for each time.
    TranslationStore store;
    store.registerTranslations(mergedTranslations());
    store.setLocale({"de", "DE"});
    store.setFallbackLocale({"en", "US"});
    benchmark::DoNotOptimize(store);
  }
}
BENCHMARK(Register);

void Translate(benchmark::State& state, const QString& key) {
  initTranslations();
  translationStore().setLocale({"de", "DE"});
  for (auto _ : state) benchmark::DoNotOptimize(translate(key));
}
BENCHMARK_CAPTURE(Translate, Label, "firmware_update_now");
BENCHMARK_CAPTURE(Translate, NameOfTheUser, "Living room");

}  // namespace

BENCHMARK_MAIN();
