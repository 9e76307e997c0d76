void BenchmarkObjects();
void BenchmarkInstantiate();
void BenchmarkWorldBoxes();
void BenchmarkRoomsRelay();

// One line each: name, ours, theirs, ratio.
int main() {
    BenchmarkObjects();
    BenchmarkInstantiate();
    BenchmarkWorldBoxes();
    BenchmarkRoomsRelay();
}
