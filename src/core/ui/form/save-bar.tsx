import { useErrorText } from '#core/l10n/error-text.ts';
import { useText } from '#core/l10n/language.ts';
import { save as saveLabel, unsavedChanges } from '#core/l10n/messages.ts';
import { useSaveShortcut } from '../page/use-save-shortcut.ts';
import { FormActionBar } from './form-action-bar.tsx';
import type { SaveAction } from './save-action.ts';
import styles from './save-bar.module.css';

interface SaveBarProps {
  /** There is something to save; without, there is no bar. */
  dirty: boolean;
  save: SaveAction;
  onDiscard?: (() => unknown) | undefined;
  message?: string;
  label?: string;
  discardLabel?: string;
  /** How wide the form above is. */
  maxWidth?: number;
}

/**
 * Comes up under a form that has unsaved changes, such as a settings page. Ctrl+S saves too.
 *
 *     <Page title={t(taxes)} footer={<SaveBar dirty={form.dirty} save={save} onDiscard={form.reset} />}>…</Page>
 */
export function SaveBar({ dirty, save, onDiscard, message, label, discardLabel, maxWidth }: SaveBarProps) {
  const t = useText();
  const errorText = useErrorText();
  const run = dirty && !save.busy ? () => save.run() : undefined;
  useSaveShortcut(run);
  if (!dirty) return null;
  const failed = save.error !== undefined && !save.busy;
  return (
    <div className={styles.slot}>
      <div>
        <FormActionBar
          label={label ?? t(saveLabel)}
          onPress={run}
          shortcut="Ctrl+S"
          loading={save.busy}
          testId="tvx-save-bar.save"
          onCancel={onDiscard}
          cancelLabel={discardLabel}
          cancelTestId="tvx-save-bar.discard"
          status={
            <p className={failed ? styles.error : undefined} role="status" data-testid="tvx-save-bar.message">
              {failed ? errorText(save.error) : (message ?? t(unsavedChanges))}
            </p>
          }
          maxWidth={maxWidth}
          barTestId="tvx-save-bar"
        />
      </div>
    </div>
  );
}
