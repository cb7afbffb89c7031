// npm run bench: how fast the app is on this machine, one line a measurement. Words after it choose some, such as `reports`.
import { build } from './build.mjs';
import { loadSource } from './load-source.mjs';
import { prepare } from './prepare.mjs';

prepare();
const folder = await build();
const { runBenchmarks } = await loadSource('/bench/main.ts');
await runBenchmarks(folder, process.argv.slice(2));
process.exit();
