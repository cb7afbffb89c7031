import { mdiContentSaveOutline } from '@mdi/js';
import { type KeyboardEvent, type ReactNode, useRef, useState } from 'react';
import type { Intent } from '../actions/intent-button.tsx';
import { WedgeReader } from '../scan/wedge-reader.ts';
import type { AnyForm } from './any-form.ts';
import styles from './form.module.css';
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

/** How the buttons of a form are called, on a page and in a dialog. */
export interface FormButtons {
  saveLabel?: string;
  /** What merely saves has the icon for that by itself. */
  saveIcon?: string;
  saveIntent?: Intent;
  /** False while there is nothing to save, or it may not be saved. What is merely wrong is told when somebody tries. */
  canSave?: boolean;
  cancelLabel?: string;
  testIds?: {
    save?: string | undefined;
    cancel?: string | undefined;
    /** Of what is told above the buttons. */
    message?: string | undefined;
    /** Of the cross of a dialog. */
    close?: string | undefined;
  };
}

export function saveIconOf({ saveLabel, saveIcon }: FormButtons): string | undefined {
  return saveIcon ?? (saveLabel === undefined ? mdiContentSaveOutline : undefined);
}
