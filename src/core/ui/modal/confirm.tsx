import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import * as messages from '#core/l10n/messages.ts';
import type { Container } from '#core/providers/index.ts';
import type { Intent } from '../actions/intent-button.tsx';
import { DialogMessage } from './dialog-message.tsx';
import { ModalScaffold } from './modal-scaffold.tsx';
import { useClose } from './modal-scope.ts';
import { showModal } from './show-modal.ts';

interface Question {
  title: string;
  message?: ReactNode;
  confirmLabel?: string;
  cancelLabel?: string;
  intent?: Intent;
  testIds?: { primary?: string; cancel?: string; close?: string };
}

/**
 * Asks before an action. Returns true only if the user confirms it.
 *
 *     if (await confirm(container, { title: t(validateCount), message: t(stockWillChange) })) validate();
 */
export async function confirm(container: Container, question: Question): Promise<boolean> {
  const answer = await showModal<boolean>(container, <ConfirmDialog {...question} />, { size: 's' });
  return answer === true;
}

/**
 * Asks before something is deleted, or cannot be undone. It has its own default message and buttons.
 *
 *     if (await confirmDanger(container, { title: t(deleteNote) })) remove();
 */
export function confirmDanger(container: Container, question: Question): Promise<boolean> {
  return confirm(container, { intent: 'danger', testIds: dangerTestIds, ...question });
}

const dangerTestIds = {
  primary: 'tvx-confirm-danger.confirm',
  cancel: 'tvx-confirm-danger.cancel',
  close: 'tvx-confirm-danger.close',
};

function ConfirmDialog({ title, message, confirmLabel, cancelLabel, intent, testIds }: Question) {
  const t = useText();
  const close = useClose<boolean>();
  const danger = intent === 'danger';
  return (
    <ModalScaffold
      title={title}
      primaryLabel={confirmLabel ?? t(danger ? messages.deleteLabel : messages.confirm)}
      primaryIntent={intent}
      onPrimary={() => close(true)}
      cancelLabel={cancelLabel}
      testIds={testIds}
    >
      <DialogMessage>{message === undefined ? danger && t(messages.actionIsFinal) : message}</DialogMessage>
    </ModalScaffold>
  );
}
