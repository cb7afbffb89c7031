import { leaveForProgram } from './closing-window.ts';

/** How long another program may take to come to the front. */
const PATIENCE_MS = 2500;

/** Opens an address outside the app. False when nothing on this device took it. */
export function openUrl(address: string): Promise<boolean> {
  if (address.startsWith('http')) return Promise.resolve(openPage(address));
  const taken = losesFocus();
  // A call or a mail leaves the page where it is: a window of its own would stay behind, empty.
  leaveForProgram(address);
  return taken;
}

function openPage(address: string): boolean {
  // With `noopener` the browser would not say whether it opened the page.
  const page = window.open(address, '_blank');
  if (page) page.opener = null;
  return page !== null;
}

/** No browser says whether a program took a `tel:` or an `sms:`, but the one that did comes to the front. */
function losesFocus(): Promise<boolean> {
  return new Promise((resolve) => {
    const signs = new AbortController();
    const settle = (isTaken: boolean) => {
      signs.abort();
      clearTimeout(timer);
      resolve(isTaken);
    };
    const timer = setTimeout(() => settle(false), PATIENCE_MS);
    window.addEventListener('blur', () => settle(true), signs);
    window.addEventListener('pagehide', () => settle(true), signs);
  });
}
