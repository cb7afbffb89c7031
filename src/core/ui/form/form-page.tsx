import { mdiDelete } from '@mdi/js';
import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { back, next, save } from '#core/l10n/messages.ts';
import { useBack, useHeldBack, useNavigator } from '#core/navigation/navigator.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import { Skeleton } from '../feedback/skeleton.tsx';
import { Row } from '../layout/stack.tsx';
import { Page, type PageProps } from '../page/page.tsx';
import type { PageAction } from '../page/page-action.ts';
import { useIsPageRead } from '../page/page-read.tsx';
import { useSaveShortcut } from '../page/use-save-shortcut.ts';
import { useShortcuts } from '../page/use-shortcuts.ts';
import type { AnyForm } from './any-form.ts';
import { discardDraft, draftSaved } from './draft-texts.ts';
import { Form, type FormButtons, saveIconOf } from './form.tsx';
import { FormActionBar } from './form-action-bar.tsx';
import { FormBody, formWidths } from './form-body.tsx';
import { FormMessage } from './form-message.tsx';
import { AllSteps, type FormStep, FormSteps, StepTabs, useFormSteps } from './form-steps.tsx';
import { useLeaveGuard } from './use-leave-guard.ts';

interface FormPageProps extends Pick<PageProps, 'title' | 'actions' | 'overflow' | 'testId'>, FormButtons {
  /** Two fields in a row, on desktop widths. */
  columns?: 1 | 2;
  /** For a form with something next to its fields. */
  maxWidth?: number;
  form: AnyForm;
  /** For a long form. A phone shows one step at a time, wider screens show all. */
  steps?: readonly FormStep[];
  /** For a short form that is finished with its last field, such as a password. */
  savesOnEnter?: boolean;
  /** The beginning of the test ids for the steps and the draft. */
  name?: string;
  /** Called instead of returning to the page below. */
  onCancel?: () => unknown;
  /** A message next to the buttons. */
  status?: ReactNode;
  /** The fields. With `steps`, their arrangement on a wide page, if they should not be below each other. */
  children?: ReactNode;
}

/**
 * A page with a form, and its buttons at the foot. Ctrl+S saves, Escape cancels, and the user is asked before changes are
 * lost.
 *
 *     const form = useForm(emptyCustomer, { check: checkCustomer, save: customers.create, done: navigator.pop });
 *     <FormPage title={t(newCustomer)} form={form} columns={2}>
 *       <FormSection title={t(contact)}>
 *         <TextField {...form.field('name')} label={t(name)} required />
 *       </FormSection>
 *     </FormPage>
 *
 * With steps it is still one form. If something has to be corrected, its step is shown.
 *
 *     <FormPage
 *       title={t(buyDevice)}
 *       form={form}
 *       steps={[
 *         { title: t(device), content: <DeviceFields form={form} /> },
 *         { title: t(seller), content: <SellerFields form={form} /> },
 *       ]}
 *     />
 */
export function FormPage(props: FormPageProps) {
  const { title, actions = [], overflow, testId, columns = 1, form, name = 'form', children } = props;
  const t = useText();
  const navigator = useNavigator();
  const steps = useFormSteps(props.steps);
  const isRead = useIsPageRead();
  const { draft } = form;
  const isLost = form.dirty && (!draft || draft.hasFailed);
  const mayBeLost = draft?.end ? !draft.isBlank : isLost;
  const end = async () => {
    await draft?.end?.();
    await (props.onCancel ?? navigator.pop)();
  };
  const leave = useLeaveGuard(mayBeLost && !steps.back, end, {
    isLost,
    interrupt: form.interrupt,
    isSaving: form.isSaving,
  });
  useBack(steps.back, () => !form.isSaving());
  useHeldBack(form.isSaving);
  const submit = props.canSave === false || form.busy ? undefined : form.submit;
  useSaveShortcut(submit);
  useShortcuts({ Escape: form.busy ? undefined : (steps.back ?? leave) });
  const discard: PageAction | undefined = draft && {
    label: t(discardDraft),
    icon: mdiDelete,
    intent: 'danger',
    onPress: draft.discard,
    testId: `${name}-discard`,
  };
  return (
    <Page
      title={title}
      actions={discard && !draft?.isBlank ? [...actions, discard] : actions}
      overflow={overflow}
      testId={testId}
      maxWidth={props.maxWidth ?? formWidths[columns]}
      extra={steps.shown && <StepTabs {...steps.shown} name={name} onSelected={steps.show} />}
      bare
      footer={<Buttons {...props} name={name} steps={steps} onSave={submit} onCancel={leave} />}
    >
      {isRead ? (
        <Form form={form} savesOnEnter={props.savesOnEnter} show={steps.showStepOf}>
          <FormBody columns={columns}>
            {steps.shown ? (
              <FormSteps {...steps.shown} name={name} form={form} />
            ) : (
              (children ?? <AllSteps steps={props.steps ?? []} />)
            )}
          </FormBody>
        </Form>
      ) : (
        <Skeleton variant="detail" count={2} padding={0} />
      )}
    </Page>
  );
}

interface ButtonsProps extends FormButtons, Pick<FormPageProps, 'form' | 'status'> {
  name: string;
  steps: Pick<ReturnType<typeof useFormSteps>, 'shown' | 'back' | 'next'>;
  onSave: (() => void) | undefined;
  onCancel: () => unknown;
}

/** Saves or leaves the form. With steps, moves between them. */
function Buttons({ form, steps, name, status, onSave, onCancel, testIds, ...labels }: ButtonsProps) {
  const t = useText();
  const goOn = { label: t(next), onPress: steps.next, testId: `${name}-next` };
  const saveForm = {
    label: labels.saveLabel ?? t(save),
    icon: saveIconOf(labels),
    intent: labels.saveIntent,
    onPress: onSave,
    loading: form.busy,
    testId: testIds?.save,
  };
  const kept = form.draft?.isKept && <span data-testid={`${name}-draft-saved`}>{t(draftSaved)}</span>;
  const goBack = steps.back && (
    <IntentButton
      label={t(back)}
      intent="neutral"
      variant="outline"
      onPress={steps.back}
      testId={`${name}-back`}
      leadsOn
    />
  );
  return (
    <FormActionBar
      {...(steps.next ? goOn : saveForm)}
      shortcut={steps.shown ? undefined : 'Ctrl+S'}
      secondary={goBack}
      onCancel={onCancel}
      cancelLabel={labels.cancelLabel}
      cancelTestId={testIds?.cancel}
      message={<FormMessage form={form} countsFields testId={testIds?.message} />}
      status={
        status ? (
          <Row gap={4}>
            {status}
            {kept}
          </Row>
        ) : (
          kept
        )
      }
    />
  );
}
