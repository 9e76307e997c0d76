void BenchmarkObjects();
void BenchmarkInstantiate();

// One line each: name, ours, theirs, ratio.
int main() {
    BenchmarkObjects();
    BenchmarkInstantiate();
}
