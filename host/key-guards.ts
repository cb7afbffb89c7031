import { execFile } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type DataFolder, usualDataFolder } from './data-folder.ts';

/**
 * Protects a key, which is given in base64. The result of `seal` is not secret, but only this device can turn it back into the
 * key.
 */
export interface KeyGuard {
  readonly name: string;
  seal(key: string): Promise<string>;
  unseal(sealed: string): Promise<string>;
}

/**
 * The guards that this operating system offers, the best first. All systems have the key file. It is the only one for a folder
 * in an unusual place, so that such a folder can be copied or deleted as a whole.
 */
export function keyGuards(folder: DataFolder): KeyGuard[] {
  if (folder.path !== usualDataFolder()) return [keyFile(folder)];
  const offered: Partial<Record<NodeJS.Platform, KeyGuard>> = {
    win32: windowsAccount,
    darwin: macKeychain,
    linux: linuxKeyring,
  };
  const own = offered[process.platform];
  return own ? [own, keyFile(folder)] : [keyFile(folder)];
}

/** Stores the key in a file next to what it protects, which only its owner can read. */
export function keyFile(folder: DataFolder): KeyGuard {
  const name = 'secure-store.key';
  return {
    name: 'file',
    async seal(key) {
      await folder.replace(name, key);
      return name;
    },
    unseal: () => readFile(join(folder.path, name), 'utf8'),
  };
}

/** Encrypts with a key of the Windows account. The key is passed in the environment, as command lines can be read by others. */
const windowsAccount: KeyGuard = {
  name: 'windows-account',
  seal: (key) => protectedData('Protect', key),
  unseal: (sealed) => protectedData('Unprotect', sealed),
};

async function protectedData(method: 'Protect' | 'Unprotect', base64: string): Promise<string> {
  const powershell = join(
    process.env.SystemRoot ?? 'C:\\Windows',
    'System32/WindowsPowerShell/v1.0/powershell.exe',
  );
  const script = [
    'Add-Type -AssemblyName System.Security',
    '$bytes = [Convert]::FromBase64String($env:TOLVANIX_BYTES)',
    `[Convert]::ToBase64String([Security.Cryptography.ProtectedData]::${method}($bytes, $null, 'CurrentUser'))`,
  ].join('; ');
  return ask(powershell, ['-NoProfile', '-NonInteractive', '-Command', script], {
    env: { TOLVANIX_BYTES: base64 },
  });
}

const macKeychain: KeyGuard = {
  name: 'mac-keychain',
  async seal(key) {
    const account = randomUUID();
    // Passed as input, as the list of processes shows command lines.
    await ask('/usr/bin/security', ['-i'], {
      input: `add-generic-password -s Tolvanix -a ${account} -w ${key}\n`,
    });
    return account;
  },
  unseal: (account) =>
    ask('/usr/bin/security', ['find-generic-password', '-s', 'Tolvanix', '-a', account, '-w']),
};

const linuxKeyring: KeyGuard = {
  name: 'linux-keyring',
  async seal(key) {
    const account = randomUUID();
    const attributes = ['application', 'tolvanix', 'account', account];
    await ask('secret-tool', ['store', '--label=Tolvanix', ...attributes], { input: key });
    return account;
  },
  unseal: (account) => ask('secret-tool', ['lookup', 'application', 'tolvanix', 'account', account]),
};

/** Runs a program and returns its output. It gets a minute, as the user may have to unlock a keyring first. */
function ask(program: string, args: readonly string[], { input = '', env = {} } = {}): Promise<string> {
  return new Promise((resolve, reject) => {
    const options = { env: { ...process.env, ...env }, timeout: 60_000, windowsHide: true };
    const child = execFile(program, args, options, (error, output) => {
      const answer = output.trim();
      if (error || (!answer && !input)) reject(new Error(`${program} did not answer`));
      else resolve(answer);
    });
    // A program that ends early closes its input. Its exit code is reported anyway.
    child.stdin?.on('error', () => {}).end(input);
  });
}
