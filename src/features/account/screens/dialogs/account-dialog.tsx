import type { ReactNode } from 'react';
import type { Intent } from '#core/ui/actions/intent-button.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import styles from './account-dialog.module.css';

interface AccountDialogProps {
  title: string;
  label: string;
  intent?: Intent;
  icon?: string;
  /** As `useCheckedForm` gives it. */
  form: { busy: boolean; message: string | undefined; submit: () => void };
  children: ReactNode;
  testIds: { primary: string; message: string };
}

/** A small form that the server has to agree to. What it refuses shows below the fields, and nothing typed is lost. */
export function AccountDialog({ title, label, intent, icon, form, children, testIds }: AccountDialogProps) {
  return (
    <ModalScaffold
      title={title}
      primaryLabel={label}
      primaryIntent={intent}
      primaryIcon={icon}
      onPrimary={form.submit}
      busy={form.busy}
      staysWhileBusy
      testIds={testIds}
    >
      <form
        className={styles.content}
        noValidate
        onSubmit={(event) => {
          event.preventDefault();
          form.submit();
        }}
      >
        {children}
        {form.message && <Banner tone="danger" message={form.message} testId={testIds.message} />}
        {/* Enter in a field presses it; the one to be seen stands below, outside the form. */}
        <button type="submit" hidden />
      </form>
    </ModalScaffold>
  );
}
