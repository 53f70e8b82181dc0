find_package(benchmark REQUIRED)

collect_sources(benchSources bench)
add_executable(bench ${benchSources})
add_dependencies(bench made_content)
target_link_libraries(bench PRIVATE scenes benchmark::benchmark)
target_precompile_headers(bench REUSE_FROM engine)
