import { spawn } from 'node:child_process';
import { addressForOnce } from './door.ts';

/** Prints the app's address, and opens it if somebody is sitting at this machine. */
export function showAddress(address: string): void {
  console.log(`Tolvanix: ${address}`);
  const [program, ...args] = opener(addressForOnce(address));
  if (!program || !process.stdout.isTTY || process.env.CI) return;
  spawn(program, args, { stdio: 'ignore', detached: true })
    .on('error', () => {})
    .unref();
}

function opener(address: string): string[] {
  if (process.platform === 'win32') return ['rundll32', 'url.dll,FileProtocolHandler', address];
  if (process.platform === 'darwin') return ['open', address];
  return process.env.DISPLAY || process.env.WAYLAND_DISPLAY ? ['xdg-open', address] : [];
}
