import { type ReactNode, useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { TextField } from '../fields/text-field.tsx';
import styles from './ask-reason.module.css';
import { ModalScaffold } from './modal-scaffold.tsx';
import { useClose } from './modal-scope.ts';
import { showModal } from './show-modal.ts';

const reasonLabel = text('Motif', 'Reason', 'السبب');
const optionalReasonLabel = text('Motif (facultatif)', 'Reason (optional)', 'السبب (اختياري)');
const reasonNeeded = text(
  'Donnez un motif de {min} à {max} caractères.',
  'Give a reason of {min} to {max} characters.',
  'أدخل سبباً من {min} إلى {max} حرف.',
);

interface ReasonQuestion {
  title: string;
  message?: ReactNode;
  /** What the field is called, where "Reason" is not the word. */
  label?: string;
  placeholder?: string;
  confirmLabel: string;
  danger?: boolean;
  /** A required reason has 3 to 500 characters, unless told otherwise; an optional one may be empty. */
  required?: boolean;
  minLength?: number;
  maxLength?: number;
  testIds?: { field?: string; primary?: string; cancel?: string; close?: string };
}

/**
 * Asks why. Gives the trimmed reason, nothing when the user cancels.
 *
 *     const reason = await askReason(container, { title: t(cancelRepair), confirmLabel: t(cancelIt), required: true });
 *     if (reason !== undefined) cancelRepair(reason);
 */
export function askReason(container: Container, question: ReasonQuestion): Promise<string | undefined> {
  return showModal<string>(container, <ReasonDialog {...question} />, { size: 's' });
}

function ReasonDialog({
  required = false,
  minLength = 3,
  maxLength = 500,
  testIds,
  ...question
}: ReasonQuestion) {
  const t = useText();
  const close = useClose<string>();
  const [written, setWritten] = useState('');
  const [submitted, setSubmitted] = useState(false);
  const reason = written.trim();
  const missing = required && reason.length < minLength;
  const submit = () => {
    if (missing) setSubmitted(true);
    else close(reason);
  };
  return (
    <ModalScaffold
      title={question.title}
      primaryLabel={question.confirmLabel}
      primaryIntent={question.danger ? 'danger' : 'primary'}
      onPrimary={submit}
      testIds={testIds}
    >
      <div className={styles.content}>
        {question.message && <p>{question.message}</p>}
        <TextField
          label={question.label ?? t(required ? reasonLabel : optionalReasonLabel)}
          placeholder={question.placeholder}
          value={written}
          onChange={setWritten}
          required={required}
          error={submitted && missing ? t(reasonNeeded, { min: minLength, max: maxLength }) : undefined}
          helper={`${written.length}/${maxLength}`}
          lines={2}
          maxLength={maxLength}
          autoFocus
          testId={testIds?.field ?? 'edit-reason'}
        />
      </div>
    </ModalScaffold>
  );
}
