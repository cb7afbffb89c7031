import { secretElementId } from './protocol.ts';

const entry = 'tolvanix.secret';

/**
 * Proves to the host that this page may have the device. The host gives the secret only to a page that is opened by its full
 * address. It is kept in the storage of this origin, for reloads and other tabs. Unlike a cookie, that cannot be read by pages
 * on other ports of this machine.
 */
export function secretOfThisPage(): string {
  const told = document.getElementById(secretElementId)?.getAttribute('content');
  if (told) localStorage.setItem(entry, told);
  return told ?? localStorage.getItem(entry) ?? 'none';
}
