import { useText } from '#core/l10n/language.ts';
import { save, unsavedChanges } from '#core/l10n/messages.ts';
import type { Text } from '#core/l10n/text.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useSaveShortcut } from '../page/use-save-shortcut.ts';
import type { AnyForm } from './any-form.ts';
import { saveIconOf } from './form.tsx';
import { FormActionBar } from './form-action-bar.tsx';
import { FormMessage } from './form-message.tsx';
import styles from './save-bar.module.css';
import { useLeaveGuard } from './use-leave-guard.ts';

interface SaveBarProps {
  form: AnyForm;
  message?: string;
  label?: string;
  discardLabel?: string;
  /** Asked before the changes are lost. */
  lossMessage?: Text;
}

/**
 * Appears below a form with unsaved changes, such as a settings page, and asks before they are lost. Ctrl+S saves.
 *
 *     <Page title={t(taxes)} maxWidth={formWidths[1]} footer={<SaveBar form={form} />}>
 *       <Form form={form}><FormBody>…</FormBody></Form>
 *     </Page>
 */
export function SaveBar({ form, message, label, discardLabel, lossMessage }: SaveBarProps) {
  const t = useText();
  const navigator = useNavigator();
  const { dirty, busy } = form;
  const submit = dirty && !busy ? form.submit : undefined;
  useLeaveGuard(dirty, navigator.pop, {
    message: lossMessage,
    interrupt: form.interrupt,
    isSaving: form.isSaving,
  });
  useSaveShortcut(submit);
  if (!dirty) return null;
  return (
    <div className={styles.slot}>
      <div>
        <FormActionBar
          label={label ?? t(save)}
          icon={saveIconOf({ saveLabel: label })}
          onPress={submit}
          shortcut="Ctrl+S"
          loading={busy}
          testId="tvx-save-bar.save"
          onCancel={form.discard}
          cancelLabel={discardLabel}
          cancelTestId="tvx-save-bar.discard"
          message={<FormMessage form={form} countsFields />}
          status={
            <p role="status" data-testid="tvx-save-bar.message">
              {message ?? t(unsavedChanges)}
            </p>
          }
          barTestId="tvx-save-bar"
        />
      </div>
    </div>
  );
}
