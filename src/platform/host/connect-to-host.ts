import type { Device } from '../device.ts';
import { memoryPreferencesStore } from '../preferences-store.ts';
import type { DeviceLostError } from './device-lost.ts';
import { hostBackups } from './host-backups.ts';
import { hostDatabase } from './host-database.ts';
import { hostFiles } from './host-files.ts';
import { HostLink } from './host-link.ts';
import { hostPrinters } from './host-printers.ts';
import { secretHeader } from './protocol.ts';
import { secretOfThisPage } from './secret-of-this-page.ts';

/** The connection from a page to its host. */
export interface Reach {
  readonly openSocket: (path: string) => WebSocket;
  readonly fetch: typeof fetch;
}

interface Options {
  /** Takes the device away from the page that has it. */
  takeOver?: boolean;
  /** Called when another page has taken the device, or the host stays unreachable. `reconnect` tries again. */
  onLost?: (error: DeviceLostError, reconnect: () => Promise<void>) => void;
  reach?: Reach;
}

/** The device that this page runs on. Throws a `DeviceLostError` if another page has it. */
export async function connectToHost({
  takeOver = false,
  onLost = () => {},
  reach = reachOfThisPage(),
}: Options = {}): Promise<Device> {
  const link = new HostLink({
    openSocket: reach.openSocket,
    takeOver,
    onLost: (error) => onLost(error, () => link.reconnect()),
  });
  const facts = await link.ready();
  const preferences = memoryPreferencesStore(facts.preferences);
  return {
    platform: facts.platform,
    info: facts.info,
    shopServer: facts.shopServer,
    sql: hostDatabase(link),
    files: hostFiles(reach.fetch, link.page),
    backups: hostBackups(reach.fetch, link.page),
    printers: { network: hostPrinters(reach.fetch, link.page) },
    secureStore: {
      read: (key) => link.call('readSecret', key),
      write: (key, value) => link.call('writeSecret', key, value),
      delete: (key) => link.call('deleteSecret', key),
    },
    preferences: {
      read: preferences.read,
      keys: preferences.keys,
      async write(key, value) {
        await Promise.all([preferences.write(key, value), link.call('writePreference', key, value)]);
      },
      async delete(key) {
        await Promise.all([preferences.delete(key), link.call('deletePreference', key)]);
      },
    },
  };
}

function reachOfThisPage(): Reach {
  const secret = secretOfThisPage();
  return {
    openSocket: (path) => new WebSocket(`ws://${location.host}${path}`, secret),
    fetch: (path, init) => fetch(path, { ...init, headers: { ...init?.headers, [secretHeader]: secret } }),
  };
}
