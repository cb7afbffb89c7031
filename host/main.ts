/*
 * Starts the host with the built page and shows its address. If the host is already running, it
 * shows the address that one left, if any, and exits without an error code.
 */
import { fileURLToPath } from 'node:url';
import { builtPage } from './built-page.ts';
import { AlreadyRunningError } from './folder-lock.ts';
import { showAddress } from './show-address.ts';
import { listenHere, startHost } from './start-host.ts';

// In the built program, the page is in a folder next to this file.
try {
  const page = builtPage(fileURLToPath(new URL('page', import.meta.url)));
  const host = await startHost({ server: await listenHere(), page });
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
    // Exits even if closing fails. A second signal of the same kind finds no handler and ends the
    // process at once.
    process.once(signal, () => void host.close().finally(() => process.exit()));
  }
  await showAddress(host.address);
} catch (error) {
  if (error instanceof AlreadyRunningError) {
    console.log(error.message);
    if (error.address) await showAddress(error.address);
    process.exit();
  }
  console.error(`Tolvanix could not start. ${error}`);
  process.exit(1);
}
