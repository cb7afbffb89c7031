// npm run bench: measures the app's speed on this machine, one line for each measurement. Further words choose some of
// them, such as `reports`.
import { build } from './build.mjs';
import { loadSource } from './load-source.mjs';

const folder = await build();
const { runBenchmarks } = await loadSource('/bench/main.ts');
await runBenchmarks(folder, process.argv.slice(2));
process.exit();
