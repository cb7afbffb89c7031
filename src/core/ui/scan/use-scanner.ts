import { type RefObject, useContext, useEffect, useEffectEvent } from 'react';
import { useContainer } from '#core/providers/react.tsx';
import { ModalScopeContext } from '../modal/modal-scope.ts';
import { codeHearersProvider } from './code-hearers.ts';

interface Options {
  /** Only takes what is scanned while the focus is in there, such as in a field for codes. */
  within?: RefObject<Element | null>;
  /** Also takes what is scanned while a dialog is open above the page, unless the dialog itself waits for codes. */
  hearsBelow?: boolean;
}

/**
 * Takes the codes that are scanned while this page or dialog is the top one, wherever the focus is.
 *
 *     useScanner((code) => openPart(code));
 */
export function useScanner(
  onScan: ((code: string) => unknown) | undefined,
  { within, hearsBelow = false }: Options = {},
): void {
  const container = useContainer();
  const modal = useContext(ModalScopeContext)?.id;
  const take = useEffectEvent((code: string) => onScan?.(code));
  const isWaiting = onScan !== undefined;
  useEffect(() => {
    if (!isWaiting) return;
    const hearers = container.read(codeHearersProvider);
    const own = {
      take: (code: string) => take(code),
      modal,
      within: within && (() => within.current),
      hearsBelow,
    };
    hearers.push(own);
    return () => void hearers.splice(hearers.indexOf(own), 1);
  }, [container, modal, within, hearsBelow, isWaiting]);
}
