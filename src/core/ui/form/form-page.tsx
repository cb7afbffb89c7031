import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { save } from '#core/l10n/messages.ts';
import { useBack, useNavigator } from '#core/navigation/navigator.ts';
import type { Intent } from '../actions/intent-button.tsx';
import { Page, type PageProps } from '../page/page.tsx';
import { useSaveShortcut } from '../page/use-save-shortcut.ts';
import { useShortcuts } from '../page/use-shortcuts.ts';
import { Form } from './form.tsx';
import { FormActionBar } from './form-action-bar.tsx';
import { FormBody, formWidths } from './form-body.tsx';
import { FormMessage } from './form-message.tsx';
import type { AnyForm } from './use-form.ts';
import { useLeaveGuard } from './use-leave-guard.ts';

/** How the buttons of a form are called, on a page and in a dialog. */
export interface FormButtons {
  saveLabel?: string;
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

interface FormPageProps extends Pick<PageProps, 'title' | 'actions' | 'overflow' | 'testId'>, FormButtons {
  /** Two fields in a row, on desktop widths. */
  columns?: 1 | 2;
  form: AnyForm;
  /** In place of going back to the page below. */
  onCancel?: () => unknown;
  /** A message beside the buttons. */
  status?: ReactNode;
  children: ReactNode;
}

/**
 * A page to fill in, with its buttons at the foot. Ctrl+S saves, Escape cancels, and who has changed something is asked
 * before it is lost.
 *
 *     const form = useForm(emptyCustomer, { check: checkCustomer, save: customers.create, done: navigator.pop });
 *     <FormPage title={t(newCustomer)} form={form} columns={2}>
 *       <FormSection title={t(contact)}>
 *         <TextField {...form.field('name')} label={t(name)} required />
 *       </FormSection>
 *     </FormPage>
 */
export function FormPage(props: FormPageProps) {
  const { title, actions, overflow, testId, columns = 1, form, testIds, children } = props;
  const t = useText();
  const navigator = useNavigator();
  const leave = useLeaveGuard(form.dirty, props.onCancel ?? navigator.pop);
  useBack(form.busy ? () => {} : undefined);
  const submit = props.canSave === false || form.busy ? undefined : form.submit;
  useSaveShortcut(submit);
  useShortcuts({ Escape: form.busy ? undefined : leave });
  return (
    <Page
      title={title}
      actions={actions}
      overflow={overflow}
      testId={testId}
      maxWidth={formWidths[columns]}
      bare
      footer={
        <FormActionBar
          label={props.saveLabel ?? t(save)}
          icon={props.saveIcon}
          intent={props.saveIntent}
          testId={testIds?.save}
          onPress={submit}
          loading={form.busy}
          shortcut="Ctrl+S"
          onCancel={form.busy ? () => {} : leave}
          cancelLabel={props.cancelLabel}
          cancelTestId={testIds?.cancel}
          message={<FormMessage form={form} countsFields testId={testIds?.message} />}
          status={props.status}
        />
      }
    >
      <Form form={form}>
        <FormBody columns={columns}>{children}</FormBody>
      </Form>
    </Page>
  );
}
