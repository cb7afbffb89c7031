import { spawn } from 'node:child_process';
import { addressForOnce } from './door.ts';
import { leaveWayIn } from './way-in.ts';

/** Prints the app's address, and opens it if somebody is sitting at this machine. */
export async function showAddress(address: string): Promise<void> {
  console.log(`Tolvanix: ${address}`);
  if (!process.stdout.isTTY || process.env.CI) return;
  // Without a way in, there is still the printed address.
  const [program, ...args] = await commandToOpen(address).catch(() => []);
  if (!program) return;
  spawn(program, args, { stdio: 'ignore', detached: true })
    .on('error', () => {})
    .unref();
}

/** The command that opens the app in the user's browser. Empty if there is no screen. */
export async function commandToOpen(address: string, home?: string): Promise<string[]> {
  const once = addressForOnce(address);
  const { platform, env } = process;
  // Windows shows a program's command line to its own user alone. Elsewhere everybody on the machine can read it.
  if (platform === 'win32') return ['rundll32', 'url.dll,FileProtocolHandler', once];
  if (platform !== 'darwin' && !env.DISPLAY && !env.WAYLAND_DISPLAY) return [];
  return [platform === 'darwin' ? 'open' : 'xdg-open', await leaveWayIn(once, home)];
}
