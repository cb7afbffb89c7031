import { type KeyboardEvent, type ReactNode, useRef, useState } from 'react';
import { WedgeReader } from '../scan/wedge-reader.ts';
import styles from './form.module.css';
import type { AnyForm } from './use-form.ts';
import { useProblemFocus } from './use-problem-focus.ts';

interface FormProps {
  form: AnyForm;
  /** Enter in a field saves, as in a dialog, unless it ends a code that a barcode scanner typed. */
  savesOnEnter?: boolean;
  /** Brings up the part that a field stands in, where the form shows one at a time: true when it has to be drawn first. */
  show?: (field: HTMLElement) => boolean;
  children: ReactNode;
}

/** Around the fields of a form, for pages of their own kind: goes to the first field that has to be corrected. */
export function Form({ form, savesOnEnter = false, show, children }: FormProps) {
  const element = useRef<HTMLFormElement>(null);
  useProblemFocus(form, () => element.current, show);
  const [scanner] = useState(() => new WedgeReader());

  function hearScanner(event: KeyboardEvent) {
    const endsCode = scanner.press(event) !== undefined;
    // In a text of several lines it begins the next one.
    if (endsCode && event.target instanceof HTMLInputElement) event.preventDefault();
  }

  return (
    <form
      ref={element}
      className={styles.form}
      noValidate
      onKeyDown={hearScanner}
      onSubmit={(event) => {
        event.preventDefault();
        if (savesOnEnter) form.submit();
      }}
    >
      {children}
      {/* Enter in a field presses it. */}
      {savesOnEnter && <button type="submit" hidden />}
    </form>
  );
}
