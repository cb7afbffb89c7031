import { Dialog } from '@base-ui/react/dialog';
import { mdiClose } from '@mdi/js';
import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import * as messages from '#core/l10n/messages.ts';
import { useHeldBack } from '#core/navigation/navigator.ts';
import { IconButton } from '../actions/icon-button.tsx';
import { type Intent, IntentButton } from '../actions/intent-button.tsx';
import { useSaveShortcut } from '../page/use-save-shortcut.ts';
import { WholeCodes } from '../whole-codes.tsx';
import styles from './modal-scaffold.module.css';
import { useModalScope } from './modal-scope.ts';

interface ModalScaffoldProps {
  title: string;
  /** The content, which scrolls if it is higher than the screen. */
  children?: ReactNode;
  /** There is nothing to press in the content. The keys that scroll then work in the content itself. */
  onlyText?: boolean;
  /** Without it there is no primary button. */
  primaryLabel?: string | undefined;
  /** Also called for Ctrl+Enter and Ctrl+S. Without it the button is disabled. */
  onPrimary?: (() => unknown) | undefined;
  primaryIntent?: Intent;
  primaryIcon?: string;
  /** The primary action is in progress. */
  busy?: boolean;
  /** Prevents closing from the moment the action starts: `job.isRunning`. */
  staysWhile?: () => boolean;
  /** More buttons, between the cancel and primary ones. */
  actions?: ReactNode;
  /** Shown right above the buttons, where it is always visible: why the action failed. */
  message?: ReactNode;
  showCancel?: boolean;
  cancelLabel?: string | undefined;
  /** Called by the close and cancel buttons, instead of closing without a result. */
  onClose?: (() => void) | undefined;
  testIds?: { primary?: string; cancel?: string; close?: string };
}

/**
 * The frame of every modal: a title, scrolling content, and buttons. For forms, use a `FormDialog`.
 *
 *     <ModalScaffold title={t(label)} primaryLabel={t(print)} onPrimary={job.run} busy={job.busy}>
 *       <LabelPreview … />
 *     </ModalScaffold>
 */
export function ModalScaffold({
  title,
  children,
  onlyText = false,
  primaryLabel,
  onPrimary,
  primaryIntent = 'primary',
  primaryIcon,
  busy = false,
  staysWhile,
  actions,
  message,
  showCancel = true,
  cancelLabel,
  onClose,
  testIds,
}: ModalScaffoldProps) {
  const t = useText();
  const { container, close } = useModalScope();
  const leave = () => {
    if (staysWhile?.()) return;
    if (onClose) onClose();
    else close();
  };
  useHeldBack(staysWhile);
  useSaveShortcut(primaryLabel === undefined || busy ? undefined : onPrimary);

  return (
    <div className={`${styles.scaffold} ${styles[container]}`}>
      <header className={styles.header} data-keep-clear>
        <Dialog.Title className={styles.title}>
          <WholeCodes>{title}</WholeCodes>
        </Dialog.Title>
        <IconButton label={t(messages.close)} icon={mdiClose} onPress={leave} testId={testIds?.close} />
      </header>
      <div className={styles.body} tabIndex={onlyText ? 0 : undefined}>
        {children}
      </div>
      {(primaryLabel !== undefined || actions) && (
        <footer className={styles.footer} data-base-ui-swipe-ignore>
          {message && <div className={styles.message}>{message}</div>}
          {showCancel && (
            <IntentButton
              label={cancelLabel ?? t(messages.cancel)}
              intent="neutral"
              variant="outline"
              onPress={leave}
              testId={testIds?.cancel}
            />
          )}
          {actions}
          {primaryLabel !== undefined && (
            <IntentButton
              label={primaryLabel}
              intent={primaryIntent}
              icon={primaryIcon}
              loading={busy}
              onPress={onPrimary}
              leadsOn
              // Without a way to cancel, it only tells something.
              isGrave={showCancel}
              testId={testIds?.primary}
            />
          )}
        </footer>
      )}
    </div>
  );
}
