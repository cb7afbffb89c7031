import type { ReactNode } from 'react';
import { useErrorText } from '#core/l10n/error-text.ts';
import { useText } from '#core/l10n/language.ts';
import { save as saveWord } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import type { Intent } from '../actions/intent-button.tsx';
import { Banner } from '../feedback/banner.tsx';
import { Page, type PageProps } from '../page/page.tsx';
import { useSaveShortcut } from '../page/use-save-shortcut.ts';
import { useShortcuts } from '../page/use-shortcuts.ts';
import { FormActionBar } from './form-action-bar.tsx';
import { FormBody, type FormWidth } from './form-body.tsx';
import type { SaveAction } from './save-action.ts';
import { useLeaveGuard } from './use-leave-guard.ts';

interface FormPageProps extends Pick<PageProps, 'title' | 'actions' | 'overflow' | 'testId'>, FormWidth {
  save: SaveAction;
  /** False while the form cannot be saved as it is. */
  canSave?: boolean;
  /** Something was changed: the user is asked before leaving. */
  dirty?: boolean;
  saveLabel?: string;
  saveIcon?: string;
  saveIntent?: Intent;
  saveTestId?: string;
  /** What the cancel button and Escape do, after asking; without it there is no such button. */
  onCancel?: (() => unknown) | undefined;
  cancelLabel?: string;
  cancelTestId?: string;
  /** A message beside the buttons. */
  status?: ReactNode;
  children: ReactNode;
}

/**
 * A page to fill in, with its buttons at the foot. Ctrl+S saves, and a failure is told above the fields.
 *
 *     const form = useDraft({ name: '', phone: '' });
 *     const save = useAction(() => customers.create(form.draft), navigator.pop);
 *     <FormPage title={t(newCustomer)} save={save} dirty={form.dirty} onCancel={navigator.pop} columns={2}>
 *       <FormSection title={t(contact)}>…</FormSection>
 *     </FormPage>
 */
export function FormPage(props: FormPageProps) {
  const { title, actions, overflow, testId, columns, maxWidth = 640, save, onCancel, children } = props;
  const t = useText();
  const errorText = useErrorText();
  const navigator = useNavigator();
  const leave = useLeaveGuard(props.dirty ?? false, onCancel ?? navigator.pop);
  const run = props.canSave === false || save.busy ? undefined : () => save.run();
  useSaveShortcut(run);
  useShortcuts({ Escape: onCancel && leave });
  return (
    <Page
      {...{ title, actions, overflow, testId }}
      bare
      footer={
        <FormActionBar
          label={props.saveLabel ?? t(saveWord)}
          icon={props.saveIcon}
          intent={props.saveIntent}
          testId={props.saveTestId}
          onPress={run}
          loading={save.busy}
          shortcut="Ctrl+S"
          onCancel={onCancel && leave}
          cancelLabel={props.cancelLabel}
          cancelTestId={props.cancelTestId}
          status={props.status}
          columns={columns}
          maxWidth={maxWidth}
        />
      }
    >
      <FormBody columns={columns} maxWidth={maxWidth}>
        {save.error !== undefined && !save.busy && <Banner tone="danger" message={errorText(save.error)} />}
        {children}
      </FormBody>
    </Page>
  );
}
