import { type Container, service, state } from '#core/providers/index.ts';
import { isTouchDevice } from '../fields/touch-device.ts';

/** Somebody who waits for codes from a barcode scanner. */
export interface CodeHearer {
  readonly take: (code: string) => unknown;
  /** The dialog that it is part of. Undefined for a page. */
  readonly modal: string | undefined;
  /** Given if it only waits for codes that are scanned into this part of the screen. */
  readonly within: (() => Element | null) | undefined;
  /** A page that also takes what is scanned while a dialog is open above it, and the dialog does not. */
  readonly hearsBelow: boolean;
}

/** Everybody on the screen who waits for codes, the latest last. */
export const codeHearersProvider = service('codeHearers', (): CodeHearer[] => []);

/** Whether a barcode scanner has been used since the app was opened. */
export const hasScannerProvider = state('hasScanner', () => false);

/**
 * Whether a search may get the focus by itself. On a touch screen, a keyboard would cover what is found, but not while a scanner
 * takes its place.
 */
export function mayFocusSearch(container: Pick<Container, 'read'>): boolean {
  return !isTouchDevice() || container.read(hasScannerProvider);
}

/** Who gets a code that was scanned while `focused` had the focus, and `modal` was the top dialog. */
export function hearerOf(
  hearers: readonly CodeHearer[],
  { focused, modal }: { focused: Element | null; modal: string | undefined },
): CodeHearer | undefined {
  const anywhere = hearers.filter(({ within }) => !within);
  return (
    hearers.findLast(({ within }) => within?.()?.contains(focused)) ??
    anywhere.findLast((hearer) => hearer.modal === modal) ??
    anywhere.findLast(({ hearsBelow }) => hearsBelow)
  );
}
