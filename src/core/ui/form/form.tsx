import { mdiContentSaveOutline } from '@mdi/js';
import { type ReactNode, useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import { save } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import type { Intent } from '../actions/intent-button.tsx';
import { showSnack } from '../feedback/snack.ts';
import type { AnyForm } from './any-form.ts';
import styles from './form.module.css';
import { useProblemFocus } from './use-problem-focus.ts';

const howToConfirm = text(
  'Pour confirmer, appuyez sur « {button} » (Ctrl+Entrée).',
  'To confirm, press “{button}” (Ctrl+Enter).',
  'للتأكيد، اضغط على «{button}» (Ctrl+Enter).',
);

interface FormProps extends Pick<FormButtons, 'saveLabel' | 'saveIntent'> {
  form: AnyForm;
  /** Enter in a field saves the form, as in a dialog. */
  savesOnEnter?: boolean | undefined;
  /** Makes the part with this field visible, if the form shows one at a time. Returns true if it has to be drawn first. */
  show?: (field: HTMLElement) => boolean;
  children: ReactNode;
}

/** Surrounds the fields of a form on pages with a layout of their own. Moves to the first field that has to be corrected. */
export function Form(props: FormProps) {
  const { form, savesOnEnter = false, saveLabel, saveIntent, show, children } = props;
  const t = useText();
  const container = useContainer();
  const isTyped = useRef(false);
  const element = useRef<HTMLFormElement>(null);
  useProblemFocus(form, () => element.current, show);

  /**
   * Money, and what can't be taken back, need more than an Enter that may have been meant for what stood here before: somebody
   * has typed something, or they press the button.
   */
  function enter() {
    const isGrave = saveIntent === 'danger' || element.current?.querySelector('[data-figures=money]');
    if (!isGrave || form.dirty || isTyped.current) form.submit();
    else if (form.passes()) showSnack(container, t(howToConfirm, { button: saveLabel ?? t(save) }));
  }

  return (
    <form
      ref={element}
      className={styles.form}
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        if (savesOnEnter) enter();
      }}
      onInput={({ nativeEvent }) => {
        // What a scanner has typed into it was taken out again by the app, not by somebody.
        isTyped.current = nativeEvent.isTrusted;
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
  saveLabel?: string | undefined;
  /** By default a button that only saves has its usual icon. */
  saveIcon?: string;
  saveIntent?: Intent | undefined;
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
