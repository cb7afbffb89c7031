/*
 * Looks for printers by trying to open a TCP connection to the printer port of each neighbouring
 * address. The private IPv4 addresses of this device give the candidate hosts, which are probed in
 * batches. Nothing is sent, so a host counts as a printer once it accepts the connection.
 */
import { once } from 'node:events';
import { connect } from 'node:net';
import { networkInterfaces } from 'node:os';
import type { DiscoveredPrinter } from '#platform/printer-socket.ts';
import { printerPort } from '#printing/printers/printer-address.ts';

const AT_ONCE = 64;
const PROBE_MS = 600;

/** Finds printers in the local networks of this device. */
export async function searchNetwork(
  ownAddresses = localPrivateAddresses(),
  probe: (host: string) => Promise<boolean> = probePort,
): Promise<DiscoveredPrinter[]> {
  const hosts = neighboursOf(ownAddresses);
  const found: DiscoveredPrinter[] = [];
  // One batch must finish before the next starts. 253 hosts make four batches (64, 64, 64 and 61),
  // so about 2.4 seconds pass when none answers.
  for (let start = 0; start < hosts.length; start += AT_ONCE) {
    const batch = hosts.slice(start, start + AT_ONCE);
    const answers = await Promise.all(batch.map(probe));
    const addresses = batch.filter((_, index) => answers[index]).map((host) => `${host}:${printerPort}`);
    found.push(...addresses.map((address) => ({ name: address, address })));
  }
  return found;
}

/** All other addresses that have the first three numbers in common with one of these. */
function neighboursOf(ownAddresses: readonly string[]): string[] {
  const networks = new Set(ownAddresses.map((address) => address.slice(0, address.lastIndexOf('.'))));
  const hosts = [...networks].flatMap((network) =>
    Array.from({ length: 254 }, (_, index) => `${network}.${index + 1}`),
  );
  return hosts.filter((host) => !ownAddresses.includes(host));
}

function localPrivateAddresses(): string[] {
  const addresses = Object.values(networkInterfaces()).flatMap((list) => list ?? []);
  return addresses.map(({ address }) => address).filter(isPrivateIpv4);
}

/** Whether an address belongs to a private network: `10.…`, `172.16.…` to `172.31.…`, `192.168.…`. */
export function isPrivateIpv4(address: string): boolean {
  const parts = address.split('.');
  // An IPv6 address does not split into four plain numbers, so it ends here.
  if (parts.length !== 4 || !parts.every((part) => /^\d+$/.test(part))) return false;
  const [first, second = 0] = parts.map(Number);
  return first === 10 || (first === 172 && second >= 16 && second <= 31) || (first === 192 && second === 168);
}

async function probePort(host: string): Promise<boolean> {
  const socket = connect({ host, port: printerPort });
  try {
    await once(socket, 'connect', { signal: AbortSignal.timeout(PROBE_MS) });
    return true;
  } catch {
    return false;
  } finally {
    // After a timeout nothing else listens for errors, and a late one without a listener would end
    // the process.
    socket.on('error', () => {}).destroy();
  }
}
