void BenchmarkObjects();
void BenchmarkInstantiate();
void BenchmarkWorldBoxes();

// One line each: name, ours, theirs, ratio.
int main() {
    BenchmarkObjects();
    BenchmarkInstantiate();
    BenchmarkWorldBoxes();
}
