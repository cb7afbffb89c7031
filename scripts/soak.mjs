// npm run soak [count] [seed]: runs random histories of several devices and the shop server, on all of the processor's cores.
// Beside them, members press what the app offers, in as many stories.
import { fork, spawn } from 'node:child_process';
import { once } from 'node:events';
import { availableParallelism } from 'node:os';
import { loadSource } from './load-source.mjs';

const startedAt = Date.now();
const [count = 1000, seed = startedAt % 1_000_000, isShare] = process.argv.slice(2).map(Number);
if (isShare) await liveThrough();
else await share();

/** Divides the histories among several processes. The first failure ends them all. */
async function share() {
  const most = Math.min(availableParallelism(), Math.ceil(count / 10));
  const size = Math.ceil(count / most);
  const shares = Array.from({ length: most }, (_, index) => ({
    count: Math.min(size, count - index * size),
    seed: seed + index * size,
  }));
  const walk = ['node_modules/vitest/vitest.mjs', 'run', 'server/testing/walk'];
  const processes = shares.flatMap(({ count, seed }) => [
    fork(import.meta.filename, [count, seed, 1].map(String)),
    spawn(process.execPath, walk, {
      env: { ...process.env, SEED: String(seed), STORIES: String(count) },
      stdio: 'inherit',
    }),
  ]);
  const ended = processes.map(async (process) => {
    const [code] = await once(process, 'exit');
    if (code !== 0) for (const other of processes) other.kill();
    return code === 0;
  });
  const isWell = (await Promise.all(ended)).every(Boolean);
  if (isWell) console.log(`${count} histories in ${Math.round((Date.now() - startedAt) / 1000)} s`);
  process.exit(isWell ? 0 : 1);
}

async function liveThrough() {
  const { soak } = await loadSource('/server/testing/soak.ts');
  process.exit((await soak(count, seed)) ? 0 : 1);
}
