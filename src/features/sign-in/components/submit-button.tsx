/*
 * Submits a form and shows while it is busy. The element around the button also serves to find the
 * surrounding form element, which useProblemFocus works with.
 */
import { useRef } from 'react';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import type { AnyForm } from '#core/ui/form/any-form.ts';
import { useProblemFocus } from '#core/ui/form/use-problem-focus.ts';
import styles from './submit-button.module.css';

interface SubmitButtonProps {
  label: string;
  form: AnyForm;
  testId: string;
}

/** The main button of a form. Pressing Enter in a field has the same effect. */
export function SubmitButton({ label, form, testId }: SubmitButtonProps) {
  const place = useRef<HTMLDivElement>(null);
  // Passed as a function because the ref is still null during the first render. It finds nothing
  // unless the button stands inside a form element.
  useProblemFocus(form, () => place.current?.closest('form'));
  return (
    <div ref={place} className={styles.place}>
      <IntentButton
        type="submit"
        size="xl"
        label={label}
        loading={form.busy}
        onPress={form.submit}
        testId={testId}
      />
    </div>
  );
}
