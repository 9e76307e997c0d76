void BenchmarkObjects();
void BenchmarkInstantiate();
void BenchmarkWorldBoxes();
void BenchmarkRoomsRelay();
void BenchmarkPile();
void BenchmarkSpawn();

// One line each: name, ours, theirs, ratio.
int main() {
    BenchmarkObjects();
    BenchmarkInstantiate();
    BenchmarkWorldBoxes();
    BenchmarkRoomsRelay();
    BenchmarkSpawn();
    BenchmarkPile();
}
