// Runs a source file as a program, without building it.
import { loadSource } from './load-source.mjs';

await loadSource(process.argv[2]);
