import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { save } from '#core/l10n/messages.ts';
import { ModalScaffold } from '../modal/modal-scaffold.tsx';
import { useClose } from '../modal/modal-scope.ts';
import type { AnyForm } from './any-form.ts';
import { Form, type FormButtons, saveIconOf } from './form.tsx';
import styles from './form-dialog.module.css';
import { FormMessage } from './form-message.tsx';
import { useLeaveGuard } from './use-leave-guard.ts';

interface FormDialogProps extends FormButtons {
  title: string;
  form: AnyForm;
  /** More buttons, between the cancel and save buttons. */
  actions?: ReactNode;
  /** Called instead of closing without a result. */
  onCancel?: () => unknown;
  /** Closes without a question even after changes, for input that is quickly typed again, such as a reason. */
  closesAtOnce?: boolean;
  /** Turn it off for long lists, where Enter after a number does not mean that the list is finished. */
  savesOnEnter?: boolean;
  children: ReactNode;
}

/**
 * A form in a dialog, which is opened as a promise. Enter and Ctrl+S save, Escape closes, and the user is asked before changes
 * are lost. About money, and what can't be taken back, Enter only saves what somebody has typed or changed.
 *
 *     export const askForStock = (container: Container, part: Part) =>
 *       showModal<boolean>(container, <StockDialog part={part} />);
 *
 *     function StockDialog({ part }: { part: Part }) {
 *       const close = useClose<boolean>();
 *       const form = useForm(noAdjustment, {
 *         of: `stock ${part.id}`, // what the lock closes is there again for this part
 *         check,
 *         save: (typed) => adjust(part, typed),
 *         done: () => close(true),
 *       });
 *       return (
 *         <FormDialog title={t(adjustStock)} form={form}>
 *           <QuantityField {...form.field('quantity')} label={t(quantity)} required />
 *         </FormDialog>
 *       );
 *     }
 */
export function FormDialog(props: FormDialogProps) {
  const { title, form, actions, closesAtOnce = false, savesOnEnter = true } = props;
  const { testIds, children } = props;
  const t = useText();
  const close = useClose();
  const leave = useLeaveGuard(form.dirty && !closesAtOnce, props.onCancel ?? close, {
    interrupt: form.interrupt,
    isSaving: form.isSaving,
    isLost: form.dirty && (!closesAtOnce || form.interrupt !== undefined),
  });
  return (
    <ModalScaffold
      title={title}
      primaryLabel={props.saveLabel ?? t(save)}
      primaryIntent={props.saveIntent}
      primaryIcon={saveIconOf(props)}
      onPrimary={props.canSave === false ? undefined : form.submit}
      busy={form.busy}
      staysWhile={form.isSaving}
      actions={actions}
      message={<FormMessage form={form} testId={testIds?.message} />}
      cancelLabel={props.cancelLabel}
      onClose={leave}
      testIds={{ primary: testIds?.save, cancel: testIds?.cancel, close: testIds?.close }}
    >
      <Form form={form} savesOnEnter={savesOnEnter} saveLabel={props.saveLabel} saveIntent={props.saveIntent}>
        <div className={styles.fields}>{children}</div>
      </Form>
    </ModalScaffold>
  );
}
