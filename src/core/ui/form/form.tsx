import { type ReactNode, useRef } from 'react';
import styles from './form.module.css';
import type { AnyForm } from './use-form.ts';
import { useProblemFocus } from './use-problem-focus.ts';

interface FormProps {
  form: AnyForm;
  /** Enter in a field saves, as in a dialog. A longer form does not end because somebody scans a code into it. */
  savesOnEnter?: boolean;
  children: ReactNode;
}

/** Around the fields of a form, for pages of their own kind: goes to the first field that has to be corrected. */
export function Form({ form, savesOnEnter = false, children }: FormProps) {
  const element = useRef<HTMLFormElement>(null);
  useProblemFocus(form, () => element.current);
  return (
    <form
      ref={element}
      className={styles.form}
      noValidate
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
