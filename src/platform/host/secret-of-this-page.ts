import { secretElementId } from './protocol.ts';

const entry = 'tolvanix.secret';

/**
 * Lets this page in with the host. Told once, to the page that is opened by the host's address; a reload and other tabs
 * find it in the storage of this address, which the other ports of the machine cannot read, as they could a cookie.
 */
export function secretOfThisPage(): string {
  const told = document.getElementById(secretElementId)?.getAttribute('content');
  if (told) localStorage.setItem(entry, told);
  return told ?? localStorage.getItem(entry) ?? 'none';
}
