/*
 * Times the URL encoding of one short JSON text, with its braces, quotes and colons.
 */
#include <benchmark/benchmark.h>

#include "talk/url_encode.h"

static void EncodeQueryValue(benchmark::State& state) {
    const std::string value = R"({"event":"level up","player":"\xC3\x89lise","coins":1500})";
    for (auto _ : state) benchmark::DoNotOptimize(talk_base::UrlEncodeString(value));
}
BENCHMARK(EncodeQueryValue);
