import { mdiContentSaveOutline } from '@mdi/js';
import { type KeyboardEvent, type ReactNode, useRef, useState } from 'react';
import type { Intent } from '../actions/intent-button.tsx';
import { WedgeReader } from '../scan/wedge-reader.ts';
import type { AnyForm } from './any-form.ts';
import styles from './form.module.css';
import { useProblemFocus } from './use-problem-focus.ts';

interface FormProps {
  form: AnyForm;
  /** Enter in a field saves the form, as in a dialog, except at the end of a scanned code. */
  savesOnEnter?: boolean | undefined;
  /** Makes the part with this field visible, if the form shows one at a time. Returns true if it has to be drawn first. */
  show?: (field: HTMLElement) => boolean;
  children: ReactNode;
}

/** Surrounds the fields of a form on pages with a layout of their own. Moves to the first field that has to be corrected. */
export function Form({ form, savesOnEnter = false, show, children }: FormProps) {
  const element = useRef<HTMLFormElement>(null);
  useProblemFocus(form, () => element.current, show);
  const [scanner] = useState(() => new WedgeReader());

  function hearScanner(event: KeyboardEvent) {
    const endsCode = scanner.press(event) !== undefined;
    // In a text of several lines, Enter starts a new one.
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
      {/* Enter in a field presses this button. */}
      {savesOnEnter && <button type="submit" hidden />}
    </form>
  );
}

/** The texts and states of a form's buttons, on a page or in a dialog. */
export interface FormButtons {
  saveLabel?: string;
  /** By default a button that only saves has its usual icon. */
  saveIcon?: string;
  saveIntent?: Intent;
  /**
   * False if there is nothing to save, or saving is not allowed. Errors in the values don't count: they are shown when
   * somebody tries to save.
   */
  canSave?: boolean;
  cancelLabel?: string;
  testIds?: {
    save?: string | undefined;
    cancel?: string | undefined;
    /** The test id of the message above the buttons. */
    message?: string | undefined;
    /** The test id of a dialog's close button. */
    close?: string | undefined;
  };
}

export function saveIconOf({ saveLabel, saveIcon }: FormButtons): string | undefined {
  return saveIcon ?? (saveLabel === undefined ? mdiContentSaveOutline : undefined);
}
