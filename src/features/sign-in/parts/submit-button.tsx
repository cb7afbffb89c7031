import { IntentButton } from '#core/ui/actions/intent-button.tsx';

interface SubmitButtonProps {
  label: string;
  /** As `useCheckedForm` gives it. */
  form: { readonly busy: boolean; readonly submit: () => void };
  testId: string;
}

/** The main button of these pages. Enter in a field presses it too. */
export function SubmitButton({ label, form, testId }: SubmitButtonProps) {
  return (
    <IntentButton
      type="submit"
      size="xl"
      label={label}
      loading={form.busy}
      onPress={form.submit}
      testId={testId}
    />
  );
}
