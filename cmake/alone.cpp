// A complete program that does nothing: main returns 0 at once.
int main() {}
