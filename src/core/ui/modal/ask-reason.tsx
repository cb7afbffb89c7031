import { type ReactNode, useRef } from 'react';
import { isReason, reasonMissing } from '#core/data/reason.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { reason } from '#core/l10n/words.ts';
import type { Container } from '#core/providers/index.ts';
import { TextField } from '../fields/text-field.tsx';
import { FormDialog } from '../form/form-dialog.tsx';
import { useForm } from '../form/use-form.ts';
import { DialogMessage } from './dialog-message.tsx';
import { useClose } from './modal-scope.ts';
import { showModal } from './show-modal.ts';

const optionalReasonLabel = text('Motif (facultatif)', 'Reason (optional)', 'السبب (اختياري)');

interface ReasonQuestion {
  /** What the reason is for, and with which record: `cancel-quote ${quote.id}`. */
  of: string;
  title: string;
  message?: ReactNode;
  /** The field's label, if "Reason" does not fit. */
  label?: string;
  placeholder?: string;
  confirmLabel: string;
  /** Needed if "Cancel" could be mistaken for the action itself. */
  cancelLabel?: string;
  danger?: boolean;
  /** By default a required reason has 3 to 500 characters. An optional one may be empty. */
  required?: boolean;
  maxLength?: number;
  /** The message for a text that is too short, if the dialog asks for something other than a reason. */
  tooShort?: Text;
  testIds?: { field?: string; primary?: string; cancel?: string; close?: string };
}

/**
 * Asks for a reason. Returns the trimmed text, or undefined if the user cancels.
 *
 *     const reason = await askReason(container, { of: `cancel ${id}`, title: t(cancelRepair), confirmLabel: t(cancelIt) });
 *     if (reason !== undefined) cancelRepair(reason);
 */
export function askReason(container: Container, question: ReasonQuestion): Promise<string | undefined> {
  return showModal<string>(container, <ReasonDialog {...question} />, { size: 's' });
}

function ReasonDialog({
  of,
  required = false,
  maxLength = textLimits.reason,
  tooShort,
  testIds,
  ...question
}: ReasonQuestion) {
  const t = useText();
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const form = useForm(
    { reason: '' },
    {
      of,
      check: ({ reason }) => ({
        reason: required && !isReason(reason, maxLength) ? (tooShort ?? reasonMissing) : undefined,
      }),
      save: async ({ reason }) => reason.trim(),
      done: useClose<string>(),
    },
  );
  return (
    <FormDialog
      title={question.title}
      form={form}
      saveLabel={question.confirmLabel}
      cancelLabel={question.cancelLabel}
      saveIntent={question.danger ? 'danger' : 'primary'}
      closesAtOnce
      testIds={{ save: testIds?.primary, cancel: testIds?.cancel, close: testIds?.close }}
    >
      {question.message && (
        <DialogMessage>
          <p>{question.message}</p>
        </DialogMessage>
      )}
      <TextField
        {...form.field('reason')}
        ref={field}
        label={question.label ?? t(required ? reason : optionalReasonLabel)}
        placeholder={question.placeholder}
        required={required}
        lines={2}
        maxLength={maxLength}
        countsCharacters
        autoFocus
        onEnter={() => field.current?.form?.requestSubmit()}
        testId={testIds?.field ?? 'edit-reason'}
      />
    </FormDialog>
  );
}
