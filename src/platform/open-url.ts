import { leaveForProgram } from './closing-window.ts';

/** How long another program may take to appear. */
const PATIENCE_MS = 2500;

/** Opens an address outside the app. False if no program took it. */
export function openUrl(address: string): Promise<boolean> {
  if (address.startsWith('http')) return Promise.resolve(openPage(address));
  const taken = losesFocus();
  // For a call or an e-mail the page stays: a window of its own would remain open and empty.
  leaveForProgram(address);
  return taken;
}

function openPage(address: string): boolean {
  // Not with `noopener`: the browser would then not tell whether the page was opened.
  const page = window.open(address, '_blank');
  if (page) page.opener = null;
  return page !== null;
}

/** Browsers do not tell whether a program opened a `tel:` or `sms:` address. But a program that did takes the focus. */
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
